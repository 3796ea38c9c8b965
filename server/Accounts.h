#pragma once

#include "server/Content.h"
#include "server/Database.h"

// Who may act for which player. Tokens and device ids are kept as digests only.
class Accounts {
 public:
  // What a new player starts with is the content's profile of that name.
  Accounts(Database& database, const Content& content, Json::Value profile);

  // {UUID, type} or {UUID, type, socialId}. The same device always gets the same account. When its
  // games-platform user belongs to another account, the answer is a conflict that the player must settle.
  Json::Value LogIn(const Json::Value& body, int64_t now);

  // Only the token given last is good: whoever logs in elsewhere ends the session here.
  bool IsLoggedIn(const std::string& account, const std::string& token);

  // Both sides of a conflict, the other account first. Only who was told of the conflict holds its token.
  Json::Value ConflictOf(const std::string& account, const std::string& token);
  // Playing on with the token of one side settles it for the device.
  void SettleConflict(const std::string& account, const std::string& token);

  Json::Value NewState(const std::string& account, int64_t now) const;  // for one who begins again
  // What others may see of a player; null for an unknown one.
  Json::Value Inspect(const std::string& account);
  Json::Value Ranking();  // by victory points, the best first: {userKey, name, score}

  Json::Value Load(const std::string& account);
  void Store(const std::string& account, const Json::Value& state);

 private:
  Json::Value OpenConflict(const std::string& device, const std::string& other);
  std::string Create(int64_t now);
  std::string NewToken(const std::string& account);

  Database& _database;
  const Content& _content;
  const Json::Value _profile;
};
