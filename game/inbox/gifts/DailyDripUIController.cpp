#include "game/inbox/gifts/DailyDripUIController.h"

#include "engine/objects/References.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/Sprite.h"
#include "engine/toolkit/Tweens.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/hub/SkyholmLabelUIHub.h"
#include "game/profile/Profile.h"
#include "game/ui/kit/rewards/WidgetEffect.h"

static const Json::Registered<DailyDripUIController> registered;

void DailyDripUIController::Describe(Type<DailyDripUIController>& type) {
  type.Base<Component>();
  JSON_FIELDS(DailyDripUIController, icon, label, gain, sign, tap, FXContainer, activeSprite, maxSprite,
              cooldownSprite);
}

void DailyDripUIController::OnFrame() {
  if (!OstrelApp::Instance()) return;
  Profile& player = App().GetProfile();
  std::optional<DailyDripState> state;
  if (player.ProfileData().IsRoomUnlocked("DailyDripRoom"))
    state = player.DailyDripManager().GetDisplayState();
  if (!std::exchange(_refreshed, true) || state != _dripState) Refresh(state);
}

void DailyDripUIController::OnLateFrame() {
  sign->SetLocalPosition({SkyholmLabelUIHub::WayIntoSight(Owner(), *sign->Get<Widget>()), 0, 0});
}

void DailyDripUIController::Refresh(std::optional<DailyDripState> state) {
  _dripState = state;
  sign->SetActive(state.has_value());
  if (!state) return _effect.End();
  const bool isFull = state == DailyDripState::Full, isFilling = state == DailyDripState::InCooldown;
  icon->SetSpriteName(isFull ? maxSprite : isFilling ? cooldownSprite : activeSprite);
  label->SetText(T(isFull      ? "tf_dailydrip_full_text"
                   : isFilling ? "tf_dailydrip_cooldown_text"
                               : "tf_dailydrip_active_text"));
  label->SetAlpha(isFilling ? 0.7f : 1);
  tap->SetActive(!isFilling);
  if (isFilling) return _effect.End();
  _effect.Play(isFull ? "Daily_Drips_Max" : "Daily_Drips_In_Progress", FXContainer->Owner(), *FXContainer);
}

void DailyDripUIController::ShowGain(const std::string& text) {
  constexpr float duration = 1.6f, rise = 72;
  PlayOnce("Daily_Drips_Tapped");
  Object& object = gain->Owner();
  gain->SetText(text);
  gain->SetAlpha(1);
  object.SetActive(true);
  object.SetLocalPosition(Vec3(0));
  TweenPosition::Begin(object, duration, Vec3(0, rise, 0)).method = TweenMethod::EaseOut;
  TweenAlpha& fade = TweenAlpha::Begin(object, duration / 3, 0);
  fade.delay = duration * 2 / 3;
}

void DailyDripUIController::CelebrateUnlock() {
  PlayOnce("Daily_Drips_Unlocked");
}

void DailyDripUIController::PlayOnce(const std::string& effect) {
  WidgetEffect::Play(effect, FXContainer->Owner(), *FXContainer, WidgetEffect::Position::InFront);
}
