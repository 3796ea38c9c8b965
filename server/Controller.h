#pragma once

#include "server/Input.h"
#include "server/Player.h"

class Accounts;
class ChatRooms;
class Database;

// What an action works with.
struct Call {
  Player& player;
  const Input body;
  const Content& content;
  Database& database;
  Accounts& accounts;
  ChatRooms& chat;
  const std::string& token;
  int64_t now;
  const std::string& delivery;  // the folder of what clients download

  // The server's price must be the one that the player was shown, which is that member of the body.
  void Pay(const Json::Value& price, std::string_view shownAs = "Cost") const;
};

// The result of an action that has nothing to tell.
inline Json::Value Done() {
  return Json::Value::Object({{"success", true}});
}

enum class Reply {
  User,         // carries the player's state, also when it is a refusal
  Login,        // with all of it, also what has not changed
  Plain,        // only the result: for actions that change nothing that the profile shows, and do no deed
  Secret,       // as Plain, with a token in it
  BeforeLogin,  // as Plain, for everybody; there is no player then
};

// Actions of a controller. Each returns the reply's "result". A file of controllers/ registers its own, and
// several files may add to one controller:
//
//   const Controller controller("SkyholmController", {{"UnlockRoom", UnlockRoom}});
class Controller {
 public:
  struct Action {
    Action(std::string_view name, Json::Value (*run)(Call&), Reply reply = Reply::User)
        : name(name), run(run), reply(reply) {}

    std::string_view name;
    Json::Value (*run)(Call&);
    Reply reply;
  };

  static constexpr std::string_view debug = "DebugController";

  Controller(std::string_view name, std::initializer_list<Action> actions);
  // Throws a Refusal that says which of the two does not exist.
  static const Action& Find(std::string_view controller, std::string_view action, bool withDebug);
};
