#pragma once

#include "server/Player.h"

class Accounts;
class ChatRooms;
class Database;

// What an action works with.
struct Call {
  Player& player;
  const Json::Value& body;
  const Content& content;
  Database& database;
  Accounts& accounts;
  ChatRooms& chat;
  const std::string& token;
  int64_t now;
  const std::string& delivery;  // the folder of what clients download

  // A member of the body, of the right kind and size; anything else is refused.
  std::string Text(std::string_view name, size_t longest = 200) const;
  int64_t Number(std::string_view name, int64_t lowest, int64_t highest) const;
  // The server's price must be the one that the player was shown.
  void Pay(const Json::Value& price) const;
};

// The result of an action that has nothing to tell.
inline Json::Value Done() {
  return Json::Value::Object({{"success", true}});
}

// The actions that a controller answers. Each returns the reply's "result"; a file of controllers/ holds one
// controller and registers it:
//
//   const Controller controller("SkyholmController", {{"UnlockRoom", UnlockRoom}});
class Controller {
 public:
  enum class Reply {
    User,         // carries the player's state
    Login,        // with all of it, also what has not changed
    Plain,        // only the result
    Secret,       // as Plain, with a token in it
    BeforeLogin,  // as Plain, for everybody; there is no player then
  };
  struct Action {
    std::string_view name;
    Json::Value (*run)(Call&);
    Reply reply = Reply::User;
  };

  Controller(std::string_view name, std::initializer_list<Action> actions);
  // Throws a Refusal that says which of the two does not exist.
  static const Action& Find(std::string_view controller, std::string_view action);
};
