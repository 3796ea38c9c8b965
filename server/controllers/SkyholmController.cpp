#include "server/AllianceMissions.h"
#include "server/DailySpin.h"
#include "server/Escrow.h"
#include "server/Inbox.h"

namespace {

Json::Value Badging(const Call& call) {
  Alliances alliances(call);
  alliances.CatchUp();
  const Alliances::Place place = alliances.Mine();
  const Json::Value badging = AllianceMissions::Info(call, alliances);
  badging.SetItem("InAlliance", !place.alliance.empty());
  badging.SetItem("AllianceId", place.alliance);
  badging.SetItem("AllianceName", alliances.Info(place.alliance)["name"]);
  badging.SetItem("JustJoinedAlliance", alliances.HasNews(Alliances::Joined));
  badging.SetItem("JustRejectedByAlliance", alliances.HasNews(Alliances::Rejected));
  const bool mayAnswer = place.rank >= Alliances::Officer;
  badging.SetItem("numRequests",
                  mayAnswer ? static_cast<int32_t>(alliances.Requests(place.alliance).size()) : 0);
  return badging;
}

Json::Value OnReturnToSkyholm(Call& call) {
  return Json::Value::Object({{"success", true},
                              {"badging", Badging(call)},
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
  call.player.Did({"RoomOpened", Json::Value::Object({{"Room", name}})});
  return Done();
}

const Controller controller("SkyholmController",
                            {{"OnReturnToSkyholm", OnReturnToSkyholm}, {"UnlockRoom", UnlockRoom}});

}  // namespace
