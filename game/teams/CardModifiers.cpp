#include "game/alliance/AllianceMissionController.h"
#include "game/arena/BonusPvPCharacterScheduleManager.h"
#include "game/battle/OutpostManager.h"
#include "game/battle/VersusScreenParams.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/profile/Profile.h"
#include "game/ui/kit/cards/HeroPickerItemController.h"

// A warning takes precedence over the mark for the alliance's mission.
void HeroPickerItemController::SetCharacterPickerModifier(CharacterInstance& character,
                                                          const VersusScreenParams& battle, bool isEnemy) {
  using enum HeroPickerArrowType;
  const std::string &id = character.ProtoID(), &battleId = battle.scriptedBattleID;
  bool hasBuff = false, hasDebuff = false;
  App().GetProfile().OutpostManager().CharacterHasStageModifier(character, battleId, hasBuff, hasDebuff);
  hasBuff |= !isEnemy && App().GetBonusPvPCharacterScheduleManager().IsBonusCharacter(battleId, id);
  const bool isRequired = !isEnemy && App().GetAllianceMissionController().IsRequired(
                                          id, battle.campaignType, battle.meetsHeroicCheck);
  if (hasDebuff) {
    setModifierArrow(true, hasBuff ? UpAndDown : Down);
  } else if (hasBuff) {
    setModifierArrow(true, isRequired ? UpAndAllianceMissionRequiredCharacter : Up);
  } else if (isRequired) {
    setModifierArrow(true, AllianceMissionRequiredCharacter);
  }
}
