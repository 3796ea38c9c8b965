#include "engine/toolkit/PadSelection.h"

#include "engine/physics/BoxCollider.h"
#include "engine/toolkit/Button.h"
#include "engine/toolkit/UICamera.h"

namespace {

// Where the stick or the cross points, once for each time that it is pushed.
Vec2 Push() {
  static bool resting = true;
  Vec2 stick(Input::Axis(PadAxis::LeftX), Input::Axis(PadAxis::LeftY));
  if (glm::length(stick) < 0.6f) stick = Vec2(0);
  const bool pushed = stick != Vec2(0);
  if (pushed && !std::exchange(resting, false)) stick = Vec2(0);
  if (!pushed) resting = true;
  if (Input::WentDown(PadButton::Left)) stick.x = -1;
  if (Input::WentDown(PadButton::Right)) stick.x = 1;
  if (Input::WentDown(PadButton::Up)) stick.y = 1;
  if (Input::WentDown(PadButton::Down)) stick.y = -1;
  return stick;
}

Vec2 OnScreen(const Object& object, const Camera& view) {
  const Ref<BoxCollider> collider = object.Get<BoxCollider>();
  const Vec3 screen = view.WorldToScreen(collider ? object.ToWorld(collider->center) : object.Position());
  return {screen.x, screen.y};
}

// The nearest button that way which a touch could reach, sideways steps counting more.
Ref<Object> Next(const Ref<UICamera>& camera, Vec2 from, Vec2 way) {
  Ref<Object> nearest;
  float least = std::numeric_limits<float>::max();
  for (const BoxCollider* collider : BoxCollider::All()) {
    Object& object = collider->Owner();
    const Ref<Button> button = object.Get<Button>();
    if (!button || !button->IsEnabled() || Touch::Selected() == &object) continue;
    const Vec2 place = OnScreen(object, *camera->View());
    const Vec2 step = place - from;
    const float along = glm::dot(step, way), aside = std::abs(step.x * way.y - step.y * way.x);
    const float length = along + aside * 2;
    if (along <= 0 || length >= least || camera->Meet(place).object != &object) continue;
    least = length;
    nearest = &object;
  }
  return nearest;
}

}  // namespace

void PadSelection::Update() {
  const Ref<UICamera> camera = UICamera::Main();
  if (!camera) return;
  const Ref<Object> selected = Touch::Selected();
  if (const Vec2 push = Push(); push != Vec2(0)) {
    const Camera& view = *camera->View();
    const Vec2 way = push / glm::length(push);
    const Vec2 screen(static_cast<float>(view.PixelWidth()), static_cast<float>(view.PixelHeight()));
    const Vec2 from = selected ? OnScreen(*selected, view) : screen * 0.5f - way * screen * 0.5f;
    if (const Ref<Object> next = Next(camera, from, way)) Touch::Select(next);
    return;
  }
  if (!selected || !Input::WentDown(PadButton::A)) return;
  selected->Send(TouchMessage::Press, true);
  if (selected) selected->Send(TouchMessage::Press, false);
  if (selected) selected->Send(TouchMessage::Click);
}
