#pragma once

#include <mutex>

#include "server/Accounts.h"
#include "server/ChatRooms.h"
#include "server/Controller.h"
#include "server/Replies.h"

struct ServerOptions {
  int port = 0;                 // 0 picks a free one
  std::string data = ".";       // where players are kept
  std::string content;          // the game's content, as it was written
  std::string delivery;         // the packed content, as clients download it
  std::string profile = "new";  // what a new player starts with: a name, or a file "....json"
  std::string refusals;         // for trying screens: a file; while it names an action, that one is refused
  bool debug = false;           // with the DebugController, which gives anything to whoever asks
};

// What the server says to a request, whatever has carried it there. Each answer is a JSON object with a
// "code". A request changes all that it means to, or nothing; and what was answered is on the disk.
class Services {
 public:
  struct Request {
    std::string body;
    std::string account, token;  // as the sender claims them
    std::string id;              // the same when it comes again
  };

  explicit Services(const ServerOptions& options);

  std::string Environment(int port) const;
  std::string LogIn(const Request& request);
  std::string Transact(const Request& request);
  std::string RegisterDevice(const Request& request);

  static std::string Failure(int32_t code, const std::string& text);

 private:
  using Answer = std::function<std::string(const Json::Value& body)>;
  struct Outcome {
    Json::Value reply;
    bool hasChanged;  // anything, so that a second time would be answered otherwise
  };

  void GoOnInTime();
  bool HasGiftsAt(int64_t time) const;
  std::string Serve(const char* service, const Request& request, const Answer& answer);
  std::string ActForPlayer(const Controller::Action& action, const Request& request, const Json::Value& body);
  std::string UpToDate(const std::string& kept, const std::string& account);
  Player Load(const std::string& account);
  Call CallOf(Player& player, const Request& request, const Json::Value& body);
  Outcome Act(const Controller::Action& action, Call& call);

  const std::string _delivery, _refusals;
  const bool _debug;
  const Content _content;

  std::mutex _lock;  // one request at a time
  int64_t _now = 0;  // when it began
  Database _database;
  Accounts _accounts;
  Replies _replies;
  ChatSocket _chatSocket{0};
  ChatRooms _chat;
};
