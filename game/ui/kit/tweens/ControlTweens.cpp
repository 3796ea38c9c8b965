#include "game/ui/kit/tweens/ControlTweens.h"

static const Json::Registered<TweenHorizontalScrollView> registeredScrollView;
static const Json::Registered<TweenProgressBar> registeredProgressBar;
static const Json::Registered<TweenRotationQuaternion> registeredRotation;

TweenHorizontalScrollView& TweenHorizontalScrollView::Begin(ScrollView& scrollView, float duration,
                                                            Vec3 toPosition) {
  TweenHorizontalScrollView& tween = Ready<TweenHorizontalScrollView>(scrollView.Owner(), duration);
  tween.scrollView = &scrollView;
  tween.toPosition = toPosition;
  tween.lastMove = Vec3(0);
  return Run(tween);
}

void TweenHorizontalScrollView::Update(float factor, bool) {
  if (!scrollView) return;
  const Vec3 move = toPosition * factor;
  scrollView->MoveRelative(move - std::exchange(lastMove, move));
}

void TweenProgressBar::Describe(Type<TweenProgressBar>& type) {
  type.Base<Tween>();
  type.Field("from", &TweenProgressBar::from);
  type.Field("to", &TweenProgressBar::to);
}

TweenProgressBar& TweenProgressBar::Begin(ProgressBar& progressBar, float duration, float value) {
  TweenProgressBar& tween = Ready<TweenProgressBar>(progressBar.Owner(), duration);
  tween.from = progressBar.Value();
  tween.to = value;
  return Run(tween);
}

void TweenProgressBar::SetValue(float value) {
  if (const Ref<ProgressBar> progressBar = Owner().Get<ProgressBar>()) progressBar->SetValue(value);
}

void Json::FieldOf<Quat>::Read(Quat& field, const Value& value, Reading& reading) {
  Vec3 degrees;
  FieldOf<Vec3>::Read(degrees, value, reading);
  field = FromEuler(degrees);
}

void TweenRotationQuaternion::Describe(Type<TweenRotationQuaternion>& type) {
  type.Base<Tween>();
  type.Field("from", &TweenRotationQuaternion::from);
  type.Field("to", &TweenRotationQuaternion::to);
  type.Field("quaternionLerp", &TweenRotationQuaternion::quaternionLerp);
}

TweenRotationQuaternion& TweenRotationQuaternion::Begin(Object& object, float duration, Quat rotation) {
  TweenRotationQuaternion& tween = Ready<TweenRotationQuaternion>(object, duration);
  tween.from = object.LocalRotation();
  tween.to = rotation;
  return Run(tween);
}

// A curve can swing back beyond the start only without quaternionLerp. None can go beyond the end.
void TweenRotationQuaternion::Update(float factor, bool) {
  const float way = quaternionLerp ? Clamp01(factor) : std::min(factor, 1.0f);
  SetValue(SlerpUnclamped(from, to, way));
}
