#include "game/inbox/gifts/LoginBonusIcon.h"

#include "engine/device/Culture.h"
#include "engine/objects/References.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/Sprite.h"
#include "engine/toolkit/Tweens.h"
#include "game/cellar/FrameworkHelpers.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/ui/kit/icons/HelpersIcons.h"
#include "game/ui/kit/rewards/WidgetEffect.h"
#include "game/ui/kit/widgets/UIButton.h"

static const Json::Registered<LoginBonusIcon> registered;

namespace {

void Show(const Ref<Sprite>& sprite, bool shown) {
  sprite->Owner().SetActive(shown);
  sprite->SetAlpha(1);
}

TweenAlpha& Fade(Object& object, float duration, float from, float to) {
  object.SetActive(true);
  object.Get<Widget>()->SetAlpha(from);
  return TweenAlpha::Begin(object, duration, to);
}

}  // namespace

void LoginBonusIcon::Describe(Type<LoginBonusIcon>& type) {
  type.Base<Component>();
  JSON_FIELDS(LoginBonusIcon, iconContainer, particleSortingTarget, quantity, day, sashLabel, quantityFloater,
              button, normalIconBackground, specialIconBackground, todayIconBackground, checkmarkOverlay,
              collectedOverlay, sashRoot, highlightVfx, collectVfx);
  JSON_FIELDS(LoginBonusIcon, collectVfxDuration, pauseAfterCollectionVFX, overlayFadeDuration,
              pauseAfterOverlayFade, checkDuration, scaleCheckFromMultiplier, moveQuantityFloaterDuration,
              fadeQuantityFloaterDuration, pauseAfterAnimation, moveQuantityFloaterDistance);
}

void LoginBonusIcon::Setup(int32_t dayNumber, State state, const LoginRewardManager::LoginRewardModel& data,
                           const Action<>& onCollect) {
  const Action<> tapped = state == State::Today ? onCollect : Action<>();
  button->onClick.Set(tapped);
  ShowReward(data, tapped);
  SetBackground(state, data.Highlight);
  sashLabel->SetText(data.SashText.empty() ? "" : T(data.SashText));
  sashRoot->SetActive(data.Sash);
  Show(checkmarkOverlay, state == State::Collected);
  Show(collectedOverlay, state == State::Collected);
  quantityFloater->Owner().SetActive(false);
  day->SetText(std::to_string(dayNumber));
  if (state == State::Today) {
    _highlight.Play(highlightVfx, particleSortingTarget->Owner(), *particleSortingTarget);
  } else {
    _highlight.End();
  }
}

void LoginBonusIcon::ShowReward(const LoginRewardManager::LoginRewardModel& data, const Action<>& onTapped) {
  using Mask = Helpers::DecoratorMask;
  FrameworkHelpers::ClearChildrenUnderRootObject(iconContainer->Owner());
  const Ref<ItemRewardIconHub> icon = Helpers::CreateItemUIElementForReward(
      App(), data.Reward, iconContainer, iconContainer, Helpers::ElementFragmentSize::_95, false, false,
      Mask::AFFINITY_AND_LEVEL);
  if (icon) icon->onClick = onTapped;
  const std::string amount =
      data.Reward.Amount > 0 ? Culture::Format(data.Reward.Amount) : data.Reward.GetPotentialRange();
  quantity->SetText(amount);
  quantityFloater->SetText("+" + amount);
}

void LoginBonusIcon::SetBackground(State state, bool isSpecial) {
  Show(todayIconBackground, state == State::Today);
  Show(specialIconBackground, state == State::Later && isSpecial);
  Show(normalIconBackground, state == State::Collected || (state == State::Later && !isSpecial));
}

// First there are sparks. Then the day looks collected, and the amount rises from it.
Routine LoginBonusIcon::PerformCollectionEffect() {
  _highlight.End();
  WidgetEffect::Play(collectVfx, particleSortingTarget->Owner(), *particleSortingTarget,
                     WidgetEffect::Position::InFront);
  co_await Seconds(collectVfxDuration + pauseAfterCollectionVFX);

  Fade(collectedOverlay->Owner(), overlayFadeDuration, 0, 1).method = TweenMethod::EaseOut;
  Fade(normalIconBackground->Owner(), overlayFadeDuration, 0, 1);
  Fade(todayIconBackground->Owner(), overlayFadeDuration, 1, 0);
  co_await Seconds(overlayFadeDuration + pauseAfterOverlayFade);
  Show(todayIconBackground, false);

  Object& check = checkmarkOverlay->Owner();
  Fade(check, checkDuration, 0, 1).method = TweenMethod::EaseOut;
  check.SetLocalScale(Vec3(scaleCheckFromMultiplier));
  TweenScale::Begin(check, checkDuration, Vec3(1)).method = TweenMethod::EaseOut;

  Object& floater = quantityFloater->Owner();
  const Vec3 place = floater.LocalPosition();
  Fade(floater, fadeQuantityFloaterDuration, 1, 0).delay =
      moveQuantityFloaterDuration - fadeQuantityFloaterDuration;
  TweenPosition::Begin(floater, moveQuantityFloaterDuration, place + moveQuantityFloaterDistance);
  co_await Seconds(std::max(checkDuration, moveQuantityFloaterDuration) + pauseAfterAnimation);
  floater.SetActive(false);
  floater.SetLocalPosition(place);
}
