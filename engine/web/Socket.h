#pragma once

#include "json/Standard.h"

// A connection that is polled: no call blocks, and nothing changes except in Poll.
class Socket {
 public:
  enum class Protocol { Tcp, Udp };
  enum class Family { Ipv4, Ipv6 };
  enum class State { New, Connecting, Connected, Closed };

  explicit Socket(Protocol protocol = Protocol::Tcp, Family family = Family::Ipv4);
  ~Socket();
  Socket(const Socket&) = delete;
  Socket& operator=(const Socket&) = delete;

  void Connect(const std::string& host, int32_t port);
  void Poll();
  State Now() const { return _state; }  // Closed after a failed connect, too

  void Send(std::string_view bytes);  // is kept here until the connection takes it
  std::string Receive();              // all that has come since the last call
  void Close();                       // tries once more to send what is still here

  bool IsSending() const { return !_outgoing.empty(); }
  int64_t Sent() const { return _sent; }
  int64_t Received() const { return _received; }

 private:
  struct Lookup;

  void TryNextAddress();
  void Read();
  void Write();
  void Drop();

  const Protocol _protocol;
  const Family _family;
  State _state = State::New;
  std::shared_ptr<Lookup> _lookup;  // of the host's addresses, on a thread of its own
  size_t _nextAddress = 0;
  int _file = -1;
  std::string _outgoing, _incoming;
  int64_t _sent = 0, _received = 0;
};
