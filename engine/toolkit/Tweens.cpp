#include "engine/toolkit/Tweens.h"

#include "engine/drawing/Camera.h"

static const Json::Registered<TweenPosition> position;
static const Json::Registered<TweenScale> scale;
static const Json::Registered<TweenRotation> rotation;
static const Json::Registered<TweenAlpha> alpha;
static const Json::Registered<TweenColor> color;
static const Json::Registered<TweenFieldOfView> fieldOfView;

namespace {

template <class T>
void DescribeEnds(Type<T>& type) {
  type.template Base<Tween>();
  type.Field("from", &T::from);
  type.Field("to", &T::to);
}

// A curve may lead beyond both ends.
Vec3 Between(Vec3 from, Vec3 to, float factor) {
  return from + (to - from) * factor;
}

}  // namespace

void TweenPosition::Describe(Type<TweenPosition>& type) {
  DescribeEnds(type);
  type.Field("inWorld", &TweenPosition::inWorld);
}

TweenPosition& TweenPosition::Begin(Object& object, float duration, Vec3 to) {
  auto& tween = Ready<TweenPosition>(object, duration);
  tween.inWorld = false;
  tween.from = object.LocalPosition();
  tween.to = to;
  return Run(tween);
}

void TweenPosition::Update(float factor, bool) {
  const Vec3 place = Between(from, to, factor);
  inWorld ? Owner().SetPosition(place) : Owner().SetLocalPosition(place);
}

void TweenScale::Describe(Type<TweenScale>& type) {
  DescribeEnds(type);
}

TweenScale& TweenScale::Begin(Object& object, float duration, Vec3 to) {
  auto& tween = Ready<TweenScale>(object, duration);
  tween.from = object.LocalScale();
  tween.to = to;
  return Run(tween);
}

void TweenScale::Update(float factor, bool) {
  Owner().SetLocalScale(Between(from, to, factor));
}

void TweenRotation::Describe(Type<TweenRotation>& type) {
  DescribeEnds(type);
}

void TweenRotation::Update(float factor, bool) {
  Owner().SetLocalRotation(FromEuler(Between(from, to, factor)));
}

void TweenAlpha::Describe(Type<TweenAlpha>& type) {
  DescribeEnds(type);
}

TweenAlpha& TweenAlpha::Begin(Object& object, float duration, float to) {
  auto& tween = Ready<TweenAlpha>(object, duration);
  tween.SetStartToCurrent();
  tween.to = to;
  return Run(tween);
}

// If an object has two widgets that take turns, this is the visible one.
Ref<Area> TweenAlpha::Target() const {
  for (const std::unique_ptr<Component>& component : Owner().Components()) {
    if (auto* area = dynamic_cast<Area*>(component.get()); area && area->Enabled()) return area;
  }
  return Owner().GetInTree<Area>(true);
}

void TweenAlpha::SetStartToCurrent() {
  if (const Ref<Area> target = Target()) from = target->Alpha();
}

void TweenAlpha::SetEndToCurrent() {
  if (const Ref<Area> target = Target()) to = target->Alpha();
}

void TweenAlpha::Update(float factor, bool) {
  if (const Ref<Area> target = Target()) target->SetAlpha(from + (to - from) * factor);
}

void TweenColor::Describe(Type<TweenColor>& type) {
  DescribeEnds(type);
}

TweenColor& TweenColor::Begin(Object& object, float duration, Color to) {
  auto& tween = Ready<TweenColor>(object, duration);
  tween.SetStartToCurrent();
  tween.to = to;
  return Run(tween);
}

void TweenColor::SetStartToCurrent() {
  if (const Ref<Widget> widget = Owner().Get<Widget>()) from = widget->Tint();
}

void TweenColor::SetEndToCurrent() {
  if (const Ref<Widget> widget = Owner().Get<Widget>()) to = widget->Tint();
}

void TweenColor::Update(float factor, bool) {
  if (const Ref<Widget> widget = Owner().Get<Widget>()) widget->SetTint(Lerp(from, to, factor));
}

void TweenFieldOfView::Describe(Type<TweenFieldOfView>& type) {
  DescribeEnds(type);
}

void TweenFieldOfView::SetStartToCurrent() {
  if (const Ref<Camera> camera = Owner().Get<Camera>()) from = camera->fieldOfView;
}

void TweenFieldOfView::SetEndToCurrent() {
  if (const Ref<Camera> camera = Owner().Get<Camera>()) to = camera->fieldOfView;
}

void TweenFieldOfView::Update(float factor, bool) {
  if (const Ref<Camera> camera = Owner().Get<Camera>()) camera->fieldOfView = from + (to - from) * factor;
}
