#include "server/ChatSocket.h"

#include <fcntl.h>
#include <netinet/in.h>
#include <openssl/sha.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>

#include "json/Base64.h"
#include "json/Text.h"
#include "server/Text.h"

namespace {

constexpr size_t longestRequest = 8192;  // for a handshake, and for a frame from a client
constexpr size_t mostUnsent = 1 << 20;   // a client that does not read is dropped
constexpr size_t mostConnections = 256;
constexpr size_t mostInvitations = 1024;

enum OpCode : uint8_t { Text = 1, Close = 8, Ping = 9, Pong = 10 };

std::string Frame(OpCode kind, std::string_view data) {
  std::string frame(1, static_cast<char>(0x80 | kind));
  const int lengthBytes = data.size() < 126 ? 0 : data.size() <= 0xFFFF ? 2 : 8;
  frame += static_cast<char>(lengthBytes == 0 ? data.size() : lengthBytes == 2 ? 126 : 127);
  for (int i = lengthBytes - 1; i >= 0; --i) frame += static_cast<char>(data.size() >> (8 * i));
  return frame.append(data);
}

std::string HeaderOf(const std::string& request, std::string_view name) {
  for (size_t line = request.find("\r\n"); line != request.npos; line = request.find("\r\n", line + 2)) {
    const std::string_view rest = std::string_view(request).substr(line + 2);
    const bool same = rest.size() > name.size() && rest[name.size()] == ':' &&
                      std::ranges::equal(rest.substr(0, name.size()), name, [](uint8_t a, uint8_t b) {
                        return std::tolower(a) == std::tolower(b);
                      });
    if (same)
      return std::string(Json::Trim(rest.substr(name.size() + 1, rest.find("\r\n") - name.size() - 1)));
  }
  return "";
}

// False if the connection is broken.
bool Flush(int file, std::string& unsent) {
  while (!unsent.empty()) {
    const ssize_t count = send(file, unsent.data(), unsent.size(), MSG_NOSIGNAL | MSG_DONTWAIT);
    if (count < 0) return errno == EAGAIN || errno == EINTR;
    unsent.erase(0, count);
  }
  return true;
}

}  // namespace

ChatSocket::ChatSocket(int port) {
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_port = htons(static_cast<uint16_t>(port));
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  socklen_t length = sizeof address;
  const int yes = 1;
  _listener = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
  setsockopt(_listener, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
  if (bind(_listener, reinterpret_cast<sockaddr*>(&address), length) != 0 || listen(_listener, 64) != 0 ||
      pipe2(_wake, O_NONBLOCK | O_CLOEXEC) != 0)
    throw std::runtime_error("Port " + std::to_string(port) + " is not available for the chat");
  getsockname(_listener, reinterpret_cast<sockaddr*>(&address), &length);
  _port = ntohs(address.sin_port);
  _thread = std::thread([this] { Run(); });
}

ChatSocket::~ChatSocket() {
  {
    const std::lock_guard guard(_lock);
    _stopping = true;
  }
  Wake();
  _thread.join();
  for (const Connection& connection : _connections) close(connection.file);
  for (const int file : {_listener, _wake[0], _wake[1]}) close(file);
}

void ChatSocket::Wake() const {
  [[maybe_unused]] const ssize_t written = write(_wake[1], "", 1);  // a full pipe also wakes the thread
}

std::string ChatSocket::Invite(const Listener& listener) {
  const std::lock_guard guard(_lock);
  if (_invited.size() >= mostInvitations) _invited.clear();
  const std::string path = RandomText();
  _invited[path] = listener;
  return path;
}

// Only shuts the connections down. The thread notices this and closes them.
void ChatSocket::Dismiss(const Listener& listener) {
  const std::lock_guard guard(_lock);
  std::erase_if(_invited, [&](const auto& invitation) { return invitation.second == listener; });
  for (const Connection& connection : _connections) {
    if (connection.listener == listener) shutdown(connection.file, SHUT_RDWR);
  }
}

void ChatSocket::Broadcast(const std::string& channel, const std::string& message) {
  const std::string frame = Frame(OpCode::Text, message);
  {
    const std::lock_guard guard(_lock);
    for (Connection& connection : _connections) {
      if (connection.listener.channel == channel) connection.unsent += frame;
    }
  }
  Wake();
}

void ChatSocket::Run() {
  std::vector<pollfd> waiting;
  while (true) {
    {
      const std::lock_guard guard(_lock);
      if (_stopping) return;
      waiting = {{_wake[0], POLLIN, 0}, {_listener, POLLIN, 0}};
      for (const Connection& connection : _connections) {
        const int events = POLLIN | (connection.unsent.empty() ? 0 : POLLOUT);
        waiting.push_back({connection.file, static_cast<short>(events), 0});
      }
    }
    poll(waiting.data(), waiting.size(), -1);

    const std::lock_guard guard(_lock);
    char drained[64];
    while (read(_wake[0], drained, sizeof drained) > 0) continue;
    std::erase_if(_connections, [this](Connection& connection) {
      if (connection.unsent.size() <= mostUnsent && Read(connection) &&
          Flush(connection.file, connection.unsent))
        return false;
      close(connection.file);
      return true;
    });
    Accept();
  }
}

void ChatSocket::Accept() {
  while (true) {
    const int file = accept4(_listener, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC);
    if (file < 0) return;
    // Connections that have not shown an invitation must not keep others out.
    const auto stranger = std::ranges::find(_connections, Listener(), &Connection::listener);
    if (_connections.size() == mostConnections && stranger != _connections.end()) {
      close(stranger->file);
      _connections.erase(stranger);
    }
    if (_connections.size() < mostConnections)
      _connections.push_back({file, {}, "", ""});
    else
      close(file);
  }
}

bool ChatSocket::Read(Connection& connection) {
  char buffer[4096];
  while (true) {
    const ssize_t count = recv(connection.file, buffer, sizeof buffer, 0);
    if (count == 0) return false;
    if (count < 0) {
      if (errno != EAGAIN && errno != EINTR) return false;
      return connection.listener.channel.empty() ? ReadHandshake(connection) : ReadFrames(connection);
    }
    connection.received.append(buffer, count);
    if (connection.received.size() > longestRequest) return false;
  }
}

bool ChatSocket::ReadHandshake(Connection& connection) {
  std::string& received = connection.received;
  const size_t end = received.find("\r\n\r\n");
  if (end == received.npos) return true;
  const std::string request = received.substr(0, end + 2);
  received.erase(0, end + 4);

  const std::string key = HeaderOf(request, "Sec-WebSocket-Key");
  const auto invitation = request.starts_with("GET /")
                              ? _invited.find(request.substr(5, request.find(' ', 5) - 5))
                              : _invited.end();
  if (invitation == _invited.end() || key.empty()) {
    std::string refusal = "HTTP/1.1 403 Forbidden\r\nContent-Length: 0\r\nConnection: close\r\n\r\n";
    Flush(connection.file, refusal);
    return false;
  }
  connection.listener = invitation->second;
  _invited.erase(invitation);

  const std::string proof = key + "258EAFA5-E914-47DA-95CA-C5AB0DC85B11";
  char digest[SHA_DIGEST_LENGTH];
  SHA1(reinterpret_cast<const uint8_t*>(proof.data()), proof.size(), reinterpret_cast<uint8_t*>(digest));
  connection.unsent +=
      "HTTP/1.1 101 Switching Protocols\r\nUpgrade: websocket\r\nConnection: Upgrade\r\n"
      "Sec-WebSocket-Accept: " +
      Json::ToBase64({digest, sizeof digest}) + "\r\n\r\n";
  return ReadFrames(connection);
}

// Clients only listen here. Of what they send, only pings and requests to close are answered.
bool ChatSocket::ReadFrames(Connection& connection) {
  std::string& received = connection.received;
  while (received.size() >= 2) {
    const uint8_t kind = received[0] & 0x0F, length = received[1] & 0x7F;
    if (length > 125 || !(received[1] & 0x80)) return false;  // too long, or not masked as required
    if (received.size() < 6u + length) return true;
    std::string data = received.substr(6, length);
    for (size_t i = 0; i < data.size(); ++i) data[i] ^= received[2 + i % 4];
    received.erase(0, 6u + length);
    if (kind == OpCode::Ping) connection.unsent += Frame(OpCode::Pong, data);
    if (kind == OpCode::Close) {
      connection.unsent += Frame(OpCode::Close, data);
      Flush(connection.file, connection.unsent);
      return false;
    }
  }
  return true;
}
