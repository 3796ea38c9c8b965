#include "server/Survival.h"

#include <numeric>

#include "server/Attempts.h"
#include "server/BattleConditions.h"
#include "server/Feature.h"
#include "server/Text.h"

namespace {

constexpr const char* hidden = "Survival";
constexpr const char* kindOfFight = "SurvivalModeBattle";
constexpr int32_t mostAbilities = 40;

// --- the threats

struct Day {
  int64_t began, number;
};
Day DayOf(const Call& call) {
  const int64_t offset = call.content.Table("SurvivalModeConf")["rolloverTimeOffset"].AsLong();
  const int64_t began = StartOfDay(call.now - offset) + offset;
  return {began, (began - offset) / secondsPerDay};
}

// The average of this member over the four heroes with the highest values.
int32_t Average(const Player& player, const char* member) {
  std::vector<int32_t> values;
  for (const Json::Value hero : player.User()["CharacterData"]["OwnedCharacters"].Elements())
    values.push_back(hero[member].AsInt());
  std::ranges::sort(values, std::greater());
  values.resize(std::min<size_t>(values.size(), Player::placesInATeam));
  return values.empty()
             ? 1
             : std::accumulate(values.begin(), values.end(), 0) / static_cast<int32_t>(values.size());
}

// They are as strong as the player's best heroes; each further threat is a little stronger.
Json::Value EnemiesOf(const Player& player, const Json::Value& record, int32_t place) {
  const Json::Value enemies = Json::Factory::Clone(record["EncounterCharacters"]);
  const int32_t level = std::max(Average(player, "Level") + place / 2 - 1, 1), rank = Average(player, "Rank");
  for (const Json::Value enemy : enemies.Elements()) {
    enemy.SetItem("Level", level);
    enemy.SetItem("Rank", std::clamp(rank - 1 + place / 4, 1, 5));
  }
  return enemies;
}

Json::Value BattleFor(const Call& call, const std::string& scripted, int32_t place) {
  const Json::Value record = BattleRecord(call.content, scripted);
  const std::string id = RandomText();
  return Json::Value::Object({{"ID", id},
                              {"ScriptedBattle", scripted},
                              {"DefenderCharacterData", EnemiesOf(call.player, record, place)},
                              {"DefenderSuperteam", Json::Value::Object({{"Heroes", Json::Value::Array()}})},
                              {"Encounters", record["Encounters"]},
                              {"Room", record["Room"].Text()},
                              {"IsNPC", true},
                              {"IsSurvivalMode", true},
                              {"BattleReplayDataID", id}});
}

// Each turn (a day on which the player comes, or a bought reset) has other threats in the same places.
Json::Value ThreatsOf(const Call& call, int64_t turn) {
  const Json::Value nodes = Json::Value::Array();
  const int32_t most = call.content.Table("SurvivalModeConf")["maxThreats"].AsInt();
  for (const auto& [id, node] : call.content.Records("ThreatNode").Members()) {
    const std::vector<std::string> pool = node["ThreatPool"].MemberNames();
    if (pool.empty() || nodes.Size() >= most) continue;
    const std::string& threat = pool[(turn + nodes.Size()) % std::ssize(pool)];
    const std::string scripted = node["ThreatPool"][threat]["ScriptedBattleID"].Text();
    nodes.Append(Json::Value::Object({{"nodeProtoId", id},
                                      {"threatId", threat},
                                      {"cleared", false},
                                      {"battleInstance", BattleFor(call, scripted, nodes.Size())}}));
  }
  return nodes;
}

void BeginAnew(Call& call, const Json::Value& run, const Day& day) {
  run.SetItem("Began", day.began);
  run.SetItem("Turn", run["Turn"].AsLong() + 1);
  run.SetItem("Threats", ThreatsOf(call, run["Turn"].AsLong()));
  run.SetItem("Heroes", Json::Value::Object());
  run.SetItem("Abandoned", Json::Value::Object());  // the heroes lost in them are back
  run.SetItem("Cleared", 0);
}

// The player's run. A new one begins every day.
Json::Value RunOf(Call& call) {
  const Json::Value run = call.player.Hidden(hidden);
  const Day day = DayOf(call);
  if (run["Began"].AsLong() != day.began) {
    run.SetItem("Resets", 0);
    BeginAnew(call, run, day);
  }
  return run;
}

int64_t EndOf(const Json::Value& run) {
  return run["Began"].AsLong() + secondsPerDay;
}

// Whether the client's screen is from today. On another day it shows other threats, rewards and resets.
bool IsOfToday(const Call& call, const Json::Value& run) {
  return call.body["nextRolloverTime"].Or(EndOf(run)).Number(0, INT64_MAX) == EndOf(run);
}

Json::Value ThreatOf(const Json::Value& run, std::string_view battle) {
  for (const Json::Value threat : run["Threats"].Elements()) {
    if (threat["battleInstance"]["ID"].View() == battle) return threat;
  }
  return {};
}

Json::Value PriceOfReset(const Call& call, int32_t resets) {
  const Json::Value prices = call.content.Table("SurvivalModeConf")["resetCosts"];
  return call.player.PriceOf(prices[std::min(resets, prices.Size() - 1)].View());
}

// --- the rewards

// The rewards in the client's format. Each bucket gives its reward of the day.
Json::Value RewardsOfTier(const Call& call, int32_t tier) {
  const Json::Value table = call.content.Table("SurvivalModeRewardTiers"), rewards = Json::Value::Array();
  for (const Json::Value name : table["tiers"][std::to_string(tier)]["Buckets"].Elements()) {
    const Json::Value bucket = table["buckets"][name.View()];
    if (!bucket.IsEmpty())
      rewards.Append(Json::Factory::Clone(bucket[static_cast<int32_t>(DayOf(call).number % bucket.Size())]));
  }
  return rewards;
}

// Grants what was promised at the start, and the experience for the victory.
Json::Value GrantRewards(const Call& call, const Json::Value& battle) {
  const int64_t xp = BattleRecord(call.content, battle["ScriptedBattle"].Text())["XP"].AsLong();
  const Json::Value rewards = call.player.GrantPrize(xp, "");
  for (const Json::Value reward : battle["Rewards"].Elements()) {
    call.player.Grant(reward);
    rewards.Append(reward);
  }
  return rewards;
}

// --- the wounds

Json::Value StatusFrom(const Input& status) {
  const Json::Value cooldowns = Json::Value::Object();
  for (const auto& [ability, turns] : status["abilityCooldowns"].Members(mostAbilities))
    cooldowns.SetItem(ability, turns.Int());
  return Json::Value::Object({{"health", status["health"].Int()},
                              {"maxHealth", status["maxHealth"].Int()},
                              {"shields", status["shields"].Or(0).Int()},
                              {"speed", status["speed"].Or(0).Whole(40)},
                              {"hasBeenDead", status["hasBeenDead"].Flag()},
                              {"abilityCooldowns", cooldowns}});
}

// Ignores everybody who was not in the battle.
Json::Value StatusesFrom(const Input& statuses, const Json::Value& fighters) {
  const Json::Value known = Json::Value::Object();
  for (const Json::Value fighter : fighters.Elements()) {
    const std::string id = fighter["ID"].Text();
    if (statuses[id].IsGiven()) known.SetItem(id, StatusFrom(statuses[id]));
  }
  return known;
}

// After a lost fight, nobody is better off than before. Otherwise the effects that help at the start of each
// battle would heal heroes whose player gives up again and again.
void KeepWounds(const Json::Value& run, const Json::Value& statuses, bool won) {
  for (const auto& [hero, status] : statuses.Members()) {
    const Json::Value before = run["Heroes"][hero];
    const auto keepTheLess = [&](const char* what) {
      status.SetItem(what, std::min(status[what].AsInt(), before[what].AsInt()));
    };
    if (!won) {
      if (!before.IsNull()) keepTheLess("health");
      keepTheLess("shields");
      keepTheLess("speed");  // progress towards the next turn; the enemies keep theirs
    }
    run["Heroes"].SetItem(hero, status);
  }
}

// Stores the enemies' wounds until the next try. The result only contains the wave that was fought last; all
// earlier waves have fallen. A wave without survivors does not appear again.
void KeepEnemies(const Json::Value& battle, const Json::Value& fought) {
  if (fought.IsEmpty()) return;
  if (!battle["DefenderCharacterStatus"].IsObject())
    battle.SetItem("DefenderCharacterStatus", Json::Value::Object());
  const Json::Value waves = Json::Factory::Clone(battle["Encounters"]);
  for (bool wasLast = false; !wasLast;) {
    bool anyStands = false;
    for (const Json::Value slot : waves[0]["Defenders"].Elements()) {
      const Json::Value known = fought[slot["CharacterID"].View()],
                        status = known.IsNull() ? Survival::Fallen() : known;
      battle["DefenderCharacterStatus"].SetItem(slot["CharacterID"].View(), status);
      wasLast |= !known.IsNull();
      anyStands |= status["health"].AsInt() > 0;
    }
    if (anyStands || waves.Size() == 1) break;
    waves.Remove(0);
  }
  battle.SetItem("Encounters", waves);
}

Json::Value Refused(const char* code, const char* why) {
  return Json::Value::Object({{"startBattleResultCode", code}, {"error", why}});
}

Json::Value ConsumeAbandonedBattles(Call& call) {
  for (const Input& id : call.body["ids"].List(100)) RunOf(call)["Abandoned"].Remove(id.Text());
  return Done();
}

// --- the actions

Json::Value GetSurvivalModeInfo(Call& call) {
  Fights::EndLeft(call);
  return Json::Value::Object({{"userData", Survival::UserData(call)}});
}

Json::Value UpdateTeam(Call& call) {
  std::vector<std::string> team;
  for (const Input& hero : call.body["team"].List(Player::placesInATeam)) team.push_back(hero.Text());
  Survival::UpdateTeam(call, team);
  return Done();
}

Json::Value StartBattle(Call& call) {
  return Survival::Start(call, call.body["nodeIndex"].Int());
}

Json::Value PerformPaidReset(Call& call) {
  const Json::Value run = RunOf(call);
  if (!IsOfToday(call, run)) throw Refusal("Another day has begun");
  if (call.body["numResetsMade"].Int() != run["Resets"].AsInt()) throw Refusal("This has been done already");
  Survival::Reset(call);
  return Json::Value::Object({{"userData", Survival::UserData(call)}});
}

const Fights::Kind kind(kindOfFight, &Survival::Finish);
const Controller controller("SurvivalModeController", {{"GetSurvivalModeInfo", GetSurvivalModeInfo},
                                                       {"UpdateTeam", UpdateTeam},
                                                       {"StartBattle", StartBattle},
                                                       {"PerformPaidReset", PerformPaidReset},
                                                       {"ConsumeAbandonedBattles", ConsumeAbandonedBattles}});

}  // namespace

Json::Value Survival::UserData(Call& call) {
  const Json::Value run = RunOf(call);
  const Json::Value threats = run["Threats"], fight = Fights::Current(call.player);
  const bool isFighting = fight["Kind"].View() == kindOfFight;
  int32_t engaged = -1;
  for (int32_t i = 0; i < threats.Size(); ++i) {
    if (isFighting && threats[i]["battleInstance"]["ID"].View() == fight["ID"].View()) engaged = i;
  }
  const int32_t resets = run["Resets"].AsInt(), cleared = run["Cleared"].AsInt();
  const Json::Value team = run["Team"].IsArray() ? run["Team"] : Json::Value::Array();
  return Json::Value::Object(
      {{"nextRolloverTime", EndOf(run)},
       {"lastRegeneratedThreats", run["Began"]},
       {"numNodesCleared", cleared},
       {"survivalModeComplete", cleared == threats.Size()},
       {"engagedNode", engaged},
       {"numResetsMade", resets},
       {"nextResetCost", PriceOfReset(call, resets)},
       {"activeBattle",  // of any kind
        fight.IsEmpty() ? Json::Value() : Json::Value::Object({{"StartedAt", fight["StartedAt"]}})},
       {"activeBattleRewardsTier", isFighting ? cleared + 1 : 0},
       {"nodes", threats},
       {"abandonedBattleResults", run["Abandoned"].IsObject() ? run["Abandoned"] : Json::Value::Object()},
       {"playerData", Json::Value::Object({{"team", team}, {"allCharacters", run["Heroes"]}})}});
}

void Survival::UpdateTeam(Call& call, const std::vector<std::string>& team) {
  const Json::Value places = Json::Value::Array();
  for (const std::string& hero : team) {
    if (!hero.empty() && (call.player.Hero(hero).IsNull() || IndexOf(places, hero) >= 0))
      throw Refusal("This team cannot be made");
    places.Append(hero);
  }
  RunOf(call).SetItem("Team", places);
}

Json::Value Survival::Start(Call& call, int32_t node) {
  Fights::EndLast(call);
  const Json::Value run = RunOf(call), threats = run["Threats"];
  if (!IsOfToday(call, run)) return Refused("SurvivalModeExpired", "Another day has begun");
  if (node >= threats.Size()) return Refused("InvalidNodeIndex", "There is no such threat");
  const Json::Value threat = threats[node];
  if (threat["cleared"].AsBoolean()) return Refused("NodeAlreadyCleared", "This threat is no more");

  const Json::Value heroes = Json::Value::Array(), statuses = Json::Value::Object();
  for (const Json::Value id : run["Team"].Elements()) {
    const Json::Value hero = call.player.Hero(id.View()), status = run["Heroes"][id.View()];
    if (hero.IsNull()) continue;
    if (!status.IsNull() && status["health"].AsInt() < 1)
      return Refused("EmptyFinalTeam", "Somebody in the team has fallen");
    heroes.Append(Json::Factory::Clone(hero));
    if (!status.IsNull()) statuses.SetItem(id.View(), status);
  }
  if (heroes.IsEmpty()) return Refused("EmptyTeamProvided", "Nobody is in the team");
  RequireConditions(call.player, threat["battleInstance"]["ScriptedBattle"].View(), heroes);

  const Json::Value battle = Json::Factory::Clone(threat["battleInstance"]);
  battle.SetItem("AttackerCharacters", heroes);
  battle.SetItem("AttackerSuperteam", Json::Value::Object({{"Heroes", run["Team"]}}));
  battle.SetItem("AttackerCharacterStatus", statuses);
  battle.SetItem("Rewards", RewardsOfTier(call, run["Cleared"].AsInt() + 1));
  Fights::Start(call, battle, {}, kindOfFight);
  return Json::Value::Object({{"startBattleResultCode", "Success"}, {"battleInstance", battle}});
}

// If the battle began yesterday, its threat and the wounds no longer matter.
Json::Value Survival::Finish(Call& call, const Json::Value& battle, const Fights::Outcome& outcome) {
  const auto& [won, stars, results] = outcome;
  const Json::Value run = RunOf(call), threat = ThreatOf(run, battle["ID"].View());
  const Json::Value ours = StatusesFrom(results["attackCharacterStatus"], battle["AttackerCharacters"]);
  const Json::Value theirs = StatusesFrom(results["defendCharacterStatus"], battle["DefenderCharacterData"]);
  const Json::Value rewards = won ? GrantRewards(call, battle) : Json::Value::Array();
  if (!threat.IsNull()) {
    KeepWounds(run, ours, won);
    if (won) {
      threat.SetItem("cleared", true);
      run.SetItem("Cleared", run["Cleared"].AsInt() + 1);
    } else {
      KeepEnemies(threat["battleInstance"], theirs);
      threat["battleInstance"].SetItem("ID", RandomText());  // the next try is another battle
    }
  }
  const Json::Value verdict = Fights::VerdictOn({.battle = battle["ScriptedBattle"].Text()}, won, rewards);
  verdict.SetItem("IsSurvivalMode", true);
  verdict.SetItem("attackCharacterStatus", ours);
  verdict.SetItem("defendCharacterStatus", theirs);
  verdict.SetItem("Attempts", 1);
  return verdict;
}

void Survival::Reset(Call& call) {
  Fights::EndLeft(call);
  const Json::Value run = RunOf(call);
  if (Fights::Current(call.player)["Kind"].View() == kindOfFight) throw Refusal("A battle is being fought");
  call.player.Pay(PriceOfReset(call, run["Resets"].AsInt()));
  run.SetItem("Resets", run["Resets"].AsInt() + 1);
  BeginAnew(call, run, DayOf(call));
}

Json::Value Survival::Fallen() {
  return Json::Value::Object(
      {{"health", 0}, {"maxHealth", 1}, {"shields", 0}, {"speed", 0}, {"hasBeenDead", true}});
}

void Survival::TellOfDefeat(Call& call, const Json::Value& verdict) {
  const Json::Value run = RunOf(call), told = Json::Factory::Clone(verdict);
  if (verdict["IsSurvivalMode"].AsBoolean() && run["Heroes"].IsEmpty())
    return;  // a battle of yesterday, whose losses no longer matter
  told.SetItem("BattleID", verdict["battleID"]);
  if (!run["Abandoned"].IsObject()) run.SetItem("Abandoned", Json::Value::Object());
  run["Abandoned"].SetItem(verdict["battleID"].View(), told);
}
