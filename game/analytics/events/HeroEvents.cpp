// The progress of heroes, and their teams.
#include "game/analytics/events/TrackedEvent.h"
#include "game/common/OstrelApp.h"
#include "game/profile/Profile.h"

namespace {

using Costs = TrackingManager::Costs;
using Hero = TrackingManager::Hero;

// An event about spending something on a hero. Each event has its own key for the hero's level.
TrackedEvent Improvement(TrackingManager& tracking, const char* name, Hero hero,
                         const char* levelKey = "character_level_up") {
  TrackedEvent event(tracking, {name, "Sink"});
  event.With({{"character_id", hero.ID()},
              {levelKey, hero.Level()},
              {"sub3", hero.ProtoID()},
              {"sub4", hero.Level()}});
  return event;
}

TrackedEvent& PublishImprovement(TrackedEvent& event, Hero hero, int32_t remainingShards = 0) {
  return event.Publish("characterimprove", {{"player_level", event.level},
                                            {"character_name", hero.ProtoID()},
                                            {"improve_type", event.words.n},
                                            {"character_rank", std::to_string(hero.Rank())},
                                            {"shards_remaining", remainingShards},
                                            {"character_level", hero.Level()},
                                            {"currency_spent", event.words.v}});
}

void AttributeImprovement(const TrackedEvent& event, const char* token, Hero hero) {
  event.AttributeAfterTutorial(token, {event.words.n, "", event.words.st3, hero.ProtoID()});
}

// Reports first that it happened, and then its costs.
void TrackRenewal(TrackingManager& tracking, const char* name, Hero hero, Costs costs) {
  TrackedEvent event = Improvement(tracking, name, hero, name);
  PublishImprovement(event.With({{"character_rank", hero.Rank()}}), hero).Send();
  tracking.CurrencySpent(costs, name, std::to_string(hero.Rank()), "", hero.ProtoID());
}

void TrackPrestigeStep(TrackingManager& tracking, const char* action, Hero hero) {
  TrackedEvent(tracking, {action, "prestige", TrackingManager::st1General, "prestige"})
      .Publish("prestige", {{"protoId", hero.ProtoID()},
                            {"level", hero.Level()},
                            {"rank", hero.Rank()},
                            {"prestigeLevel", hero.PrestigeCount()},
                            {"action", action}})
      .Send();
}

void SendTeamChange(TrackedEvent& event, const TrackingManager::TeamChange& change, Hero hero) {
  event.Publish("superteam", {{"trigger_type", event.words.n},
                              {"player_level", event.level},
                              {"superteam_name", change.teamName},
                              {"superteam_index", change.teamIndex},
                              {"superteam_slot", change.teamPosition},
                              {"character_uid", change.characterId},
                              {"character_rank", hero.Rank()},
                              {"character_level", hero.Level()}});
  event.Send();
}

}  // namespace

// --- ranks, levels and skills

void TrackingManager::CharacterRankUp(Hero character, Costs costs, int32_t remainingShards) {
  TrackedEvent event = Improvement(*this, "character_rank_up", character);
  event.With({{"sub4", character.Rank()}, {"character_shards_remaining", remainingShards}});
  event.SendForEach(costs, [&](TrackedEvent& each) { PublishImprovement(each, character, remainingShards); });
  AttributeImprovement(event, UAConstants::AdjustRankUpHeroPostFTUE, character);
}

void TrackingManager::CharacterLevelUp(Hero character, Costs costs) {
  Improvement(*this, "character_level_up", character)
      .With({{"character_rank", character.Rank()}})
      .SendForEach(costs, [&](TrackedEvent& each) { PublishImprovement(each, character); });
}

void TrackingManager::ApplyHeroXP(Hero character, Costs costs) {
  TrackedEvent event = Improvement(*this, "apply_hero_xp", character);
  event.SendForEach(costs,
                    [&](TrackedEvent& each) { each.PublishSink(each.words.st3, character.ProtoID()); });
  event.AttributeAfterTutorial(UAConstants::AdjustApplyMetaAgentPostFTUE, event.words);
}

void TrackingManager::SkillLevelUp(Hero character, Text skillId, Costs costs) {
  CurrencySpent(costs, "skill_level_up", "", "", character.ProtoID() + "-" + skillId);
}

void TrackingManager::TrackTalentPoint(Hero character, Text abilityId, int32_t cost) {
  TrackedEvent event(*this, {"skill_point_spent", st1Economy, character.ProtoID(), abilityId, cost});
  event.With({{"character_rank", character.Rank()},
              {"character_level", character.Level()},
              {"character_proto", character.ProtoID()}});
  event.Send().AttributeAfterTutorial(UAConstants::AdjustUpgradeAbilitiesPostFTUE, event.words);
}

// --- gear

void TrackingManager::GearLevelUp(Hero character, Text gearProtoId, Costs costs) {
  const int32_t level = character.GetPieceOfGearLevel(gearProtoId);
  TrackedEvent event = Improvement(*this, "gear_level_up", character);
  event.With({{"gear_upgraded", gearProtoId}, {"gear_level", level}, {"gear_next_level", level + 1}});
  event.SendForEach(costs, [&](TrackedEvent& each) {
    each.Publish("gearlevelup", {{"player_level", each.level},
                                 {"ranked_to", level + 1},
                                 {"character_name", character.ProtoID()},
                                 {"character_level", character.Level()},
                                 {"currency_spent", each.words.v},
                                 {"currency_type", each.words.st3},
                                 {"gear_name", gearProtoId},
                                 {"gear_upgraded", gearProtoId},
                                 {"gear_level", level},
                                 {"gear_next_level", level + 1}});
  });
  AttributeImprovement(event, UAConstants::AdjustGearLevelUpPostFTUE, character);
}

void TrackingManager::GearRankUp(Hero character, Costs costs) {
  const int32_t rank = character.GearLevel();
  const Json::Value gear = Json::Value::Array();
  for (const std::string& piece : character.Gear()) gear.Append(piece);
  TrackedEvent event = Improvement(*this, "gear_rank_up", character);
  event.With({{"gear_rank", rank}, {"next_gear_rank", rank + 1}, {"ranked_to", rank + 1}, {"gear", gear}});
  event.SendForEach(costs, [&](TrackedEvent& each) {
    each.Publish("gearrankup", {{"player_level", each.level},
                                {"character_name", character.ProtoID()},
                                {"character_level", character.Level()},
                                {"currency_spent", each.words.v},
                                {"currency_type", each.words.st3},
                                {"gear_rank", rank},
                                {"next_gear_rank", rank + 1},
                                {"ranked_to", rank + 1}});
  });
  AttributeImprovement(event, UAConstants::AdjustGearRankUpPostFTUE, character);
}

// --- prestige and skins

void TrackingManager::CharacterPrestige(Hero character, Costs costs) {
  TrackRenewal(*this, "character_prestige", character, costs);
}

void TrackingManager::CharacterUnlockSkinChange(Hero character, Costs costs) {
  TrackRenewal(*this, "character_unlock_skin_change", character, costs);
}

void TrackingManager::TrackCharacterCheckedPrestige(Hero character) {
  TrackPrestigeStep(*this, "check_prestige_ui", character);
}

void TrackingManager::TrackCharacterSeenPrestigePopup(Hero character) {
  TrackPrestigeStep(*this, "seen_prestige_popup", character);
}

void TrackingManager::TrackPrestigeFTUESeen(Hero character) {
  TrackPrestigeStep(*this, "prestige_ftue_seen", character);
}

void TrackingManager::TrackCharacterPrestiged(Hero character) {
  TrackPrestigeStep(*this, "prestige", character);
}

void TrackingManager::TrackCharacterSkinChange(Text protoId, Text fromSkin, Text toSkin) {
  TrackedEvent(*this, {"skin_change", "skin", st1General, "skin"})
      .Publish("skin", {{"protoId", protoId}, {"fromSkin", fromSkin}, {"toSkin", toSkin}})
      .Send();
}

// --- teams

void TrackingManager::AssignSuperteam(const TeamChange& change) {
  const auto hero =
      _app ? _app->GetProfile().CharacterManager().GetCharacterById(change.characterId) : nullptr;
  if (!hero) return;
  TrackedEvent event(*this, {"character_assign_superteam", st1Economy, hero->ProtoID()});
  event.With({{"superteam_name", change.teamName},
              {"superteam_index", change.teamIndex},
              {"superteam_slot", change.teamPosition},
              {"character_uid", change.characterId},
              {"character_rank", hero->Rank()},
              {"character_level", hero->Level()}});
  SendTeamChange(event, change, *hero);
}

void TrackingManager::RemoveSuperteam(const TeamChange& change) {
  const auto hero =
      _app ? _app->GetProfile().CharacterManager().GetCharacterById(change.characterId) : nullptr;
  if (!hero) return;
  TrackedEvent event(*this, {"character_remove_superteam", st1Economy, hero->ProtoID()});
  event.With({{"superteam_index", change.teamIndex}, {"character_uid", change.characterId}});
  SendTeamChange(event, change, *hero);
}
