#pragma once

#include "engine/objects/Object.h"
#include "game/ui/kit/icons/SmartUITextureIcon.h"

class Label;
class UIButton;
class Widget;
struct UnlockableObjectEntry;

// The card for one thing that a new level brings, with a button that leads there if possible.
class PlayerLevelUpCard final : public Component {
 public:
  enum class LevelUpCardType { EnergyRefill, MaxEnergyIncrease, LevelCapIncrease, SkyholmUnlock };
  static void Describe(Type<PlayerLevelUpCard>& type);

  // The card appears after `waitTime`. `unlockData` describes the room that has opened.
  void Setup(LevelUpCardType cardType, Action<> onClickAction, float waitTime,
             const UnlockableObjectEntry* unlockData);
  void TweenInNumbers();
  void TweenInButton();

  // Scales the object up to a little more than its size, and back.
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
