#include "game/heroes/skills/HeroSkillTreeController.h"

#include "game/cellar/LocalizationManager.h"
#include "game/combat/rules/CombatantRequirements.h"
#include "game/combat/rules/MoveModel.h"
#include "game/combat/sim/CombatantInstance.h"
#include "game/common/App.h"
#include "game/common/Managed.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/profile/Profile.h"

static const Managed<HeroSkillTreeController> managed({.madeAnew = true});

HeroSkillTreeController& OstrelApp::GetSkillTreeController() const {
  return managed.Of(*this);
}

namespace {

const std::vector<MoveUpgrade>& TrackOf(const MoveModel& move, bool isAscension) {
  return isAscension ? move.AscensionUpgrades : move.CommonUpgrades;
}

}  // namespace

// --- present levels

RuleList<MoveModel> HeroSkillTreeController::ShownMoves(const CharacterInstance& hero) {
  RuleList<MoveModel> moves;
  for (const auto& move : hero.MoveList()) {
    if (move->AbilityType != AbilityMoveType::Other || move->IsPassive()) moves.push_back(move);
  }
  return moves;
}

std::shared_ptr<const MoveModel> HeroSkillTreeController::GetMoveModel(std::string_view protoId,
                                                                       std::string_view moveId) const {
  const auto hero = App().GetProfile().CharacterManager().GetCharacterByProtoId(protoId);
  const auto move =
      std::ranges::find(hero->MoveList(), moveId, [](const auto& one) { return std::string_view(one->Id); });
  return move == hero->MoveList().end() ? nullptr : *move;
}

int32_t HeroSkillTreeController::GetCurrentSkillLevel(std::string_view protoId, const MoveModel& move,
                                                      bool isAscension) const {
  const auto hero = App().GetProfile().CharacterManager().GetCharacterByProtoId(protoId);
  const CharacterInstance::MoveUpgradeInfo levels = move.LevelsIn(hero->MoveUpgrades());
  return isAscension ? levels.AscensionLevel : levels.CommonLevel;
}

int32_t HeroSkillTreeController::GetMaxLevel(const MoveModel& move, bool isAscension) {
  return static_cast<int32_t>(TrackOf(move, isAscension).size());
}

bool HeroSkillTreeController::IsMaxLevel(std::string_view protoId, const MoveModel& move,
                                         bool isAscension) const {
  return GetCurrentSkillLevel(protoId, move, isAscension) >= GetMaxLevel(move, isAscension);
}

bool HeroSkillTreeController::IsSkillAscended(std::string_view protoId, const MoveModel& move) const {
  return GetCurrentSkillLevel(protoId, move, true) > 0;
}

// --- the next upgrade

const MoveUpgrade* HeroSkillTreeController::NextUpgrade(std::string_view protoId, const MoveModel& move,
                                                        bool isAscension) const {
  const int32_t level = GetCurrentSkillLevel(protoId, move, isAscension);
  return level >= 0 && level < GetMaxLevel(move, isAscension) ? &TrackOf(move, isAscension)[level] : nullptr;
}

std::string HeroSkillTreeController::GetMissingRequirements(std::string_view protoId, const MoveModel& move,
                                                            bool isAscension) const {
  const LocalizationManager& loc = App().GetLocalizationManager();
  const auto hero = App().GetProfile().CharacterManager().GetCharacterByProtoId(protoId);
  const MoveUpgrade* next = NextUpgrade(protoId, move, isAscension);
  if (!next) return "";
  std::string lines;
  const auto ask = [&](const char* text, int32_t has, int32_t needs) {
    if (has < needs) lines += loc.T(text, {{"level", std::to_string(needs)}}) + "\n";
  };
  const bool isForLegends = next->RankReq > App().GetGlobalConfig().maximumHeroicRank;
  ask(isForLegends ? "skilltree_only_legends" : "tf_skilltree_characterrank_require", hero->Rank(),
      next->RankReq);
  ask("tf_skilltree_characterlevel_require", hero->Level(), next->LevelReq);
  ask("tf_skilltree_gearlevel_require", hero->GearLevel(), next->GearReq);
  if (move.IsLockedByRank(hero->Rank())) lines += GetRankRequiredOnMove(loc, move) + "\n";
  if (!lines.empty()) lines.pop_back();
  return lines;
}

std::string HeroSkillTreeController::GetRankRequiredOnMove(const LocalizationManager& loc,
                                                           const MoveModel& move) {
  using enum ConditionalOperationType;
  for (const auto& requirement : move.Requirements) {
    const auto* needed = dynamic_cast<const RankRequirement*>(requirement.get());
    if (!needed || needed->ConditionalType == None) continue;
    const ConditionalOperationType type = needed->ConditionalType;
    const int32_t rank = needed->Rank + (type == Higher || type == LowerOrEqual ? 1 : 0);
    const char* text = type == Equal                             ? "tf_skilltree_rankrequire_equal"
                       : type == Higher || type == HigherOrEqual ? "tf_skilltree_rankrequire_higher"
                       : type == NotEqual                        ? "tf_skilltree_rankrequire_notequal"
                                                                 : "tf_skilltree_rankrequire_lower";
    return loc.T(text, {{"rank", std::to_string(rank)}});
  }
  return "";
}

bool HeroSkillTreeController::CanPerformMoveUpgrade(std::string_view protoId, const MoveModel& move,
                                                    bool isAscension) const {
  Profile& profile = App().GetProfile();
  const auto hero = profile.CharacterManager().GetCharacterByProtoId(protoId);
  const MoveUpgrade* next = NextUpgrade(protoId, move, isAscension);
  return next && hero->Level() >= next->LevelReq && hero->Rank() >= next->RankReq &&
         hero->GearLevel() >= next->GearReq &&
         profile.InventoryManager().CanFulfillMoveUpgradeRecipe(next->MaterialCosts) &&
         hero->AscendedTalentPoints() >= next->AscendedPointsCost && !move.IsLockedByRank(hero->Rank());
}

bool HeroSkillTreeController::CanPerformAndAffordMoveUpgrade(std::string_view protoId, const MoveModel& move,
                                                             bool isAscension) const {
  return CanPerformMoveUpgrade(protoId, move, isAscension) &&
         App().GetProfile().CanAfford(NextUpgrade(protoId, move, isAscension)->Price());
}

bool HeroSkillTreeController::CanFirstMoveGrow(const CharacterInstance& hero) const {
  const RuleList<MoveModel> moves = ShownMoves(hero);
  return !moves.empty() && CanPerformAndAffordMoveUpgrade(hero.ProtoID(), *moves.front(), false);
}

// --- texts

std::string HeroSkillTreeController::GetDescription(const LocalizationManager& loc, int32_t levelIndex,
                                                    int32_t ascensionLevelIndex, const MoveModel& move,
                                                    bool isSkillAscended) {
  std::string text;
  if (move.IsPassive())
    text =
        (move.IsLeaderMove() ? loc.T("tf_talent_leader_ability") : loc.T("tf_talent_passive_ability")) + ": ";
  const bool isUpgraded = levelIndex >= 0 && levelIndex < std::ssize(move.CommonUpgrades);
  text += loc.T(isUpgraded ? move.CommonUpgrades[levelIndex].MoveDescription : move.Description);
  if (ascensionLevelIndex < 0 || ascensionLevelIndex >= std::ssize(move.AscensionUpgrades)) return text;

  const std::string more = loc.T(move.AscensionUpgrades[ascensionLevelIndex].MoveDescription);
  return text + loc.T("tf_period") + " " + (isSkillAscended ? "[ffcf57]" + more + "[-]" : more);
}

std::string HeroSkillTreeController::GetPanelDescription(const LocalizationManager& loc,
                                                         const CharacterInstance& hero, const MoveModel& move,
                                                         bool isSkillAscended) {
  const auto levels = move.LevelsIn(hero.MoveUpgrades());
  return GetDescription(loc, levels.CommonLevel - 1, levels.AscensionLevel - 1, move, isSkillAscended);
}

std::string HeroSkillTreeController::GetPanelDescription(const LocalizationManager& loc,
                                                         const CombatantInstance& combatant,
                                                         const MoveModel& move, bool isSkillAscended) {
  const auto levels = move.LevelsIn(combatant.MoveUpgrades());
  return GetDescription(loc, levels.CommonLevel - 1, levels.AscensionLevel - 1, move, isSkillAscended);
}

std::string HeroSkillTreeController::GetRest(const LocalizationManager& loc, int32_t turns) {
  if (turns < 1) return loc.T("battle_no_rest");
  return loc.T(turns == 1 ? "tf_cooldown_one" : "tf_cooldown", {{"cooldown", std::to_string(turns)}});
}

std::string HeroSkillTreeController::GetRest(const LocalizationManager& loc, const CharacterInstance& hero,
                                             const MoveModel& move) {
  return move.IsPassive() ? "" : GetRest(loc, move.GetCooldown(hero.MoveUpgrades()));
}
