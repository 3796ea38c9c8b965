#include "game/hub/SkyholmLabelUIHub.h"

#include "engine/toolkit/Label.h"
#include "engine/toolkit/Sprite.h"
#include "engine/toolkit/TweenWait.h"
#include "engine/toolkit/Tweens.h"
#include "engine/toolkit/UIRoot.h"
#include "game/common/OstrelApp.h"
#include "game/hub/SkyholmV2Controller.h"

static const Json::Registered<SkyholmLabelUIHub> registered;

void SkyholmLabelUIHub::Describe(Type<SkyholmLabelUIHub>& type) {
  type.Base<UIElement>();
  JSON_FIELDS(SkyholmLabelUIHub, Label, Background, TweenInDuration, TweenOutDuration, TweenOutDelay);
}

void SkyholmLabelUIHub::OnEnter(int32_t, const std::any& param) {
  const auto* params = Parameter::Read<SkyholmLabelParams>(param);
  if (!params) return;
  Label->SetText(params->labelText);
  TweenIn();
  using Camera = SkyholmV2Controller;
  _heard.On(*params->events, Camera::SkyholmPanStartEventName, {this, &SkyholmLabelUIHub::Stay});
  _heard.On(*params->events, Camera::SkyholmPanEndEventName, {this, &SkyholmLabelUIHub::Stay});
}

void SkyholmLabelUIHub::FadeTo(float alpha, float duration) {
  TweenAlpha::Begin(Label->Owner(), duration, alpha);
  TweenAlpha::Begin(Background->Owner(), duration, alpha);
}

void SkyholmLabelUIHub::TweenOut(float additionaDelay) {
  _wait = &TweenWait::Begin(Label->Owner(), TweenOutDelay + additionaDelay);
  _wait->onFinished.Set({this, &SkyholmLabelUIHub::FadeOut});
}

float SkyholmLabelUIHub::WayIntoSight(const Object& floater, const Widget& ground) {
  constexpr float margin = 8;
  const float edge = UIRoot::VisiblePart().w / 2, half = static_cast<float>(ground.Width()) / 2 + margin;
  const float place = floater.LocalPosition().x, beyond = std::abs(place) - (edge - half);
  return beyond <= 0 ? 0 : -std::copysign(std::min(beyond, half), place);
}

void SkyholmLabelUIHub::OnLateFrame() {
  // FloatersUIController has just set the position.
  Owner().SetLocalPosition(Owner().LocalPosition() + Vec3(WayIntoSight(Owner(), *Background), 0, 0));
}

void SkyholmLabelUIHub::Stay() {
  const Ref<Tween> wait = std::exchange(_wait, nullptr);
  if (!wait) return;
  wait->onFinished.Clear();
  wait->SetEnabled(false);
}
