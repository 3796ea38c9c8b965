#include "game/hub/SkyholmLabelUIHub.h"

#include "engine/toolkit/Tweens.h"

namespace {

const Json::Registered<SkyholmLabelUIHub> registeredLabel;
const Json::Registered<SkyholmRoomLockUIHub> registeredLock;

constexpr int32_t sidePadding = 18;

}  // namespace

void SkyholmLabelUIHub::Describe(Type<SkyholmLabelUIHub>& type) {
  type.Base<UIElement>();
  type.Field("Label", &SkyholmLabelUIHub::Label);
  type.Field("Background", &SkyholmLabelUIHub::Background);
  type.Field("TweenInDuration", &SkyholmLabelUIHub::TweenInDuration);
}

void SkyholmLabelUIHub::OnEnter(int32_t, const std::any& param) {
  const auto* text = std::any_cast<std::string>(&param);
  if (!text) return;
  Label->SetText(*text);
  Background->SetWidth(static_cast<int32_t>(Label->TextSize().x) + 2 * sidePadding);
  Background->SetAlpha(0);
  TweenAlpha::Begin(Background->Owner(), TweenInDuration, 1);
}

void SkyholmRoomLockUIHub::Describe(Type<SkyholmRoomLockUIHub>& type) {
  type.Base<UIElement>();
  type.Field("Image", &SkyholmRoomLockUIHub::Image);
  type.Field("LockSpriteName", &SkyholmRoomLockUIHub::LockSpriteName);
  type.Field("ReadyToUnlockSpriteName", &SkyholmRoomLockUIHub::ReadyToUnlockSpriteName);
}

void SkyholmRoomLockUIHub::OnEnter(int32_t, const std::any& param) {
  const auto* locked = std::any_cast<bool>(&param);
  Image->SetSpriteName(locked && *locked ? LockSpriteName : ReadyToUnlockSpriteName);
  // later: the effect ReadyToUnlockVFXName behind it, when it can be unlocked
}
