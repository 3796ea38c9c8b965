#include "server/Fights.h"

#include "server/Campaigns.h"
#include "server/Escrow.h"
#include "server/Road.h"
#include "server/Survival.h"

namespace {

constexpr size_t longestReplay = 20000;

std::map<std::string, Fights::Kind::Verdict*, std::less<>>& Verdicts() {
  static std::map<std::string, Fights::Kind::Verdict*, std::less<>> verdicts;
  return verdicts;
}

void Forget(const Player& player) {
  player.State()["Hidden"].Remove("Fight");
}

Json::Value BattleOf(const Player& player, std::string_view id) {
  for (const Json::Value battle : player.User()["BattleInstances"].Elements()) {
    if (battle["ID"].View() == id) return battle;
  }
  return {};
}

// The result of a fight that was never finished: it is lost, and all its heroes have fallen.
Input Lost(const Json::Value& battle) {
  const Json::Value fallen = Json::Value::Object();
  for (const Json::Value hero : battle["AttackerCharacters"].Elements())
    fallen.SetItem(hero["ID"].View(), Survival::Fallen());
  return Input(Json::Value::Object({{"conquered", false}, {"attackCharacterStatus", fallen}}));
}

// Ends the last fight. Returns the verdict, or null if the fight had not begun.
Json::Value GiveUp(Call& call) {
  const Json::Value fight = Fights::Current(call.player);
  const Json::Value battle = BattleOf(call.player, fight["ID"].View());
  const bool isLost = fight["HasBegun"].AsBoolean() && !battle.IsNull();
  const Json::Value verdict =
      isLost ? Fights::Finish(call, battle["ID"].Text(), Lost(battle)) : Json::Value();
  Forget(call.player);
  return verdict;
}

}  // namespace

Fights::Kind::Kind(std::string_view name, Verdict* finish) {
  Verdicts().emplace(name, finish);
}

void Fights::Start(Call& call, const Json::Value& battle, const Json::Value& price, const char* kind) {
  if (!Verdicts().contains(kind)) throw std::logic_error("No Fights::Kind is called " + std::string(kind));
  const std::string id = battle["ID"].Text();
  battle.SetItem("Kind", kind);
  call.player.BeginBattle(id, battle);
  Forget(call.player);
  Current(call.player).SetItem("ID", id);
  Current(call.player).SetItem("Kind", kind);
  Current(call.player).SetItem("StartedAt", call.now);
  Escrow::Hold(call.player, id, price, call.now, kind);
}

// The client also calls this for each later wave, and for battles that it has made up itself.
void Fights::Begin(Call& call, const std::string& battle) {
  Escrow::Consume(call.player, battle);
  const Json::Value fight = Current(call.player);
  if (fight["ID"].View() != battle || fight["HasBegun"].AsBoolean()) return;
  fight.SetItem("HasBegun", true);
  if (fight["Kind"].View() == "Battle") Road::UseAttempt(call, BattleOf(call.player, battle));
}

// If the client sends the last result again, because the reply may have been lost, it gets the same verdict
// and no more rewards.
Json::Value Fights::Finish(Call& call, const std::string& id, const Input& results) {
  const Json::Value last = call.player.Hidden("LastBattle");
  if (!id.empty() && last["Verdict"]["battleID"].View() == id) return last["Verdict"];
  const Json::Value battle = BattleOf(call.player, id);
  if (battle.IsNull() || Current(call.player)["ID"].View() != id)
    throw Refusal("This battle is not being fought");
  const std::string kind = Current(call.player)["Kind"].Text();
  Begin(call, id);
  call.player.EndBattle(id);
  Forget(call.player);

  const bool won = results["conquered"].Flag();
  const int32_t stars = std::max(mostStars - results["deathNumber"].Or(0).Int(), 1);
  const auto known = Verdicts().find(kind);  // kinds that no longer exist end like map battles
  const auto verdictOf = known == Verdicts().end() ? &Road::Finish : known->second;
  const Json::Value verdict = verdictOf(call, battle, {won, stars, results});
  if (won) CountVictory(call, verdict, stars, 1, battle["AttackerCharacters"]);
  verdict.SetItem("battleID", id);
  verdict.SetItem("Kind", kind);
  for (const char* power : {"AttackerPowerScore", "DefenderPowerScore"})
    verdict.SetItem(power, results[power].Or(0).Int());
  last.SetItem("Verdict", verdict);
  last.SetItem("Replay", results["battleReplayData"].Or("").Text(longestReplay));
  return verdict;
}

// Only defeats at the long table are reported, because there the fallen heroes are missing for the day.
void Fights::EndLast(Call& call) {
  const Json::Value verdict = GiveUp(call);
  if (verdict["IsSurvivalMode"].AsBoolean()) Survival::TellOfDefeat(call, verdict);
}

void Fights::OnLogin(const Player& player) {
  if (!Current(player).IsEmpty()) Current(player).SetItem("IsLeft", true);
}

void Fights::EndLeft(Call& call) {
  if (!Current(call.player)["IsLeft"].AsBoolean()) return;
  if (const Json::Value verdict = GiveUp(call); !verdict.IsNull()) Survival::TellOfDefeat(call, verdict);
}

Json::Value Fights::VerdictOn(const BattlePlace& place, bool won, const Json::Value& rewards) {
  return Json::Value::Object({{"Rewards", rewards},
                              {"Conquered", won},
                              {"ScriptedBattleID", place.battle},
                              {"IsPVP", false},
                              {"IsSurvivalMode", false},
                              {"MatchmakingBand", ""},
                              {"CampaignId", place.campaign},
                              {"NodeId", place.node},
                              {"MapId", place.map}});
}

void Fights::CountVictory(const Call& call, const Json::Value& verdict, int32_t stars, int32_t times,
                          const Json::Value& heroes) {
  const Json::Value battle = verdict["ScriptedBattleID"], campaign = verdict["CampaignId"];
  const std::optional<BattlePlace> place = FindBattle(call.content, battle.View());
  const Json::Value type = call.content.Record("Campaign", campaign.View())["Type"];
  const Json::Value details = Json::Value::Object(
      {{"BattleID", battle},
       {"MapID", verdict["MapId"]},
       {"CampaignID", campaign},
       {"CampaignType", verdict["IsSurvivalMode"].AsBoolean() ? Json::Value("SurvivalMode") : type},
       {"Mode", place && place->heroic ? "Heroic" : "Normal"},
       {"Stars", std::to_string(stars)},
       {"Heroes", heroes}});
  call.player.Did({"BattleWon", details, times});
}
