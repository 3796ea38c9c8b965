#pragma once

#include "json/Standard.h"

// A server that does whatever the test says, byte by byte. It runs in the test's own thread and never blocks.
class BadServer {
 public:
  BadServer();
  ~BadServer();
  int Port() const { return _port; }

  // The next whole request on any connection; its connection is the one that the calls below mean.
  std::optional<std::string> TakeRequest();
  // What has come on that connection since, be it whatever. Without a request it means the newest connection.
  std::string TakeBytes();
  void Send(std::string_view bytes);
  void Reply(std::string_view body, std::string_view status = "200 OK", std::string_view header = "");
  void Cut();     // the line
  void Refuse();  // from now on

 private:
  struct Connection {
    int file;
    std::string received;
  };
  void Receive();

  int _listener = -1;
  int _port = 0;
  std::vector<Connection> _connections;
  int _current = -1;
};
