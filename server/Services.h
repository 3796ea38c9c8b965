#pragma once

#include <mutex>

#include "server/Accounts.h"
#include "server/ChatRooms.h"
#include "server/Controller.h"
#include "server/Replies.h"

struct ServerOptions {
  int port = 0;                 // 0 picks a free one
  std::string data = ".";       // the folder for players' data
  std::string content;          // the game's content, unpacked
  std::string delivery;         // the packed content, as clients download it
  std::string profile = "new";  // what a new player starts with: a name, or a file "....json"
  std::string refusals;         // a file for trying out screens: the actions that it names are refused
  bool debug = false;           // offers the DebugController, which gives anything to anybody
};

// Answers requests, however they were transported. Each answer is a JSON object with a "code". A request
// makes all its changes or none, and they are on disk before the answer is sent.
class Services {
 public:
  struct Request {
    std::string body;
    std::string account, token;  // as the sender claims; not checked yet
    std::string id;              // the same when the request is repeated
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
    bool hasChanged;  // whether anything has, so that a repeated request could get another answer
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
  int64_t _now = 0;  // when the request began
  Database _database;
  Accounts _accounts;
  Replies _replies;
  ChatSocket _chatSocket{0};
  ChatRooms _chat;
};
