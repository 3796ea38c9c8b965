#include "server/Controller.h"
#include "server/Inbox.h"

namespace {

Json::Value GetMessages(Call& call) {
  return Json::Value::Object(
      {{"success", true}, {"messages", Inbox::Messages(call.player, call.body["limit"].AsInt())}});
}

Json::Value ClaimMessage(Call& call) {
  const Inbox::Code code = Inbox::Claim(call.player, call.Text("messageId"));
  return Json::Value::Object(
      {{"success", code == Inbox::Code::Success}, {"errorCode", static_cast<int32_t>(code)}});
}

Json::Value SetMessageSeenStates(Call& call) {
  for (const auto& [id, seen] : call.body["messageStates"].Members()) {
    Inbox::SetSeen(call.player, id, seen.AsBoolean());
  }
  return Done();
}

const Controller controller("InboxController",
                            {{"GetMessages", GetMessages, Controller::Reply::Plain},
                             {"ClaimMessage", ClaimMessage},
                             {"SetMessageSeenStates", SetMessageSeenStates, Controller::Reply::Plain}});

}  // namespace
