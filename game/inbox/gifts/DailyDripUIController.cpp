#include "game/inbox/gifts/DailyDripUIController.h"

#include "engine/objects/References.h"
#include "engine/objects/World.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/Sprite.h"
#include "engine/toolkit/Tweens.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/Currency.h"
#include "game/hub/SkyholmLabelUIHub.h"
#include "game/profile/Profile.h"
#include "game/render/vfx/VFXBase.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/kit/rewards/WidgetEffect.h"
#include "game/ui/kit/widgets/UITopBarHub.h"

static const Json::Registered<DailyDripUIController> registered;

void DailyDripUIController::Describe(Type<DailyDripUIController>& type) {
  type.Base<Component>();
  JSON_FIELDS(DailyDripUIController, icon, label, gain, sign, tap, FXContainer, activeSprite, maxSprite);
}

void DailyDripUIController::OnFrame() {
  if (!OstrelApp::Instance()) return;
  Profile& player = App().GetProfile();
  std::optional<DailyDripState> state;
  if (player.ProfileData().IsRoomUnlocked("DailyDripRoom") && !App().GetUIManager().GetHighlighted())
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
  icon->SetSpriteName(isFull ? maxSprite : activeSprite);
  SetShown(icon, !isFilling);
  const int32_t room = isFilling ? 0 : 30;  // for the icon
  label->Owner().SetLocalPosition({static_cast<float>(room) / 2, 1, 0});
  sign->Get<Sprite>()->anchors.left.offset = -14 - room;
  label->SetText(T(isFull      ? "tf_dailydrip_full_text"
                   : isFilling ? "tf_dailydrip_cooldown_text"
                               : "tf_dailydrip_active_text"));
  label->SetAlpha(isFilling ? 0.7f : 1);
  tap->SetActive(!isFilling);
  if (isFilling) return _effect.End();
  _effect.Play(isFull ? "Daily_Drips_Max" : "Daily_Drips_In_Progress", FXContainer->Owner(), *FXContainer);
}

// The effect flies to the gold at the top of the screen.
void DailyDripUIController::AnswerTap() {
  _effect.End();
  PlayOnce("Daily_Drips_Tapped", [from = Ref<Object>(&FXContainer->Owner())](VFXBase& effect) {
    const auto topBar = World::FindFirst<UITopBarHub>();
    const Ref<Object> gold = topBar ? topBar->TryGetCurrencyTransform(Currency::HeroPoints) : nullptr;
    if (gold) effect.Owner().SetRotation(FromToRotation({0, 1, 0}, gold->Position() - from->Position()));
  });
}

void DailyDripUIController::ShowGain(const std::string& text) {
  constexpr float duration = 1.6f, rise = 72;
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

void DailyDripUIController::PlayOnce(const std::string& effect, const Action<VFXBase&>& onStarted) {
  WidgetEffect::Play(effect, FXContainer->Owner(), *FXContainer, WidgetEffect::Position::InFront, onStarted);
}
