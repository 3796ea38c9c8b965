// The special conditions of a battle: which teams and heroes may enter it, and what its stage does to them.
#include "game/battle/OutpostManager.h"
#include "game/combat/rules/MoveData.h"
#include "game/combat/rules/StatusEffectSnapshot.h"
#include "game/combat/sim/BattleModel.h"
#include "game/combat/sim/CombatantInstance.h"
#include "game/combat/view/BattleManager.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "game/profile/BattleSpecialConditionsData.h"
#include "game/profile/Profile.h"
#include "game/profile/ProfileRecord.h"
#include "game/profile/SuperteamManager.h"

namespace {

constexpr auto required = EvaluationSemanticType::Requirement;
constexpr auto forbidden = EvaluationSemanticType::Restriction;

// The effects of all moves that exist, or only of those that `counts` accepts.
OutpostManager::Effects EffectsOf(const Profile& profile, const std::vector<MoveId>& moveIds,
                                  const std::function<bool(const MoveInstance&)>& counts = {}) {
  OutpostManager::Effects effects;
  for (const MoveId& id : moveIds) {
    const auto move = profile.Services().design.progression.MoveData().LoadMove(id);
    if (move && (!counts || counts(*move))) effects.emplace_back(*move);
  }
  return effects;
}

}  // namespace

// Null if the battle has none.
std::shared_ptr<const BattleSpecialConditions> OutpostManager::ConditionsOf(Id battleProtoId) const {
  const ProgressionDataManager& progression = _profile.Services().design.progression;
  return progression.BattleSpecialConditionsData().GetBattleSpecialConditions(battleProtoId);
}

OutpostManager::Conditions OutpostManager::GetBattleRequirements(Id battleProtoId) const {
  const auto conditions = ConditionsOf(battleProtoId);
  return conditions ? conditions->Requirements : Conditions();
}

OutpostManager::Conditions OutpostManager::GetBattleRestrictions(Id battleProtoId) const {
  const auto conditions = ConditionsOf(battleProtoId);
  return conditions ? conditions->Restrictions : Conditions();
}

OutpostManager::Effects OutpostManager::GetBattleAttackerEffects(Id battleProtoId) const {
  const auto conditions = ConditionsOf(battleProtoId);
  return conditions ? EffectsOf(_profile, conditions->AttackerMoves) : Effects();
}

OutpostManager::Effects OutpostManager::GetBattleDefenderEffects(Id battleProtoId) const {
  const auto conditions = ConditionsOf(battleProtoId);
  return conditions ? EffectsOf(_profile, conditions->DefenderMoves) : Effects();
}

// --- teams

bool OutpostManager::CanStartBattle(Id battleProtoId, int32_t superteamIndex) const {
  Conditions requirementsFailed, restrictionsFailed;
  return CanStartBattle(battleProtoId, superteamIndex, requirementsFailed, restrictionsFailed);
}

// An index without a team counts as an empty team.
bool OutpostManager::CanStartBattle(Id battleProtoId, int32_t superteamIndex, Conditions& requirementsFailed,
                                    Conditions& restrictionsFailed) const {
  const SuperteamManager::Team team = _profile.SuperteamManager().GetSuperteamInstanceByIndex(superteamIndex);
  const GameCondition::Team heroes =
      team ? team->GetCharacters(_profile.CharacterManager().OwnedCharacters()) : GameCondition::Team();
  const ProfileRecord player(_profile);

  requirementsFailed = GetBattleRequirements(battleProtoId);
  restrictionsFailed = GetBattleRestrictions(battleProtoId);
  std::erase_if(requirementsFailed, [&](const auto& one) { return one->Evaluate(player, heroes, required); });
  std::erase_if(restrictionsFailed,
                [&](const auto& one) { return !one->Evaluate(player, heroes, forbidden); });
  return requirementsFailed.empty() && restrictionsFailed.empty();
}

// --- heroes

bool OutpostManager::CharacterMeetsCriteria(const CharacterInstance& character,
                                            const Conditions& requirements, const Conditions& restrictions) {
  return std::ranges::all_of(requirements,
                             [&](const auto& one) { return one->Filter(character, required); }) &&
         std::ranges::none_of(restrictions,
                              [&](const auto& one) { return one->Filter(character, forbidden); });
}

std::vector<OutpostManager::BattleAllowedCharacter> OutpostManager::GetAllowedCharactersForBattle(
    Id battleProtoId) const {
  const Conditions requirements = GetBattleRequirements(battleProtoId);
  const Conditions restrictions = GetBattleRestrictions(battleProtoId);
  std::vector<BattleAllowedCharacter> allowed;
  for (const auto& hero : _profile.CharacterManager().OwnedCharacters()) {
    if (CharacterMeetsCriteria(*hero, requirements, restrictions))
      allowed.push_back({hero, GetModifiersAffectingCharacter(*hero, battleProtoId)});
  }
  return allowed;
}

std::vector<std::string> OutpostManager::GetAllowedCharactersIDForBattle(
    Id battleProtoId, const std::vector<std::string>& characterProtoIDs) const {
  const auto conditions = ConditionsOf(battleProtoId);
  if (!conditions) return {};
  std::vector<std::string> allowed;
  for (const std::string& protoId : characterProtoIDs) {
    const auto hero = _profile.CharacterManager().GetCharacterByProtoId(protoId);
    if (hero && CharacterMeetsCriteria(*hero, {}, conditions->Restrictions)) allowed.push_back(protoId);
  }
  return allowed;
}

// Tests the stage's moves on a temporary combatant, as if the hero were alone in the battle.
OutpostManager::Effects OutpostManager::GetModifiersAffectingCharacter(CharacterInstance& character,
                                                                       Id battleProtoId) const {
  const auto conditions = ConditionsOf(battleProtoId);
  const Ref<BattleModel> model = App().GetBattleManager().BattleModel();
  if (!conditions || conditions->AttackerMoves.empty() || !model) return {};

  const auto combatant = std::make_shared<CombatantInstance>(
      *model, character, BattleManager::AttackerFactionID, CharacterControllerType::PlayerCharacterController,
      SuperteamInstance::SuperteamMemberRole::Any, 0.0f);
  const CombatantList targets = {combatant.get()};
  MoveExecutionInfo arrival;
  arrival.Setup(*combatant, &targets, combatant.get(), nullptr, MoveExecutionType::Alive);
  return EffectsOf(_profile, conditions->AttackerMoves,
                   [&arrival](const MoveInstance& move) { return move.MeetsRequirements(arrival); });
}

void OutpostManager::CharacterHasStageModifier(CharacterInstance& character, Id scriptedBattleID,
                                               bool& hasBuff, bool& hasDebuff) const {
  const Effects effects = GetModifiersAffectingCharacter(character, scriptedBattleID);
  hasBuff = std::ranges::count(effects, StatusEffectTagType::Buff, &StatusEffectSnapshot::Tag) > 0;
  hasDebuff = std::ranges::count(effects, StatusEffectTagType::Debuff, &StatusEffectSnapshot::Tag) > 0;
}
