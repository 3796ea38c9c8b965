#pragma once

#include "server/Input.h"
#include "server/Player.h"

class Accounts;
class ChatRooms;
class Database;

// Everything that an action can use.
struct Call {
  Player& player;
  const Input body;
  const Content& content;
  Database& database;
  Accounts& accounts;
  ChatRooms& chat;
  const std::string& token;
  int64_t now;
  const std::string& delivery;  // the folder with the files that clients download

  // Charges the price. It must be the price that the player was shown, which is in this member of the body.
  void Pay(const Json::Value& price, std::string_view shownAs = "Cost") const;
};

// The result of an action that returns no data.
inline Json::Value Done() {
  return Json::Value::Object({{"success", true}});
}

enum class Reply {
  User,         // carries the player's state, even with a refusal
  Login,        // carries all of that state, even what has not changed
  Plain,        // only the result: for actions that change nothing in the profile and do no deed
  Secret,       // like Plain, but the result contains a token
  BeforeLogin,  // like Plain, but needs no login; there is no player yet
};

// The actions of a controller. Each returns the "result" of the reply. Every file in controllers/ registers
// its own actions, and several files may add to one controller:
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
  // Throws a Refusal if the controller or the action does not exist.
  static const Action& Find(std::string_view controller, std::string_view action, bool withDebug);
};
