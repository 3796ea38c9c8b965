#include "game/teams/VersusUIController.h"

#include "game/battle/BattlePreviewInstance.h"
#include "game/battle/OutpostManager.h"
#include "game/combat/rules/MoveModel.h"
#include "game/combat/rules/StatusEffectSnapshot.h"
#include "game/common/App.h"
#include "game/common/Managed.h"
#include "game/data/tables/CharacterAttributeIndex.h"
#include "game/heroes/skills/HeroSkillTreeController.h"
#include "game/profile/Profile.h"
#include "game/profile/ProfileRecord.h"

static const Managed<VersusUIController> managed({.madeAnew = true});

VersusUIController& OstrelApp::GetVersusUIController() const {
  return managed.Of(*this);
}

namespace {

VersusUIController::Rule RuleOf(const GameCondition& condition, bool isKept) {
  return {isKept ? "icon_req_versus" : "icon_stop_versus",
          (isKept ? "[00FF00]" : "[FF0000]") + T(condition.Description), !isKept};
}

VersusUIController::Rule RuleOf(const StatusEffectSnapshot& effect) {
  return {std::string(effect.Icon), T("versus_effect", {{"name", T(std::string(effect.Name))},
                                                        {"text", T(std::string(effect.Description))}})};
}

}  // namespace

OutpostManager& VersusUIController::Outpost() const {
  return App().GetProfile().OutpostManager();
}

// --- a team

bool VersusUIController::hasConditions(Id battleId) const {
  return !Outpost().GetBattleRequirements(battleId).empty() ||
         !Outpost().GetBattleRestrictions(battleId).empty();
}

std::vector<VersusUIController::Rule> VersusUIController::GetRules(Id battleId,
                                                                   const Characters& heroes) const {
  using enum EvaluationSemanticType;
  const ProfileRecord player(App().GetProfile());
  std::vector<Rule> rules;
  for (const auto& condition : Outpost().GetBattleRequirements(battleId))
    rules.push_back(RuleOf(*condition, !heroes.empty() && condition->Evaluate(player, heroes, Requirement)));
  for (const auto& condition : Outpost().GetBattleRestrictions(battleId))
    rules.push_back(RuleOf(*condition, !heroes.empty() && !condition->Evaluate(player, heroes, Restriction)));
  for (const StatusEffectSnapshot& effect : Outpost().GetBattleAttackerEffects(battleId))
    rules.push_back(RuleOf(effect));
  for (const StatusEffectSnapshot& effect : Outpost().GetBattleDefenderEffects(battleId))
    rules.push_back(RuleOf(effect));
  return rules;
}

bool VersusUIController::isFillingRequirementsAndRestrictions(Id battleId, int32_t superteamIndex) const {
  return Outpost().CanStartBattle(battleId, superteamIndex);
}

std::string VersusUIController::GetTextRequirementMissing(Id battleId, int32_t superteamIndex) const {
  OutpostManager::Conditions requirements, restrictions;
  Outpost().CanStartBattle(battleId, superteamIndex, requirements, restrictions);
  std::string text;
  for (const OutpostManager::Conditions& broken : {requirements, restrictions}) {
    for (const auto& condition : broken) text += T(condition->Description) + "\n";
  }
  return text;
}

// --- a hero

bool VersusUIController::CharacterMeetsRequirements(const CharacterInstance& hero, Id battleId) const {
  return OutpostManager::CharacterMeetsCriteria(hero, Outpost().GetBattleRequirements(battleId), {});
}

bool VersusUIController::CharacterMeetsRestrictions(const CharacterInstance& hero, Id battleId) const {
  return OutpostManager::CharacterMeetsCriteria(hero, {}, Outpost().GetBattleRestrictions(battleId));
}

bool VersusUIController::CharacterMeetsCriteria(const CharacterInstance& hero, Id battleId) const {
  return CharacterMeetsRequirements(hero, battleId) && CharacterMeetsRestrictions(hero, battleId);
}

std::vector<std::string> VersusUIController::GetAllowedCharactersIDForBattle(Id battleId) const {
  return Outpost().GetAllowedCharactersIDForBattle(
      battleId, App().GetCharacterAttributeIndex().GetOwnableCharacterProtoIDs());
}

std::string VersusUIController::getLeaderMoveText(const CharacterInstance& hero) const {
  std::string text;
  for (const auto& move : hero.GetLeaderMoves()) {
    if (!move->IsLockedByRank(hero.Rank()))
      text +=
          HeroSkillTreeController::GetPanelDescription(App().GetLocalizationManager(), hero, *move, false);
  }
  return text;
}

// --- the enemies

VersusUIController::Characters VersusUIController::GetDifferentNonBossEnemiesList(const Characters& enemies,
                                                                                  Id bossProtoId) {
  Characters different;
  for (const auto& enemy : enemies) {
    if (enemy->ProtoID() != bossProtoId &&
        !CharacterManager::GetCharacterByProtoId(enemy->ProtoID(), different))
      different.push_back(enemy);
  }
  return different;
}

int32_t VersusUIController::GetAffinityCount(const Characters& enemies, BattleWords::DamageType damageType) {
  return static_cast<int32_t>(std::ranges::count(enemies, damageType, &CharacterInstance::GetDamageType));
}

int32_t VersusUIController::GetMaxAffinity(const BattlePreviewInstance& battle) {
  return static_cast<int32_t>(battle.Encounters.size()) * SuperteamInstance::CharactersPerSuperteam;
}

int32_t VersusUIController::GetAffinityMatch(const Characters& team, const BattlePreviewInstance& battle) {
  int32_t points = 0;
  for (int32_t wave = 0; wave < std::ssize(battle.Encounters); ++wave)
    points += GetAffinityMatch(team, battle.GetEncounterCharacters(wave));
  return points;
}

int32_t VersusUIController::GetAffinityMatch(const Characters& team, const Characters& enemies) {
  Types types;
  for (const auto& enemy : enemies) types.push_back(enemy->GetDamageType());
  types.resize(SuperteamInstance::CharactersPerSuperteam);
  int32_t points = 0;
  for (const auto& hero : team) points += GetPoint(types, hero->GetDamageType());
  return points;
}

int32_t VersusUIController::GetPoint(Types& enemies, BattleWords::DamageType hero) {
  using enum BattleWords::DamageType;
  constexpr std::array round{DamageTypeA, DamageTypeC, DamageTypeB};  // each beats the next
  const auto place = std::ranges::find(round, hero) - round.begin();
  if (place == std::ssize(round)) return 0;
  const std::pair<BattleWords::DamageType, int32_t> wishes[] = {
      {round.at((place + 1) % 3), 1}, {hero, 0}, {Unset, 0}, {round.at((place + 2) % 3), -1}};
  for (const auto& [type, points] : wishes) {
    const auto met = std::ranges::find(enemies, type);
    if (met == enemies.end()) continue;
    enemies.erase(met);
    return points;
  }
  return 0;
}
