#pragma once

#include "game/cellar/Fields.h"
#include "game/cellar/Listening.h"
#include "game/heroes/HeroEvents.h"
#include "game/heroes/profile/HeroProfilePart.h"

class BadgeBehaviour;
class CurrencyButton;
class Label;
class ProgressBar;
class Sprite;
class UIButton;

// A hero's level: the way to the next one, what the cart would add, and a button that first opens the cart
// and then pays for it.
class LevelUpWidgetVH final : public HeroProfilePart {
 public:
  static void Describe(Type<LevelUpWidgetVH>& type);

  void Setup(const CharacterInstance& hero) override;
  void Teardown() override;
  void UpdateLegendaryBackGround() override;
  void OnFrame() override;

  void OnButtonPress();

 private:
  void Listen();
  void SetWidgetState(bool panelOpen);
  void OnCartChanged();
  void OnLearned(const HeroEvents::LevelUpData& change);
  void UpdateCurrencyButton();
  void UpdateProgressBar();
  void SetXPLabel(int64_t current, int64_t max, bool isTop);
  void ShowLevel(int32_t level);
  void ToggleButtonReadyVFX();
  void CelebrateInTheRoom(const std::string& hero);
  Routine LevelBarTween(HeroEvents::LevelUpData change);
  void OnStatsClosed();

  Ref<Label> levelLabel, xpLabel, levelDeltaLabel, xpDeltaLabel;
  Ref<ProgressBar> currentProgress, previewProgress;
  Ref<UIButton> openButton;
  Ref<CurrencyButton> actualLevelUpCurrencyButton;  // pays for the cart
  Ref<BadgeBehaviour> badge;
  Ref<Sprite> backGround, buttonGlow;
  SpriteId heroSprite, legendSprite;
  AssetId levelUpVFX;

  std::string _characterProtoId, _popupGuid;
  bool _playFx = false;
  RoutineHandle _tween;
  Listening _heard;
};
