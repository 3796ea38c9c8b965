#pragma once

#include <mutex>

#include "server/Accounts.h"
#include "server/ChatRooms.h"

struct ServerOptions {
  int port = 0;                 // 0 picks a free one
  std::string data = ".";       // where players are kept
  std::string content;          // the game's content, as it was written
  std::string delivery;         // the packed content, as clients download it
  std::string profile = "new";  // what a new player starts with
};

// Everything that the game asks of the online services, on loopback.
class GameServer {
 public:
  explicit GameServer(const ServerOptions& options);
  ~GameServer();

  int Port() const { return _port; }
  void Run();  // until Stop
  void Stop();

 private:
  // What came with a request besides its body.
  struct Sender {
    std::string account, token, device, transaction;
  };

  void AddRoutes();
  std::string Environment() const;
  Json::Value LogIn(const std::string& body);
  std::string Transact(const std::string& text, const Sender& sender);
  std::string ActFor(const Sender& sender, const Json::Value& body);
  void Remember(const Sender& sender, const std::string& reply);

  struct Http;
  const std::unique_ptr<Http> _http;
  const std::string _delivery;
  int _port = 0;

  std::mutex _lock;  // one transaction at a time
  const Content _content;
  Database _database;
  Accounts _accounts;
  ChatSocket _chatSocket{0};
  ChatRooms _chat;
};
