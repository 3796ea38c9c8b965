#include "game/heroes/HeroSkillTreeController.h"

#include "game/app/Managed.h"
#include "game/cellar/LocalizationManager.h"
#include "game/combat/rules/MoveModel.h"
#include "game/combat/sim/CombatantInstance.h"
#include "game/profile/Profile.h"

static const Managed<HeroSkillTreeController> managed({.madeAnew = true,
                                                       .setUp = &HeroSkillTreeController::Setup});

HeroSkillTreeController& OstrelApp::GetSkillTreeController() const {
  return managed.Of(*this);
}

const MoveUpgrade* HeroSkillTreeController::NextUpgrade(std::string_view protoId, const MoveModel& move,
                                                        bool isAscension) const {
  const auto hero = _app->GetProfile().CharacterManager().GetCharacterByProtoId(protoId);
  const CharacterInstance::MoveUpgradeInfo levels = move.LevelsIn(hero->MoveUpgrades());
  const std::vector<MoveUpgrade>& track = isAscension ? move.AscensionUpgrades : move.CommonUpgrades;
  const int32_t level = isAscension ? levels.AscensionLevel : levels.CommonLevel;
  return level >= 0 && level < std::ssize(track) ? &track[level] : nullptr;
}

bool HeroSkillTreeController::CanPerformMoveUpgrade(std::string_view protoId, const MoveModel& move,
                                                    bool isAscension) const {
  Profile& profile = _app->GetProfile();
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
         _app->GetProfile().CanAfford(NextUpgrade(protoId, move, isAscension)->Price());
}

// --- what the player reads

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
