// Nodes on maps that players take from each other. The player searches for an opponent there and drives him
// away. After a while the node gives a reward, unless the player gives it up before.
#include "server/Arena.h"
#include "server/Campaigns.h"
#include "server/Feature.h"
#include "server/Fights.h"
#include "server/Rivals.h"

namespace {

constexpr const char* band = "matchmaking_arena";

struct Place {
  std::string campaign, map, node, battle;
};

Place PlaceNamed(const Call& call, const char* campaign, const char* map, const char* node) {
  const Place place{call.body[campaign].Text(), call.body[map].Text(), call.body[node].Text()};
  const Json::Value design = call.content.Record("Map", place.map)["Nodes"][place.node];
  if (design["Type"].View() != "PvP" || design["Battles"].IsEmpty())
    throw Refusal("Nobody can be driven away there");
  return {place.campaign, place.map, place.node, design["Battles"][0].Text()};
}

// The index of a node that the player holds or has recently given up; -1 if it is neither.
int32_t HeldAt(const Call& call, const Place& place) {
  const Json::Value nodes = call.player.User()["ConquestStates"];
  for (int32_t i = 0; i < nodes.Size(); ++i) {
    if (nodes[i]["MapId"].View() == place.map && nodes[i]["NodeId"].View() == place.node) return i;
  }
  return -1;
}

Json::Value DesignOf(const Call& call, std::string_view battle) {
  return call.content.Record("PvPBattle", call.content.Record("ScriptedBattle", battle)["PvPBattle"].View());
}

// --- searching for an opponent

Json::Value FindTarget(Call& call) {
  Fights::EndLast(call);
  const Place place = PlaceNamed(call, "campaignId", "mapId", "nodeId");
  const Json::Value searches = call.player.User()["NodeSearchTimestamps"];
  const std::string key = place.map + ":" + place.node;
  if (HeldAt(call, place) >= 0) throw Refusal("This place is taken");
  if (call.body["force"].Flag()) {
    call.player.Pay(call.player.PriceOf("pvp_find_targets"));
  } else if (call.now <
             searches[key].AsLong() + call.content.Setting("findTargetsRefreshCooldown", 300).AsLong()) {
    throw Refusal("The last search is still good");
  }
  const int64_t strength = StrengthOf(call.content, Arena::StrongestTeam(call.player, place.battle));
  const Json::Value opponent = ArenaBoard(call, "").Opponents(strength, 1).at(0);
  const Json::Value battle = Arena::BattleAgainst(call.content, "", opponent);
  battle.SetItem("CampaignId", place.campaign);
  battle.SetItem("MapId", place.map);
  battle.SetItem("NodeId", place.node);
  battle.SetItem("ScriptedBattle", place.battle);
  battle.SetItem("MatchmakingBand", band);
  call.player.User().SetItem("BattleInstances", Json::Value::Array({battle}));
  call.player.User()["OutpostData"].SetItem("PvPLastSearchTime", call.now);
  searches.SetItem(key, call.now);
  return Json::Value::Object({{"ID", battle["ID"]}});
}

Json::Value StartPvPBattle(Call& call) {
  const std::string id = call.body["battleInstanceID"].Text();
  const int64_t index = call.body["superteamIndex"].Number(0, 1000);
  const Json::Value battle = call.player.EndBattle(id);
  if (!battle["IsPVP"].AsBoolean()) throw Refusal("There is no such battle");
  const Player::Team team = call.player.TeamAt(index);
  const Json::Value price = Arena::PriceOf(call, battle, "startBattleCost");
  call.player.Pay(price);
  battle.SetItem("AttackerCharacters", Json::Factory::Clone(team.heroes));
  battle.SetItem("AttackerSuperteam", Json::Value::Object({{"Heroes", Json::Factory::Clone(team.places)}}));
  battle.SetItem("SuperteamId", index);
  Fights::Start(call, battle, price, "PvPBattle");
  return Json::Value::Object({{"battleID", id}});
}

// Rivals do not attack nodes that a player holds, so there is never a reason for revenge.
Json::Value Revenge(Call&) {
  throw Refusal("There is nothing to avenge");
}

// --- nodes that the player holds

Json::Value RequireHeld(const Call& call, const Place& place) {
  const int32_t index = HeldAt(call, place);
  const Json::Value node = index < 0 ? Json::Value() : call.player.User()["ConquestStates"][index];
  if (node.IsNull() || node["Abandoned"].AsBoolean()) throw Refusal("This place is not yours");
  return node;
}

Json::Value HarvestPvPNode(Call& call) {
  const Place place = PlaceNamed(call, "CampaignId", "MapId", "NodeId");
  const Json::Value node = RequireHeld(call, place);
  if (call.now < node["LastUpdated"].AsLong() + node["NodeHarvestTime"].AsLong())
    throw Refusal("There is nothing to harvest yet");
  call.player.User()["ConquestStates"].Remove(HeldAt(call, place));
  return call.player.GrantLoot(BattleRecord(call.content, place.battle)["FirstRewardTable"].View());
}

Json::Value RetreatPvPNode(Call& call) {
  const Json::Value node = RequireHeld(call, PlaceNamed(call, "CampaignId", "MapId", "NodeId"));
  node.SetItem("Abandoned", true);
  node.SetItem("CountdownActive", false);
  node.SetItem("LastModified", call.now);
  return Done();
}

// A node that was given up can be taken again after a while.
void ForgetAbandoned(Call& call) {
  const Json::Value nodes = call.player.User()["ConquestStates"];
  for (int32_t i = nodes.Size(); i-- > 0;) {
    const int64_t pause =
        call.content.Record("MatchmakingBand", nodes[i]["Band"].View())["CooldownAfterAbandon"].AsLong();
    if (nodes[i]["Abandoned"].AsBoolean() && call.now >= nodes[i]["LastModified"].AsLong() + pause)
      nodes.Remove(i);
  }
}

// --- previews

Json::Value PreviewPvPBattle(Call& call) {
  const std::string id = call.body["battleID"].Text();
  for (const Json::Value battle : call.player.User()["BattleInstances"].Elements()) {
    if (battle["ID"].View() != id) continue;
    const Json::Value record = BattleRecord(call.content, battle["ScriptedBattle"].Text());
    return Json::Value::Object(
        {{"BattleId", id},
         {"ScriptedBattle", battle["ScriptedBattle"]},
         {"BattleState", "New"},
         {"Enemies", battle["DefenderCharacterData"]},
         {"BattleRewards", PromiseOf(call.content, record["FirstRewardTable"].View())}});
  }
  throw Refusal("There is no such battle");
}

Json::Value PreviewPvPHarvestRewards(Call& call) {
  const std::string id = call.body["conquestStateID"].Text();
  for (const Json::Value node : call.player.User()["ConquestStates"].Elements()) {
    if (node["ConquestStateId"].View() != id) continue;
    const Json::Value battle =
        call.content.Record("Map", node["MapId"].View())["Nodes"][node["NodeId"].View()]["Battles"][0];
    const Json::Value record = BattleRecord(call.content, battle.Text());
    return Json::Value::Object(
        {{"BattleId", ""},
         {"ConquestStateId", id},
         {"ScriptedBattle", battle},
         {"CaptureRewards", PromiseOf(call.content, record["FirstRewardTable"].View())}});
  }
  throw Refusal("This place is not yours");
}

Json::Value NothingHeld(const Player&) {
  return Json::Value::Object({{"ConquestStates", Json::Value::Array()},
                              {"NodeSearchTimestamps", Json::Value::Object()},
                              {"OutpostData", Json::Value::Object({{"PvPLastSearchTime", 0}})}});
}

const Feature feature({.name = "Conquest", .initial = NothingHeld, .catchUp = ForgetAbandoned});
const Controller controller("BattleController",
                            {{"FindTarget", FindTarget},
                             {"StartPvPBattle", StartPvPBattle},
                             {"Revenge", Revenge},
                             {"HarvestPvPNode", HarvestPvPNode},
                             {"RetreatPvPNode", RetreatPvPNode},
                             {"PreviewPvPBattle", PreviewPvPBattle, Reply::Plain},
                             {"PreviewPvPHarvestRewards", PreviewPvPHarvestRewards, Reply::Plain}});

}  // namespace

Json::Value Arena::Conquer(Call& call, const Json::Value& battle, bool won) {
  const std::string scripted = battle["ScriptedBattle"].Text();
  const Json::Value record = BattleRecord(call.content, scripted), design = DesignOf(call, scripted);
  if (won) {
    call.player.User()["ConquestStates"].Append(
        Json::Value::Object({{"ConquestStateId", battle["ID"]},
                             {"UserId", call.player.Id()},
                             {"CampaignId", battle["CampaignId"]},
                             {"MapId", battle["MapId"]},
                             {"NodeId", battle["NodeId"]},
                             {"PlayerLevel", call.player.Level()},
                             {"GraceTimeLeft", 0},
                             {"Paused", false},
                             {"CountdownActive", true},
                             {"Harvesting", false},
                             {"Abandoned", false},
                             {"TimePassed", 0},
                             {"NodeHarvestTime", design["NodeHarvestTime"].AsLong()},
                             {"SuperteamId", battle["SuperteamId"]},
                             {"LastUpdated", call.now},
                             {"LastModified", call.now},
                             {"Band", battle["MatchmakingBand"]}}));
  }
  const Json::Value rewards =
      won ? call.player.GrantPrize(record["XP"].AsLong(), record["FirstRewardTable"].View())
          : Json::Value::Array();
  return VerdictOn(battle, won, rewards);
}
