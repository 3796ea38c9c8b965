#pragma once

#include "server/Content.h"
#include "server/Database.h"

// Decides who may act for which player. Only digests of tokens and device ids are stored.
class Accounts {
 public:
  // `profile` says what a new player starts with (Player::Make).
  Accounts(Database& database, const Content& content, Json::Value profile);

  // The body is {UUID, type} or {UUID, type, socialId}. The same device always gets the same account. If its
  // games-platform user belongs to another account, the reply is a conflict that the player must settle.
  Json::Value LogIn(const Json::Value& body, int64_t now);

  // Only the latest token is valid: a login on another device ends the session on this one.
  bool IsLoggedIn(const std::string& account, const std::string& token);

  // Both sides of a conflict, the other account first. Only the device that was told of it has the token.
  Json::Value ConflictOf(const std::string& account, const std::string& token);
  // The player settles a conflict by playing on with the token of one side.
  void SettleConflict(const std::string& account, const std::string& token);

  Json::Value NewState(const std::string& account, int64_t now) const;  // for a player who starts again
  // The part of a player's data that others may see; null for an unknown player.
  Json::Value Inspect(const std::string& account);
  Json::Value Ranking();  // by victory points, highest first: {userKey, name, score}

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
