#include "game/inbox/gifts/LoginBonusesContentHub.h"

#include <chrono>

#include "engine/objects/References.h"
#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/Tweens.h"
#include "game/cellar/ServerTime.h"
#include "game/cellar/TimeHelpers.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/HelpersScreen.h"
#include "game/common/OstrelApp.h"
#include "game/inbox/gifts/LoginBonusIcon.h"
#include "game/inbox/gifts/MonthNames.h"
#include "game/profile/Profile.h"
#include "game/ui/framework/UISoundManager.h"
#include "game/ui/kit/rewards/WidgetEffect.h"

static const Json::Registered<LoginBonusesContentHub> registered;

namespace {

LoginRewardManager& Rewards() {
  return App().GetLoginRewardManager();
}

std::string WhoAndWhen() {
  return App().GetProfile().GetID() +
         std::to_string(TimeHelpers::GetMidnightFor(Rewards().LastTimeUpdated()));
}

LoginRewardManager::Month DaysOfThisMonth() {
  const std::chrono::year_month_day date =
      std::chrono::floor<std::chrono::days>(TimeHelpers::FromUnixTime(Rewards().LastTimeUpdated()));
  const auto* days = Rewards().GetRewardsForMonth(std::to_string(int{date.year()}),
                                                  static_cast<int32_t>(unsigned{date.month()}) - 1);
  return days ? *days : LoginRewardManager::Month();
}

}  // namespace

void LoginBonusesContentHub::Describe(Type<LoginBonusesContentHub>& type) {
  type.Base<InboxTabContentHub>();
  JSON_FIELDS(LoginBonusesContentHub, iconGrid, iconTemplate, resetInfoLabel, closeButton, hint,
              closeButtonVfx, closeButtonFadeDuration);
}

// --- opening and closing

void LoginBonusesContentHub::Setup(const Json::Value&) {
  Rewards().UpdateUser({});
  UISoundManager::Play("RewardPopup");
}

void LoginBonusesContentHub::OnBecameActive() {
  iconTemplate->Owner().SetActive(false);
  EventManager& events = App().GetEventManager();
  _heard.On(events, LoginRewardManager::LoginRewardDataLoadedEvent,
            {this, &LoginBonusesContentHub::SetupContent});
  _heard.On(events, LoginRewardManager::LoginRewardProfileDataUpdatedEvent,
            {this, &LoginBonusesContentHub::SetupContent});
  SetupContent();
  UpdateResetText();
}

void LoginBonusesContentHub::OnBecameInactive() {
  if (!OstrelApp::Instance()) return;
  _heard.End();
  _collectionInProgress = _isAsking;  // the animation has ended with its icon, but a request goes on
  for (const Ref<LoginBonusIcon>& icon : std::exchange(_icons, {})) Object::Destroy(&icon->Owner());
}

void LoginBonusesContentHub::OnFrame() {
  UpdateResetText();
}

// --- the days

void LoginBonusesContentHub::SetupContent() {
  if (_collectionInProgress) return;
  using State = LoginBonusIcon::State;
  const LoginRewardManager::Month days = DaysOfThisMonth();
  const int32_t today = Rewards().TimesCollectedThisMonth();
  const auto make = [this] {
    return Object::Copy(iconTemplate->Owner(), &iconGrid->Owner())->Get<LoginBonusIcon>();
  };
  const auto show = [&](int32_t i, const Ref<LoginBonusIcon>& icon) {
    const bool isCollectable = i == today && Rewards().CanCollectDailyLoginReward();
    icon->Owner().SetName("Day" + std::to_string(i + 1));
    icon->Setup(i + 1,
                i < today       ? State::Collected
                : isCollectable ? State::Today
                                : State::Later,
                days[i], {this, [this, icon] { CollectReward(icon); }});
  };
  Helpers::CreateReusableItemsWithPool<LoginBonusIcon>(static_cast<int32_t>(days.size()), _icons,
                                                       iconGrid->Owner(), make, show);
  iconGrid->Reposition();
  SetCloseButtonState();
}

void LoginBonusesContentHub::UpdateResetText() {
  const int64_t remaining = LoginRewardManager::GetTimeRemainingUntilReset(ServerTime::Now);
  if (std::exchange(_previousRemainingTime, remaining) == remaining) return;
  const LocalizationManager& texts = App().GetLocalizationManager();
  resetInfoLabel->SetText(T("tf_reset_info", {{"time", TimeHelpers::FormatTimeRemaining(texts, remaining)},
                                              {"month", MonthNames::Of(texts, ServerTime::Now)}}));
}

bool LoginBonusesContentHub::HasGift() {
  return Rewards().CanCollectDailyLoginReward() && _refused != WhoAndWhen();
}

void LoginBonusesContentHub::SetCloseButtonState() {
  SetShown(closeButton, MayClose());
  SetShown(hint, !MayClose());
}

// --- today's gift

void LoginBonusesContentHub::CollectReward(const Ref<LoginBonusIcon>& icon) {
  if (std::exchange(_collectionInProgress, true)) return;
  _isAsking = true;
  const auto answered = [this, icon](bool agreed) { OnCollected(icon, agreed); };
  Rewards().CollectReward({this, answered}, true);
}

void LoginBonusesContentHub::OnCollected(const Ref<LoginBonusIcon>& icon, bool agreed) {
  _isAsking = false;
  UISoundManager::Play("LoginBonus");
  _collectionInProgress = agreed && icon;
  _refused = agreed ? "" : WhoAndWhen();
  if (_collectionInProgress) {
    ShowCloseButton();
    Start(Celebrate(icon));
  } else {
    SetupContent();
  }
}

Routine LoginBonusesContentHub::Celebrate(Ref<LoginBonusIcon> icon) {
  co_await icon->PerformCollectionEffect();
  _collectionInProgress = false;
  SetupContent();
}

// When it appears for the very first time, it sparkles.
void LoginBonusesContentHub::ShowCloseButton() {
  if (!closeButton) return;
  SetCloseButtonState();
  closeButton->SetAlpha(0);
  TweenAlpha::Begin(closeButton->Owner(), closeButtonFadeDuration, 1).method = TweenMethod::EaseOut;
  if (App().GetProfile().ProfileData().TryMarkAsSeen("LoginBonusCloseButton"))
    WidgetEffect::Play(closeButtonVfx, closeButton->Owner(), *closeButton, WidgetEffect::Position::InFront);
}
