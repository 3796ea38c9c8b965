#include "server/Controller.h"
#include "server/DailySpin.h"
#include "server/Escrow.h"

namespace {

Json::Value OnReturnToSkyholm(Call& call) {
  return Json::Value::Object({{"success", true},
                              {"badging", Json::Value::Object({{"InAlliance", false}, {"numRequests", 0}})},
                              {"dailySpin", DailySpin::Info(call.content, call.player, call.now)},
                              {"messages", Json::Value::Object()},
                              {"escrowRefundables", Escrow::Refundable(call.player)}});
}

Json::Value UnlockRoom(Call& call) {
  const std::string room = call.Text("RoomName");
  const Json::Value price = call.content.Table("Rooms")[room];
  const Json::Value unlocked = call.player.Data()["UnlockedRooms"];
  for (const Json::Value one : unlocked.Elements()) {
    if (one.View() == room) return Json::Value::Object({{"success", true}});
  }
  if (price.IsNull()) throw Refusal("There is no room " + room);
  call.Pay(price);
  unlocked.Append(room);
  return Json::Value::Object({{"success", true}});
}

const Controller controller("SkyholmController",
                            {{"OnReturnToSkyholm", OnReturnToSkyholm}, {"UnlockRoom", UnlockRoom}});

}  // namespace
