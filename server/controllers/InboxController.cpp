#include "server/Controller.h"
#include "server/Inbox.h"

namespace {

Json::Value GetMessages(Call& call) {
  return Json::Value::Object(
      {{"success", true}, {"messages", Inbox::Messages(call.player, call.body["limit"].Or(0).Int(-1))}});
}

Json::Value ClaimMessage(Call& call) {
  const Inbox::Code code = Inbox::Claim(call.player, call.body["messageId"].Text());
  return Json::Value::Object(
      {{"success", code == Inbox::Code::Success}, {"errorCode", static_cast<int32_t>(code)}});
}

Json::Value SetMessageSeenStates(Call& call) {
  for (const auto& [id, seen] : call.body["messageStates"].Members(1000)) {
    Inbox::SetSeen(call.player, id, seen.Flag());
  }
  return Done();
}

const Controller controller("InboxController",
                            {{"GetMessages", GetMessages, Reply::Plain},
                             {"ClaimMessage", ClaimMessage},
                             {"SetMessageSeenStates", SetMessageSeenStates, Reply::Plain}});

}  // namespace
