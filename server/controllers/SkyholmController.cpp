#include "server/Controller.h"
#include "server/DailySpin.h"
#include "server/Escrow.h"
#include "server/Inbox.h"

namespace {

Json::Value OnReturnToSkyholm(Call& call) {
  return Json::Value::Object({{"success", true},
                              {"badging", Json::Value::Object({{"InAlliance", false}, {"numRequests", 0}})},
                              {"dailySpin", DailySpin::Info(call.content, call.player, call.now)},
                              {"messages", Inbox::Messages(call.player, call.body["limit"].Or(0).Int(-1))},
                              {"escrowRefundables", Escrow::Refundable(call.player)}});
}

Json::Value RoomNamed(const Call& call, const std::string& name) {
  for (const Json::Value room : call.content.Table("UnlockableObjects").Elements()) {
    if (room["ObjectId"].View() == name && room["UnlockLevel"].AsInt() >= 0) return room;
  }
  throw Refusal("There is no room " + name);
}

Json::Value UnlockRoom(Call& call) {
  const std::string name = call.body["RoomName"].Text();
  const Json::Value unlocked = call.player.Data()["UnlockedRooms"];
  if (IndexOf(unlocked, name) >= 0) return Done();
  const Json::Value room = RoomNamed(call, name);
  if (call.player.Level() < room["UnlockLevel"].AsInt()) throw Refusal("Your level is too low for this room");
  call.Pay(call.player.PriceOf(room["Cost"].View()));
  unlocked.Append(name);
  return Done();
}

const Controller controller("SkyholmController", {{"OnReturnToSkyholm", OnReturnToSkyholm, Refuses::InResult},
                                                  {"UnlockRoom", UnlockRoom, Refuses::InResult}});

}  // namespace
