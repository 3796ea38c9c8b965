#include "game/arena/BonusPvPCharacterScheduleManager.h"
#include "game/battle/OutpostManager.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/profile/Profile.h"
#include "game/ui/kit/cards/HeroPickerItemController.h"

void HeroPickerItemController::SetCharacterPickerModifier(CharacterInstance& character,
                                                          const std::string& scriptedBattleID, bool isEnemy) {
  using enum HeroPickerArrowType;
  bool hasBuff = false, hasDebuff = false;
  App().GetProfile().OutpostManager().CharacterHasStageModifier(character, scriptedBattleID, hasBuff,
                                                                hasDebuff);
  hasBuff |= !isEnemy && App().GetBonusPvPCharacterScheduleManager().IsBonusCharacter(scriptedBattleID,
                                                                                      character.ProtoID());
  if (hasBuff || hasDebuff) setModifierArrow(true, !hasDebuff ? Up : !hasBuff ? Down : UpAndDown);
}
