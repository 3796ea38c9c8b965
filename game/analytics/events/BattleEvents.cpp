// Battles: their start, their costs and their results.
#include <numeric>

#include "game/analytics/events/TrackedEvent.h"
#include "game/cellar/LoggingManager.h"
#include "game/combat/sim/BattleInstance.h"
#include "game/combat/sim/BattleResultData.h"
#include "game/combat/sim/CombatantInstance.h"
#include "game/common/HelpersLookups.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/CampaignPrototype.h"
#include "game/data/records/ScriptedBattlePrototype.h"
#include "game/profile/Profile.h"

using Json::Value;

namespace {

using Text = TrackingManager::Text;

std::shared_ptr<const ScriptedBattlePrototype> DesignOf(const OstrelApp* app, Text scriptedBattle) {
  return app ? app->GetProtoDB().GetPrototype<ScriptedBattlePrototype>(scriptedBattle) : nullptr;
}

// The name of a battle in events.
std::string ReportedId(const OstrelApp* app, Text scriptedBattle) {
  const auto design = DesignOf(app, scriptedBattle);
  return design ? std::string(design->ReplacementBattleId) : "";
}

// Empty if the battle does not belong to a live event.
std::optional<CampaignSubType> LiveEventOf(const OstrelApp& app, Text scriptedBattle) {
  const auto place =
      Helpers::GetCampaignForScriptedBattle(app.GetProtoDB(), app.GetCampaignManager(), scriptedBattle);
  if (!place || place->campaign->Type != CampaignType::LiveEvent) return std::nullopt;
  return place->campaign->SubType;
}

std::string KeyOfSlot(size_t slot) {
  return "character_" + std::to_string(slot);
}

void AddHeroAt(TrackedEvent& event, size_t slot, const CharacterInstance& hero) {
  const std::string key = KeyOfSlot(slot);
  event.With({{key, hero.ProtoID()}, {key + "_rank", hero.Rank()}, {key + "_level", hero.Level()}});
}

// The publisher event "battle" with an empty result. It always contains all four slots, even empty ones.
void PublishBattle(TrackedEvent& event, const Profile& profile) {
  event.Publish("battle", {{"battle_type", event.words.st2},
                           {"battle_result", event.words.n},
                           {"battle_description", event.words.st3},
                           {"player_level", event.level},
                           {"superteam_powerscore", 0},
                           {"difficulty", ""},
                           {"auto_speed", ""},
                           {"auto_complete", ""},
                           {"trophies", profile.GetCurrency(Currency::VictoryPoints)},
                           {"combat_rating", 0},
                           {"attacker_trophy_gain", 0},
                           {"defender_powerscore", 0},
                           {"nodes_cleared", 0}});
  for (size_t slot = 0; slot < SuperteamInstance::CharactersPerSuperteam; ++slot) {
    const std::string key = KeyOfSlot(slot), rank = key + "_rank", level = key + "_level";
    event.PublishAlso({{key, event.data[key].Text()},
                       {rank, event.data[rank].AsInt()},
                       {level, event.data[level].AsInt()}});
  }
}

// --- the current battle

// The part that is the same in the events for the start and for the end of a battle.
class Fight {
 public:
  Fight(TrackingManager& tracking, OstrelApp& app, const BattleInstance& battle,
        const ScriptedBattlePrototype& design, Text moment, Text playMode);

  bool IsPvp() const { return !_liveEvent && _battle.IsPVP; }
  int32_t DefenderPower() const {
    return _battle.DefenderSuperteamData.GetPower(_battle.DefenderCharacterData);
  }
  const char* Milestone() const;  // null if it is not a milestone
  TrackedEvent& Publish();

  TrackedEvent event;

 private:
  void AddTeam();

  Profile& _profile;
  const BattleInstance& _battle;
  const std::optional<CampaignSubType> _liveEvent;
  const std::string _playMode;
};

Fight::Fight(TrackingManager& tracking, OstrelApp& app, const BattleInstance& battle,
             const ScriptedBattlePrototype& design, Text moment, Text playMode)
    : event(tracking, {}, &battle),
      _profile(app.GetProfile()),
      _battle(battle),
      _liveEvent(LiveEventOf(app, battle.ScriptedBattle)),
      _playMode(playMode) {
  const std::string kind = _liveEvent ? "live_event" : IsPvp() ? "MP" : "SP";
  event.words = {LowerCase(kind) + "_" + moment, battle.IsFakeBattle ? TrackingManager::st1Tutorial : "GM",
                 kind, design.ReplacementBattleId,
                 battle.AttackerSuperteam.GetPower(_profile.CharacterManager().OwnedCharacters())};
  event.With({{"battle_id", battle.ID}, {"arena", design.Arena}, {"room", design.Room}, {"sub3", playMode}});
  AddTeam();
  if (!IsPvp()) return;
  event.With({{"defender_userid", battle.DefenderUserID},
              {"defender_username", battle.DefenderUserName},
              {"difficulty", ""}});
}

void Fight::AddTeam() {
  const std::vector<std::string>& ids = _battle.AttackerSuperteam.Heroes();
  const Value characters = Value::Array();
  for (size_t slot = 0; slot < ids.size(); ++slot) {
    const auto hero = _profile.CharacterManager().GetCharacterById(ids[slot]);
    if (!hero) continue;
    characters.Append(ids[slot]);
    AddHeroAt(event, slot, *hero);
  }
  event.With({{"characters", characters}});
}

TrackedEvent& Fight::Publish() {
  PublishBattle(event, _profile);
  return event.PublishAlso({{"superteam_powerscore", event.words.v},
                            {"difficulty", event.data["difficulty"].Text()},
                            {"auto_speed", _playMode},
                            {"auto_complete", _playMode},
                            {"defender_powerscore", DefenderPower()}});
}

const char* Fight::Milestone() const {
  using UA = UAConstants;
  using Tokens = std::map<std::string_view, const char*>;
  static const Tokens ofCounters = {{"mp_start", UA::AdjustPvPBattleStart},
                                    {"mp_success", UA::AdjustPvpSuccess},
                                    {"mp_failure", UA::AdjustPvPBattleFailure},
                                    {"live_event_start", UA::AdjustUpgradeEventStart},
                                    {"live_event_success", UA::AdjustUpgradeEventSuccess},
                                    {"live_event_failure", UA::AdjustUpgradeEventFailure}};
  static const Tokens ofHeroChallenges = {{"live_event_start", UA::AdjustHeroChallengeEventStart},
                                          {"live_event_success", UA::AdjustHeroChallengeEventSuccess},
                                          {"live_event_failure", UA::AdjustHeroChallengeEventFailure}};
  static const Tokens ofSurvival = {{"sp_start", UA::AdjustREDAlertsBattleStart},
                                    {"sp_success", UA::AdjustREDAlertsBattleSuccess},
                                    {"sp_failure", UA::AdjustREDAlertsBattleFailure}};
  static const Tokens ofFirstChapter = {{"battle_1_1", UA::AdjustStartCampaignNormalCh1Node1},
                                        {"battle_1_2", UA::AdjustStartCampaignNormalCh1Node2},
                                        {"battle_1_3", UA::AdjustStartCampaignNormalCh1Node3},
                                        {"battle_1_4", UA::AdjustStartCampaignNormalCh1Node4},
                                        {"battle_1_1_heroic", UA::AdjustStartCampaignHeroicCh1Node1},
                                        {"battle_1_4_heroic", UA::AdjustStartCampaignHeroicCh1Node4}};
  const auto among = [](const Tokens& tokens, Text key) {
    return tokens.contains(key) ? tokens.at(key) : nullptr;
  };
  const std::string& counter = event.words.n;
  if (_liveEvent == CampaignSubType::CharacterEvent) return among(ofHeroChallenges, counter);
  if (_liveEvent || IsPvp()) return among(ofCounters, counter);
  if (_battle.IsSurvivalMode) return among(ofSurvival, counter);
  return counter == "sp_start" ? among(ofFirstChapter, _battle.ScriptedBattle) : nullptr;
}

// Null if the battle is not tracked.
std::shared_ptr<const ScriptedBattlePrototype> DesignOfFought(const OstrelApp* app,
                                                              const BattleInstance& battle) {
  if (!battle.IsReplay) return DesignOf(app, battle.ScriptedBattle);
  LoggingManager::LogWarning("Battle was a replay, not tracked");
  return nullptr;
}

const char* OutcomeOf(const BattleResultData& results) {
  if (BattleResultData::GetNumAliveCharacters(results.DefenderCharacterStatus) < 1) return "success";
  return BattleResultData::GetNumAliveCharacters(results.AttackerCharacterStatus) < 1 ? "failure" : "quit";
}

// --- the survival mode

bool IsAlive(const TrackingManager::SurvivalRun& run, const CharacterInstance& hero) {
  return std::ranges::count(run.dead, hero.ID()) == 0;
}

void AddSurvivalTeam(TrackedEvent& event, const TrackingManager::SurvivalRun& run,
                     const CharacterManager& owned) {
  const size_t slots = std::min<size_t>(run.team.size(), SuperteamInstance::CharactersPerSuperteam);
  for (size_t slot = 0; slot < slots; ++slot) {
    const auto hero = owned.GetCharacterById(run.team[slot]);
    if (!hero) continue;
    AddHeroAt(event, slot, *hero);
    const std::string key = KeyOfSlot(slot);
    event.With({{key + "_powerscore", hero->GetPower()}, {key + "_alive", IsAlive(run, *hero)}});
  }
}

void AddRoster(TrackedEvent& event, const TrackingManager::SurvivalRun& run, const CharacterManager& owned) {
  std::vector<int32_t> powers;
  int32_t aliveCount = 0, alivePower = 0;
  for (const CharacterManager::Character& hero : owned.OwnedCharacters()) {
    powers.push_back(hero->GetPower());
    if (!IsAlive(run, *hero)) continue;
    ++aliveCount;
    alivePower += powers.back();
  }
  std::ranges::sort(powers);  // despite its name, "Top4HeroesPower" contains the weakest
  const auto count = static_cast<int32_t>(powers.size());
  const int32_t power = std::accumulate(powers.begin(), powers.end(), 0);
  event.With({{"TotalHeroesCount", count},
              {"TotalHeroesPower", power},
              {"Top4HeroesPower", std::accumulate(powers.begin(), powers.begin() + std::min(count, 4), 0)},
              {"AliveHeroesCount", aliveCount},
              {"AliveHeroesPower", alivePower},
              {"DeadHeroesCount", count - aliveCount},
              {"DeadHeroesPower", power - alivePower}});
}

}  // namespace

// --- start and end

void TrackingManager::StartedBattle(const BattleInstance& battle, bool combatAuto, int32_t combatSpeed,
                                    const std::optional<ArenaOpponent>& opponent) {
  const auto design = DesignOfFought(_app, battle);
  if (!design) return;
  const std::string playMode = ConstructPlayModeString(combatAuto, combatSpeed);
  Fight fight(*this, *_app, battle, *design, "start", playMode);
  TrackedEvent& event = fight.event;
  if (fight.IsPvp() && opponent) {
    event.With({{"defender_level", opponent->level},
                {"defender_trophies", opponent->trophies},
                {"is_revengematch", opponent->isRevenge}});
  }
  fight.Publish().PublishAlso({{"username", _app->GetProfile().ProfileData().Name}}).Send();
  if (const char* token = fight.Milestone()) {
    event.Attribute(token, {event.words.n, event.words.st2, event.words.st3, playMode});
  }
}

void TrackingManager::FinishedBattle(const BattleResultData& results, const BattleInstance& battle,
                                     bool combatAuto, int32_t combatSpeed) {
  const auto design = DesignOfFought(_app, battle);
  if (!design) return;
  Fight fight(*this, *_app, battle, *design, OutcomeOf(results),
              ConstructPlayModeString(combatAuto, combatSpeed));
  TrackedEvent& event = fight.event;
  const TrackedEvent::Members outcome = {{"combat_rating", results.CombatRating()},
                                         {"attacker_trophy_gain", results.AttackerVictoryPointGain}};
  if (fight.IsPvp()) event.With(outcome).With({{"defender_powerscore", fight.DefenderPower()}});
  if (const char* token = fight.Milestone()) event.Attribute(token);
  fight.Publish().PublishAlso(outcome).Send();
  if (!fight.IsPvp()) return;

  // Sends it again from the defender's point of view.
  event.words.n = event.words.n == "mp_success" ? "mp_defense_failure" : "mp_defense_success";
  fight.Publish().PublishAlso(outcome).Send();
}

void TrackingManager::TrackCombatRating(Text source, int32_t value, Text location) {
  TrackedEvent(*this, {"combat_rating", "GM", source, location, value})
      .With({{"sub3", source}, {"sub4", location}})
      .Send();
}

// --- what battles cost

void TrackingManager::CurrencySpentForBattle(const BattleInstance& battle) {
  const auto design = DesignOf(_app, battle.ScriptedBattle);
  if (!design) return;
  const std::optional<CampaignSubType> liveEvent = LiveEventOf(*_app, battle.ScriptedBattle);
  CurrencySpent(Helpers::GetBattleCost(*design, &battle), battle.ScriptedBattle,
                GetCampaignKind(battle.ScriptedBattle),
                liveEvent ? std::string(Json::NameOf(*liveEvent)) : "", "");
}

void TrackingManager::TrackAutoResolve(const BattleResultData& results, int32_t sweeps) {
  const std::string& id = results.ScriptedBattleID;
  const auto design = DesignOf(_app, id);
  const auto cost = design ? Helpers::GetBattleAutoResolveCost(*design, nullptr) : std::vector<Currency>();
  const int32_t price = cost.empty() ? 0 : cost.front().Value * sweeps;
  AddRewards(results.Rewards, GetCampaignKind(id), ReportedId(_app, id));
  TrackedEvent(*this, {"tachyra_spent", "Sink", "", "tachyra", price})
      .With({{"sub1", ""}, {"sub2", "tachyra"}, {"sub3", id}})
      .PublishSink("", id)
      .Send();
}

void TrackingManager::TrackHeroicBattleRefresh(const Value& battleRefreshData) {
  const std::string id = battleRefreshData["BattleInstanceID"].Text();
  TrackedEvent(*this, {"hard_currency_spent", "Sink", "battle_cooldown", id})
      .With({{"sub1", battleRefreshData["RefreshCount"].AsInt()},
             {"sub2", battleRefreshData["BattleFought"].AsInt()},
             {"sub3", "battle_cooldown"},
             {"sub4", id}})
      .PublishSink("", "")
      .Send();
}

// --- during a battle

void TrackingManager::ToggleAutoComplete(bool autoCompleteActive, int32_t combatSpeed,
                                         const BattleInstance& battle) {
  TrackedEvent(*this, {autoCompleteActive ? "auto_complete_start" : "auto_complete_revert", st1Battle,
                       ReportedId(_app, battle.ScriptedBattle), battle.IsPVP ? st1Pvp : st1Pve, combatSpeed})
      .Send();
}

void TrackingManager::ToggleBattleSpeed(bool battleSpeedAccelerated, const BattleInstance& battle) {
  TrackedEvent(*this, {battleSpeedAccelerated ? "battle_haste_start" : "battle_haste_revert", st1Battle,
                       ReportedId(_app, battle.ScriptedBattle), battle.IsPVP ? st1Pvp : st1Pve})
      .Send();
}

void TrackingManager::TrackStatusEffectInfoClicked(Text characterProtoId, int32_t numStatusEffects) {
  const BattleInstance* battle = GetBattleInstance();
  const std::string id = battle ? ReportedId(_app, battle->ScriptedBattle) : "";
  TrackedEvent(*this, {"statuseffect_info_clicked", "Gameplay", id, characterProtoId, numStatusEffects})
      .Send();
}

void TrackingManager::CombatantDeath(const CombatantInstance& dead, const CombatantInstance* killer,
                                     Text abilityProtoID) {
  const BattleInstance* battle = GetBattleInstance();
  const char* where = battle && battle->IsFakeBattle ? st1Tutorial : st1Battle;
  TrackedEvent event(*this, {"character_killed", where, dead.ProtoId()});
  if (killer) event.With({{"killed_by", killer->ProtoId()}});
  event.With({{"skill_reponsible_for_kill", abilityProtoID}}).Send();
}

// --- the arena's map, and the survival mode

void TrackingManager::PvpHarvest(Text st2) {
  TrackedEvent(*this, {"pvp_harvest", st1Battle, st2}).Send();
}

void TrackingManager::PvpAbandon(Text st2) {
  TrackedEvent(*this, {"pvp_abandon", st1Battle, st2}).Send();
}

void TrackingManager::TrackSurvivalBattle(const BattleResultData& results, bool abandoned,
                                          const SurvivalRun& run) {
  const auto design = DesignOf(_app, results.ScriptedBattleID);
  if (!design) return;
  Profile& profile = _app->GetProfile();
  const char* result = results.Conquered ? "survival_victory" : "survival_defeat";
  TrackedEvent event(*this, {abandoned ? "survival_abandoned" : result, "GM", "survival",
                             design->ReplacementBattleId, run.nodesCleared});
  AddSurvivalTeam(event, run, profile.CharacterManager());
  if (results.Conquered) event.With({{"attempts", results.Attempts}});
  event.With({{"nodesCleared", run.nodesCleared}, {"arena", design->Arena}, {"room", design->Room}});
  AddRoster(event, run, profile.CharacterManager());

  PublishBattle(event, profile);
  event.PublishAlso({{"nodes_cleared", run.nodesCleared}});
  for (size_t slot = 0; slot < SuperteamInstance::CharactersPerSuperteam; ++slot) {
    const std::string power = KeyOfSlot(slot) + "_powerscore", alive = KeyOfSlot(slot) + "_alive";
    event.PublishAlso({{power, event.data[power].AsInt()}, {alive, event.data[alive].AsBoolean()}});
  }
  event.Send();
}

void TrackingManager::TrackSurvivalModePaidReset(int32_t resetNumber, Costs resetCost,
                                                 int64_t timeRemaining) {
  TrackedEvent event(*this, {"alert_reset"});
  event.With({{"resetNumber", resetNumber}});
  for (size_t i = 0; i < resetCost.size(); ++i) {
    const std::string number = std::to_string(i);
    event.With({{"costType" + number, resetCost[i].Type}, {"costValue" + number, resetCost[i].Value}});
  }
  event.With({{"timeRemaining", timeRemaining}}).Send();
}
