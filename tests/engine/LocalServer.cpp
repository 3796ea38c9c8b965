#include "tests/engine/LocalServer.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

LocalServer::LocalServer(Handler handler) : _handler(std::move(handler)) {
  _socket = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  socklen_t size = sizeof address;
  if (bind(_socket, reinterpret_cast<sockaddr*>(&address), size) != 0 || listen(_socket, 16) != 0 ||
      getsockname(_socket, reinterpret_cast<sockaddr*>(&address), &size) != 0) {
    throw std::runtime_error("No local server");
  }
  _port = ntohs(address.sin_port);
  _thread = std::thread([this] { Serve(); });
}

LocalServer::~LocalServer() {
  _ending = true;
  shutdown(_socket, SHUT_RDWR);
  _thread.join();
  close(_socket);
}

std::vector<std::string> LocalServer::Paths() {
  const std::lock_guard guard(_lock);
  return _paths;
}

void LocalServer::Serve() {
  std::vector<std::thread> answers;
  while (!_ending) {
    const int connection = accept(_socket, nullptr, nullptr);
    if (connection < 0) continue;
    answers.emplace_back([this, connection] {
      Answer(connection);
      close(connection);
    });
  }
  for (std::thread& answer : answers) answer.join();
}

void LocalServer::Answer(int connection) {
  std::string text;
  size_t headEnd = std::string::npos;
  size_t length = 0;
  char buffer[65536];
  // A client may connect and never send a request. The server must still be able to stop.
  const timeval patience{.tv_sec = 0, .tv_usec = 100'000};
  setsockopt(connection, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
  while (headEnd == std::string::npos || text.size() < headEnd + 4 + length) {
    const ssize_t count = recv(connection, buffer, sizeof buffer, 0);
    if (count < 0 && errno == EAGAIN && !_ending) continue;
    if (count <= 0) return;
    text.append(buffer, static_cast<size_t>(count));
    if (headEnd != std::string::npos) continue;
    headEnd = text.find("\r\n\r\n");
    const size_t field = text.find("Content-Length: ");
    if (headEnd != std::string::npos && field < headEnd) length = std::stoul(text.substr(field + 16));
  }

  Request request;
  request.head = text.substr(0, headEnd + 2);
  request.body = text.substr(headEnd + 4);
  const size_t blank = text.find(' ');
  request.method = text.substr(0, blank);
  request.path = text.substr(blank + 1, text.find(' ', blank + 1) - blank - 1);
  {
    const std::lock_guard guard(_lock);
    _paths.push_back(request.path);
  }

  const Reply reply = _handler(request);
  std::string head = "HTTP/1.1 " + std::to_string(reply.status) + " Answer\r\nConnection: close\r\n";
  for (const std::string& header : reply.headers) head += header + "\r\n";
  head += "Content-Length: " + std::to_string(reply.body.size()) + "\r\n\r\n";
  const std::string body = reply.body.substr(0, reply.cutAfter);
  const auto sendAll = [&](std::string_view part) {
    while (!part.empty()) {
      const ssize_t count = send(connection, part.data(), part.size(), MSG_NOSIGNAL);
      if (count <= 0) return;
      part.remove_prefix(static_cast<size_t>(count));
    }
  };
  sendAll(head);
  sendAll(std::string_view(body).substr(0, body.size() / 2));
  if (reply.pause > 0) std::this_thread::sleep_for(std::chrono::milliseconds(reply.pause));
  sendAll(std::string_view(body).substr(body.size() / 2));
}
