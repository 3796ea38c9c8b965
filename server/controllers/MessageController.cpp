#include "server/Feature.h"

namespace {

constexpr int32_t mostMessages = 50;

Json::Value NoMessages(const Player&) {
  return Json::Value::Object({{"MessageData", Json::Value::Array()}});
}

Json::Value MarkSeenByTime(Call& call) {
  for (const Json::Value& message : call.player.User()["MessageData"].Elements())
    message.SetItem("seen", true);
  return Done();
}

Json::Value DeleteMessage(Call& call) {
  const Json::Value messages = call.player.User()["MessageData"];
  const std::string id = call.body["id"].Text();
  for (int32_t i = messages.Size(); i-- > 0;) {
    if (messages[i]["id"].View() == id) messages.Remove(i);
  }
  return Done();
}

// Players can only write to themselves, because nobody may write in somebody else's name.
Json::Value SendMessageTest(Call& call) {
  if (call.body["toUser"].Text() != call.player.Id()) throw Refusal("A test message goes to oneself");
  const Json::Value messages = call.player.User()["MessageData"], message = Json::Value::Object();
  for (const auto& [key, value] : call.body["messageData"].Members(20)) message.SetItem(key, value.Text());
  message.SetItem("type", call.body["messageType"].Text());
  message.SetItem("id", "message-" + std::to_string(call.now) + "-" + std::to_string(messages.Size()));
  message.SetItem("timestamp", call.now);
  message.SetItem("seen", false);
  messages.Append(message);
  if (messages.Size() > mostMessages) messages.Remove(0);
  return Done();
}

const Feature feature({.name = "Messages", .initial = NoMessages});
const Controller controller("MessageController", {{"MarkSeenByTime", MarkSeenByTime},
                                                  {"DeleteMessage", DeleteMessage},
                                                  {"SendMessageTest", SendMessageTest}});

}  // namespace
