#include "tests/game/net/BadServer.h"

#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

BadServer::BadServer() {
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  socklen_t length = sizeof address;
  _listener = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
  if (bind(_listener, reinterpret_cast<sockaddr*>(&address), length) != 0 || listen(_listener, 16) != 0)
    throw std::runtime_error("no port for a bad server");
  getsockname(_listener, reinterpret_cast<sockaddr*>(&address), &length);
  _port = ntohs(address.sin_port);
}

BadServer::~BadServer() {
  Refuse();
  for (const Connection& connection : _connections) close(connection.file);
}

void BadServer::Receive() {
  for (int file; (file = accept4(_listener, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC)) >= 0;) {
    const int yes = 1;
    setsockopt(file, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);  // so that single bytes are sent at once
    _connections.push_back({file, ""});
  }
  for (Connection& connection : _connections) {
    char buffer[4096];
    for (ssize_t count; (count = recv(connection.file, buffer, sizeof buffer, 0)) > 0;)
      connection.received.append(buffer, count);
  }
}

std::string BadServer::TakeBytes() {
  Receive();
  if (_current < 0 && !_connections.empty()) _current = _connections.back().file;
  const auto connection = std::ranges::find(_connections, _current, &Connection::file);
  return connection == _connections.end() ? "" : std::exchange(connection->received, "");
}

std::optional<std::string> BadServer::TakeRequest() {
  Receive();
  for (Connection& connection : _connections) {
    const size_t end = connection.received.find("\r\n\r\n");
    const size_t length = connection.received.find("Content-Length: ");
    if (end == connection.received.npos) continue;
    const size_t whole = end + 4 + (length < end ? std::stoul(connection.received.substr(length + 16)) : 0);
    if (connection.received.size() < whole) continue;
    _current = connection.file;
    const std::string request = connection.received.substr(0, whole);
    connection.received.erase(0, whole);
    return request;
  }
  return std::nullopt;
}

void BadServer::Send(std::string_view bytes) {
  send(_current, bytes.data(), bytes.size(), MSG_NOSIGNAL);
}

void BadServer::Reply(std::string_view body, std::string_view status, std::string_view header) {
  Send("HTTP/1.1 " + std::string(status) + "\r\n" + std::string(header) +
       "Content-Length: " + std::to_string(body.size()) + "\r\n\r\n" + std::string(body));
}

void BadServer::Cut() {
  std::erase_if(_connections, [this](const Connection& connection) { return connection.file == _current; });
  close(std::exchange(_current, -1));
}

void BadServer::Refuse() {
  if (_listener >= 0) close(std::exchange(_listener, -1));
}
