#pragma once

#include "engine/objects/Object.h"
#include "game/cellar/Fields.h"
#include "game/profile/LoginRewardManager.h"
#include "game/ui/kit/rewards/LastingWidgetEffect.h"

class Label;
class Sprite;
class UIButton;
class Widget;

// A day of the login bonuses: its reward, and whether it comes later, can be collected today, or is
// collected.
class LoginBonusIcon final : public Component {
 public:
  enum class State { Later, Today, Collected };
  static void Describe(Type<LoginBonusIcon>& type);

  void Setup(int32_t dayNumber, State state, const LoginRewardManager::LoginRewardModel& data,
             const Action<>& onCollect);  // called by a tap on today's icon
  Routine PerformCollectionEffect();

 private:
  void ShowReward(const LoginRewardManager::LoginRewardModel& data, const Action<>& onTapped);
  void SetBackground(State state, bool isSpecial);

  Ref<Widget> iconContainer, particleSortingTarget;
  Ref<Label> quantity, day, sashLabel, quantityFloater;
  Ref<UIButton> button;
  Ref<Sprite> normalIconBackground, specialIconBackground, todayIconBackground;
  Ref<Sprite> checkmarkOverlay, collectedOverlay;
  Ref<Object> sashRoot;
  AssetId highlightVfx, collectVfx;
  float collectVfxDuration = 0.4f, pauseAfterCollectionVFX = 0.1f;
  float overlayFadeDuration = 0.1f, pauseAfterOverlayFade = 0.1f;
  float checkDuration = 0.3f, scaleCheckFromMultiplier = 0.8f;
  float moveQuantityFloaterDuration = 1, fadeQuantityFloaterDuration = 0.2f, pauseAfterAnimation = 0.1f;
  Vec3 moveQuantityFloaterDistance = Vec3(0, 2, 0);

  LastingWidgetEffect _highlight;
};
