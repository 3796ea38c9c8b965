#pragma once

#include "server/EventService.h"
#include "server/Services.h"

namespace httplib {
class Server;
}

// Offers the services, and the files that clients download, by HTTP on the loopback address.
class GameServer {
 public:
  explicit GameServer(const ServerOptions& options);
  ~GameServer();

  int Port() const { return _port; }
  void Run();  // until Stop
  void Stop();

 private:
  void SetLimits();
  void AddRoutes(const std::string& delivery);

  Services _services;
  EventService _events;
  const std::unique_ptr<httplib::Server> _http;
  int _port = 0;
};
