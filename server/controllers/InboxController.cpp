#include "server/Controller.h"

namespace {

// later: the messages themselves, with what can be claimed
Json::Value GetMessages(Call&) {
  return Json::Value::Object({{"success", true}, {"messages", Json::Value::Object()}});
}

const Controller controller("InboxController", {{"GetMessages", GetMessages, Controller::Reply::Plain}});

}  // namespace
