#include "game/ui/kit/rewards/RewardsAnimationController.h"

#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/ScrollView.h"
#include "engine/toolkit/Tweens.h"
#include "game/cellar/AspectRatio.h"
#include "game/ui/framework/UISoundManager.h"
#include "game/ui/kit/rewards/WidgetEffect.h"

namespace {

const Json::Registered<RewardsAnimationController> registered;

constexpr float step = 0.2f, starTime = 0.3f, currencyTime = 0.25f;

}  // namespace

Tween& RewardsAnimationController::Scale(Widget& widget, float to, float seconds) {
  return TweenScale::Begin(widget.Owner(), seconds, Vec3(to));
}

void RewardsAnimationController::Fade(Widget& widget, float to, float seconds) {
  TweenAlpha::Begin(widget.Owner(), seconds, to);
}

void RewardsAnimationController::Move(Widget& widget, Vec3 to, float seconds) {
  TweenPosition::Begin(widget.Owner(), seconds, to);
}

void RewardsAnimationController::Describe(Type<RewardsAnimationController>& type) {
  type.Base<Component>();
  JSON_FIELDS(RewardsAnimationController, vfxStarPrefab, BodyEndPosition, TitleContainterEndPosition,
              TitleContainer, TitleBackground, StarContainer, Body, Title, SecondTitle, ThirdTitle, Stars,
              currencyGrid, scrollList);
}

void RewardsAnimationController::OnCreated() {
  SetVisible(false);
  if (AspectRatio::GetAspectRatio() == AspectRatio::Ratio::r_20_9) {
    const Vec3 lower(0, 230 - TitleContainterEndPosition.y, 0);
    TitleContainterEndPosition += lower;
    BodyEndPosition += lower;
    StarContainer->Owner().SetLocalPosition(StarContainer->Owner().LocalPosition() + lower);
  }
}

void RewardsAnimationController::SetVisible(bool visible, Action<> callback, bool immediate) {
  if (!visible) {
    TitleContainer->SetAlpha(0);
    Body->SetAlpha(0);
  } else if (immediate) {
    ShowFinalState();
    callback();
  } else {
    Start(Play(std::move(callback)));
  }
}

RewardsAnimationController::Elements RewardsAnimationController::Currencies() const {
  return currencyGrid->Owner().GetAllInTree<IUIStates>();
}

// The grid of the currencies may be inside the list.
RewardsAnimationController::Elements RewardsAnimationController::Rewards() const {
  Elements rewards = scrollList->Owner().GetAllInTree<IUIStates>();
  for (const Ref<IUIStates>& currency : Currencies()) std::erase(rewards, currency);
  return rewards;
}

std::vector<Ref<Widget>> RewardsAnimationController::EarnedStars() const {
  std::vector<Ref<Widget>> earned = Stars;
  std::erase_if(earned, [](const Ref<Widget>& star) { return !star->On(); });
  return earned;
}

void RewardsAnimationController::ShowFinalState() {
  for (const Ref<Widget>& star : Stars) star->SetAlpha(0);
  StarContainer->SetAlpha(0);
  Body->Owner().SetLocalPosition(BodyEndPosition);
  Body->SetAlpha(1);
  TitleContainer->SetAlpha(1);
  TitleContainer->Owner().SetLocalScale(Vec3(1));
  TitleContainer->Owner().SetLocalPosition(TitleContainterEndPosition);
  SecondTitle->SetAlpha(0);
  ThirdTitle->SetAlpha(0);
  TitleBackground->SetAlpha(1);
  for (const Ref<IUIStates>& reward : Rewards()) reward->SetVisible(true, {}, true);
  for (const Ref<IUIStates>& currency : Currencies()) currency->SetVisible(true, {}, true);
}

// --- the animation

Routine RewardsAnimationController::Play(Action<> callback) {
  const Elements currencies = Currencies(), rewards = Rewards();
  for (const Ref<IUIStates>& currency : currencies) currency->SetVisible(false);
  for (const Ref<IUIStates>& reward : rewards) reward->SetVisible(false);
  SetTheStage();

  co_await StrikeTitle();
  co_await BringOnStars();
  co_await BringOnBody();

  for (const Ref<IUIStates>& reward : rewards) reward->SetVisible(true);
  for (const Ref<IUIStates>& currency : currencies) {
    currency->SetVisible(true);
    co_await Seconds(currencyTime);
  }
  callback();
}

void RewardsAnimationController::SetTheStage() {
  for (const Ref<Label>& echo : {SecondTitle, ThirdTitle}) {
    echo->SetText(Title->Text());
    echo->Owner().SetLocalScale(Vec3(1));
    echo->SetAlpha(0.7f);
  }
  TitleContainer->Owner().SetLocalPosition({0, 100, 0});
  TitleContainer->Owner().SetLocalScale(Vec3(0));
  TitleContainer->SetAlpha(1);
  TitleBackground->SetAlpha(1);
  Body->Owner().SetLocalPosition({0, -600, 0});
  Body->SetAlpha(0);
  StarContainer->Owner().SetLocalScale(Vec3(1));
  StarContainer->SetAlpha(1);
  for (const Ref<Widget>& star : Stars) star->Owner().SetLocalScale(Vec3(0));
}

Routine RewardsAnimationController::StrikeTitle() {
  Scale(*TitleContainer, 2, 0.25f);
  co_await Seconds(0.25f);
  Scale(*TitleContainer, 1.6f, 0.15f);
  co_await Seconds(0.15f);
  Fade(*TitleBackground, 0, 0.55f);
  co_await Seconds(0.15f);
}

Routine RewardsAnimationController::BringOnStars() {
  const std::vector<Ref<Widget>> earned = EarnedStars();
  for (const Ref<Widget>& star : earned) {
    Scale(*star, 1, starTime).method = TweenMethod::BounceIn;
    star->SetAlpha(0);
    Fade(*star, 1, starTime);
    LaunchGlowStarVFX(vfxStarPrefab, *star);
    co_await Seconds(starTime);
  }
  co_await Seconds(0.25f);
  for (const Ref<Widget>& star : earned) Scale(*star, 1.3f, step).method = TweenMethod::EaseInOut;
  co_await Seconds(0.25f);
  for (const Ref<Widget>& star : earned) Scale(*star, 1, step);
  co_await Seconds(0.3f);
}

void RewardsAnimationController::LaunchGlowStarVFX(const std::string& effect, Widget& star) {
  WidgetEffect::Play(effect, star.Owner(), star, WidgetEffect::Position::InFront);
  UISoundManager::Play("Star");
}

void RewardsAnimationController::LiftTitle() {
  TitleContainer->Owner().SetLocalScale(Vec3(2));
  Move(*TitleContainer, TitleContainterEndPosition, step);
  Scale(*TitleContainer, 0.8f, 0.4f);
}

Routine RewardsAnimationController::SettleTitle() {
  const auto echo = [](Label& title) {
    Scale(title, 2, step);
    Fade(title, 0, step);
  };
  Fade(*TitleBackground, 1, step);
  Scale(*TitleContainer, 1, step);
  echo(*SecondTitle);
  co_await Seconds(0.1f);
  echo(*ThirdTitle);
}

Routine RewardsAnimationController::BringOnBody() {
  LiftTitle();
  Scale(*StarContainer, 0.3f, step);
  Fade(*StarContainer, 0, 0.15f);
  Fade(*Body, 1, 0.5f);
  Move(*Body, {0, 5, 0}, step);
  co_await Seconds(step);

  Move(*Body, BodyEndPosition, 0.15f);
  co_await SettleTitle();
}
