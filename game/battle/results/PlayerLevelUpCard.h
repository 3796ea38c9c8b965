#pragma once

#include "engine/objects/Object.h"
#include "game/ui/kit/icons/SmartUITextureIcon.h"

class Label;
class UIButton;
class Widget;
struct UnlockableObjectEntry;

// One thing that a new level has brought, with the way there if it has one.
class PlayerLevelUpCard final : public Component {
 public:
  enum class LevelUpCardType { EnergyRefill, MaxEnergyIncrease, LevelCapIncrease, SkyholmUnlock };
  static void Describe(Type<PlayerLevelUpCard>& type);

  // It appears after the wait. The entry is that of the room which has opened.
  void Setup(LevelUpCardType cardType, Action<> onClickAction, float waitTime,
             const UnlockableObjectEntry* unlockData);
  void TweenInNumbers();
  void TweenInButton();

  // From next to nothing, a little too far, and back.
  static void PopIn(Object& object, float from = 0.1f);

 private:
  void Show(const std::string& picture, const std::string& headingId, const std::string& textId,
            std::string effect);
  Routine Appear(float waitTime);

  Ref<Label> Heading, TextDescription, BaseNumberDescription, AddedNumberDescription, ButtonText;
  Ref<Sprite> Texture;
  Ref<UIButton> Button;
  Ref<Widget> vfxCenter;

  LevelUpCardType _cardType = LevelUpCardType::EnergyRefill;
  std::optional<SmartUITextureIcon> _picture;
  std::string _vfxName;
};
