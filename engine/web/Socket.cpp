#include "engine/web/Socket.h"

#include <fcntl.h>
#include <netdb.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <thread>

namespace {

constexpr int64_t mostBytesAPoll = 1 << 20;  // so that a flood of data does not delay the frame

}  // namespace

struct Socket::Lookup {
  struct Address {
    sockaddr_storage bytes{};
    socklen_t length = 0;
  };
  std::vector<Address> addresses;
  std::atomic<bool> done = false;

  void Run(const std::string& host, const std::string& port, int family, int type) {
    const addrinfo hints{.ai_flags = AI_NUMERICSERV, .ai_family = family, .ai_socktype = type};
    addrinfo* found = nullptr;
    if (getaddrinfo(host.c_str(), port.c_str(), &hints, &found) == 0) {
      for (const addrinfo* one = found; one; one = one->ai_next) {
        std::memcpy(&addresses.emplace_back().bytes, one->ai_addr, one->ai_addrlen);
        addresses.back().length = one->ai_addrlen;
      }
      freeaddrinfo(found);
    }
    done = true;
  }
};

Socket::Socket(Protocol protocol, Family family) : _protocol(protocol), _family(family) {}

Socket::~Socket() {
  Close();
}

void Socket::Connect(const std::string& host, int32_t port) {
  Drop();
  _incoming.clear();
  _state = State::Connecting;
  _nextAddress = 0;
  _lookup = std::make_shared<Lookup>();
  const int family = _family == Family::Ipv6 ? AF_INET6 : AF_INET;
  const int type = _protocol == Protocol::Udp ? SOCK_DGRAM : SOCK_STREAM;
  std::thread([lookup = _lookup, host, port, family, type] {
    lookup->Run(host, std::to_string(port), family, type);
  }).detach();
}

void Socket::Poll() {
  if (_state == State::Connecting) {
    if (_file < 0) {
      if (!_lookup->done) return;
      TryNextAddress();
    }
    if (_state != State::Connecting) return;
    pollfd waiting{.fd = _file, .events = POLLOUT, .revents = 0};
    if (poll(&waiting, 1, 0) != 1) return;
    int error = 0;
    socklen_t length = sizeof error;
    getsockopt(_file, SOL_SOCKET, SO_ERROR, &error, &length);
    if (error != 0) return TryNextAddress();
    _state = State::Connected;
    return;  // so that others see this state, even if the connection ends at once
  }
  if (_state != State::Connected) return;
  Write();
  if (_state == State::Connected) Read();
}

void Socket::TryNextAddress() {
  while (_nextAddress < _lookup->addresses.size()) {
    const Lookup::Address& address = _lookup->addresses[_nextAddress++];
    if (_file >= 0) close(_file);
    _file = socket(address.bytes.ss_family,
                   (_protocol == Protocol::Udp ? SOCK_DGRAM : SOCK_STREAM) | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    if (_file < 0) continue;
    const int yes = 1;
    if (_protocol == Protocol::Tcp) setsockopt(_file, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);
    const int made = connect(_file, reinterpret_cast<const sockaddr*>(&address.bytes), address.length);
    if (made == 0 || errno == EINPROGRESS) return;
  }
  Drop();
}

void Socket::Send(std::string_view bytes) {
  if (_state == State::Closed) return;
  _outgoing += bytes;
  if (_state == State::Connected) Write();
}

void Socket::Write() {
  while (!_outgoing.empty()) {
    const ssize_t count = send(_file, _outgoing.data(), _outgoing.size(), MSG_NOSIGNAL);
    if (count < 0) {
      if (errno != EAGAIN && errno != EINTR) Drop();
      return;
    }
    _outgoing.erase(0, count);
    _sent += count;
  }
}

void Socket::Read() {
  char buffer[16384];
  for (int64_t left = mostBytesAPoll; left > 0;) {
    const ssize_t count = recv(_file, buffer, sizeof buffer, 0);
    if (count < 0 && (errno == EAGAIN || errno == EINTR)) return;
    if (count < 0 || (count == 0 && _protocol == Protocol::Tcp)) return Drop();
    _incoming.append(buffer, count);
    _received += count;
    left -= count;
  }
}

std::string Socket::Receive() {
  return std::exchange(_incoming, {});
}

void Socket::Close() {
  if (_state == State::Connected) Write();
  Drop();
}

void Socket::Drop() {
  if (_file >= 0) close(_file);
  _file = -1;
  _outgoing.clear();
  _state = State::Closed;
}
