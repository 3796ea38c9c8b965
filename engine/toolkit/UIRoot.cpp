#include "engine/toolkit/UIRoot.h"

#include "engine/drawing/Graphics.h"
#include "engine/objects/World.h"
#include "engine/toolkit/Area.h"
#include "engine/toolkit/UICamera.h"

static const Json::Registered<UIRoot> registered;

namespace {

UIRoot* current = nullptr;

Vec2 ScreenPixels() {
  return {static_cast<float>(std::max(1, Graphics::Width())),
          static_cast<float>(std::max(1, Graphics::Height()))};
}

}  // namespace

void UIRoot::Describe(Type<UIRoot>& type) {
  type.Base<Component>();
  type.Field("width", &UIRoot::width);
  type.Field("height", &UIRoot::height);
}

void UIRoot::OnCreated() {
  Resize();
  static const bool stepped = [] {
    World::OnStep(Step::Outside, [] {
      if (current) current->Resize();
    });
    return true;
  }();
  (void)stepped;
}

void UIRoot::OnSwitchedOn() {
  if (!current) current = this;
  Resize();
}

void UIRoot::OnSwitchedOff() {
  if (current == this) current = nullptr;
}

void UIRoot::Resize() {
  const Vec2 pixels = ScreenPixels();
  const float shown = std::max(static_cast<float>(height), static_cast<float>(width) * pixels.y / pixels.x);
  Owner().SetLocalScale(Vec3(2 / shown));
}

Ref<UIRoot> UIRoot::Find() {
  return current;
}

float UIRoot::PixelSize() {
  return current ? 2 / current->Owner().LocalScale().y / ScreenPixels().y : 1;
}

Rect UIRoot::VisiblePart() {
  const Vec2 size = ScreenPixels() * PixelSize();
  return {-size.x * 0.5f, -size.y * 0.5f, size.x, size.y};
}

Rect UIRoot::VisiblePart(const Object& in) {
  const Rect screen = VisiblePart();
  const Ref<UICamera> camera = in.GetInParents<UICamera>();
  if (!camera) return screen;
  const Vec3 low = camera->Owner().Carry({screen.x, screen.y, 0}, in);
  const Vec3 high = camera->Owner().Carry({screen.x + screen.w, screen.y + screen.h, 0}, in);
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

void UIRoot::KeepOnScreen(Object& moved, const Area& area, float margin) {
  const Object& space = *moved.Parent();
  const Rect screen = VisiblePart(space);
  const std::array<Vec3, 4> corners = area.LocalCorners();
  const Vec2 low = Vec2(area.Owner().Carry(corners[0], space)) - margin;
  const Vec2 high = Vec2(area.Owner().Carry(corners[2], space)) + margin;
  const Vec2 way = glm::max(Vec2(screen.x, screen.y) - low, Vec2(0)) +
                   glm::min(Vec2(screen.x + screen.w, screen.y + screen.h) - high, Vec2(0));
  moved.SetLocalPosition(moved.LocalPosition() + Vec3(way, 0));
}
