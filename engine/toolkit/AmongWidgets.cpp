#include "engine/drawing/Renderer.h"
#include "engine/toolkit/Panel.h"
#include "engine/toolkit/UIRoot.h"

// Figures and effects below a widget in the tree are drawn directly in front of it, behind later widgets, and
// within the clipping around them.
namespace {

Rect OnScreen(const Panel& panel, const Camera& camera) {
  Bounds bounds;
  for (const Vec3& corner : panel.WorldCorners()) bounds.Grow(camera.WorldToScreen(corner));
  return {bounds.low.x, bounds.low.y, bounds.Size().x, bounds.Size().y};
}

Rect Shared(const Rect& a, const Rect& b) {
  const float x = std::max(a.x, b.x), y = std::max(a.y, b.y);
  return {x, y, std::max(0.0f, std::min(a.x + a.w, b.x + b.w) - x),
          std::max(0.0f, std::min(a.y + a.h, b.y + b.h) - y)};
}

ScreenPlace PlaceOf(const Object& object, const Camera& camera) {
  ScreenPlace place;
  if (!object.GetInParents<UIRoot>()) return place;
  for (Ref<Object> above = const_cast<Object*>(&object); above; above = above->Parent()) {
    if (!place.queue) {
      if (const Ref<Widget> widget = above->Get<Widget>(); widget && widget->On())
        place.queue = widget->QueueInFront();
    }
    const Ref<Panel> panel = above->Get<Panel>();
    if (!panel || !panel->On()) continue;
    if (!place.queue) place.queue = panel->QueueBehind();
    if (!panel->Clips()) continue;
    const Rect cut = OnScreen(*panel, camera);
    place.window = place.window ? Shared(*place.window, cut) : cut;
  }
  return place;
}

const bool known = [] {
  Renderer::placeAmongWidgets = &PlaceOf;
  return true;
}();

}  // namespace
