#include "engine/toolkit/Spring.h"

#include "engine/base/Clock.h"
#include "engine/toolkit/Panel.h"

static const Json::Registered<Spring> registered;

void Spring::Describe(Type<Spring>& type) {
  type.Base<Component>();
  type.Field("target", &Spring::target);
  type.Field("strength", &Spring::strength);
  type.Field("onFinished", &Spring::onFinished);
}

Spring& Spring::Begin(Object& object, Vec3 target, float strength) {
  const Ref<Spring> known = object.Get<Spring>();
  Spring& spring = known ? *known : object.Add<Spring>();
  spring.target = target;
  spring.strength = strength;
  spring.onFinished.Clear();
  spring.SetEnabled(true);
  return spring;
}

void Spring::Stop(Object& object) {
  if (const Ref<Spring> spring = object.Get<Spring>()) spring->SetEnabled(false);
}

Vec3 Spring::Dampen(Vec3& momentum, float strength, float seconds) {
  const float left = std::exp(-strength * seconds);
  const Vec3 way = momentum * (60 * (1 - left) / strength);
  momentum *= left;
  return way;
}

void Spring::OnFrame() {
  const Vec3 from = Owner().LocalPosition();
  Vec3 to = from + (target - from) * (1 - std::exp(-strength * Clock::UnscaledFrameTime()));
  const bool arrived = glm::length(target - to) < 0.25f;
  if (arrived) to = target;
  Owner().SetLocalPosition(to);
  const Vec2 scale = Owner().LocalScale();
  if (const Ref<Panel> panel = Owner().Get<Panel>(); panel && scale.x != 0 && scale.y != 0) {
    panel->SetClipOffset(panel->ClipOffset() - Vec2(to - from) / scale);
  }
  if (!arrived) return;
  SetEnabled(false);
  onFinished.Run();
}
