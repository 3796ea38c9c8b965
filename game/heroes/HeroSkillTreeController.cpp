#include "game/heroes/HeroSkillTreeController.h"

#include "game/app/Managed.h"
#include "game/combat/rules/MoveModel.h"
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
