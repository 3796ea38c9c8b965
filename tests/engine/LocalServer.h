#pragma once

#include <atomic>
#include <mutex>
#include <thread>

#include "json/Standard.h"

// A small web server on the loopback device that can also misbehave. It calls the handler on its own threads,
// for several requests at once.
class LocalServer {
 public:
  struct Request {
    std::string method, path, body;
    std::string head;  // request line and headers as received
  };
  struct Reply {
    int status = 200;
    std::string body;
    std::vector<std::string> headers;
    size_t cutAfter = std::string::npos;  // the connection breaks after this many bytes of the body
    int pause = 0;                        // milliseconds between the two halves of the body
  };
  using Handler = std::function<Reply(const Request&)>;

  explicit LocalServer(Handler handler);
  ~LocalServer();

  std::string Address() const { return "http://127.0.0.1:" + std::to_string(_port); }
  std::vector<std::string> Paths();  // of all requests so far

 private:
  void Serve();
  void Answer(int connection);

  Handler _handler;
  int _socket;
  int _port = 0;
  std::atomic<bool> _ending = false;
  std::mutex _lock;
  std::vector<std::string> _paths;
  std::thread _thread;
};
