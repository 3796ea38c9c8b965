#pragma once

#include "tests/server/ServerProcess.h"

// A player's account on a server of its own, which gets the same requests as the game would send. The
// server's clock moves only when the player comes back, and its random numbers come from a seed.
class GameAccount {
 public:
  GameAccount(const std::string& kind, int64_t unixTime, uint32_t seed);
  ~GameAccount();

  int64_t Now() const { return _now; }
  void ComeBackAt(int64_t unixTime);

  // Do("BattleController/FinishBattle", {...}) returns the action's result. A refusal has an "error".
  Json::Value Do(const std::string& action, const Json::Value& body = Json::Value::Object());

  // The player's state, as in the latest replies.
  const Json::Value& User() const { return _user; }
  // The tables of the game's design, which the server reads, too.
  const Json::Value& Table(const std::string& name) const;
  Json::Value Record(const char* category, std::string_view id) const {
    return Table("ProtoDB")[category][id];
  }

 private:
  struct Line;

  Json::Value Post(const char* path, const Json::Value& body);

  ServerProcess _server;
  int64_t _now;
  std::unique_ptr<Line> _line;
  std::string _account, _token;
  int64_t _requests = 0;
  Json::Value _user = Json::Value::Object();
  mutable std::map<std::string, Json::Value> _tables;
};
