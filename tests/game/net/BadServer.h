#pragma once

#include "json/Standard.h"

// A server that sends exactly what the test tells it to. It runs on the test's own thread, and never blocks.
class BadServer {
 public:
  BadServer();
  ~BadServer();
  int Port() const { return _port; }

  // Returns the next complete request on any connection. The functions below then use that connection.
  std::optional<std::string> TakeRequest();
  // Returns what has arrived on that connection since. Before the first request, it is the newest connection.
  std::string TakeBytes();
  void Send(std::string_view bytes);
  void Reply(std::string_view body, std::string_view status = "200 OK", std::string_view header = "");
  void Cut();     // breaks the connection
  void Refuse();  // from now on, no connection is accepted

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
