#include "engine/toolkit/UICamera.h"

#include "engine/objects/World.h"
#include "engine/physics/BoxCollider.h"
#include "engine/toolkit/Panel.h"

static const Json::Registered<UICamera> registered;

namespace {

std::vector<UICamera*> cameras;

// Whether a point lies in a four-cornered shape on the screen, whichever way round its corners go.
bool Inside(Vec2 point, const std::array<Vec2, 4>& corners) {
  bool left = false, right = false;
  for (size_t i = 0; i < 4; ++i) {
    const Vec2 edge = corners[(i + 1) % 4] - corners[i], to = point - corners[i];
    const float side = edge.x * to.y - edge.y * to.x;
    (side < 0 ? right : left) = true;
  }
  return left != right;
}

// How far in front a touched object is: by its panel, by its place in there, by its depth in the tree.
struct Nearness {
  int32_t panel = -1, widget = -1, tree = 0;
  auto operator<=>(const Nearness&) const = default;
};

int32_t FirstOrderBelow(const Object& object) {
  int32_t first = std::numeric_limits<int32_t>::max();
  for (const Ref<Widget>& widget : object.GetAllInTree<Widget>()) first = std::min(first, widget->Order());
  return first == std::numeric_limits<int32_t>::max() ? -1 : first;
}

}  // namespace

void UICamera::Describe(Type<UICamera>& type) {
  type.Base<Component>();
  type.Field("meets", &UICamera::meets);
  type.Field("focusMark", &UICamera::focusMark);
}

void UICamera::OnSwitchedOn() {
  Touch::Listen();
  cameras.push_back(this);
}

void UICamera::OnSwitchedOff() {
  std::erase(cameras, this);
}

Ref<UICamera> UICamera::Main() {
  for (UICamera* camera : cameras) {
    if (camera->meets == TouchKind::Widgets) return camera;
  }
  return nullptr;
}

std::vector<UICamera*> UICamera::All() {
  std::vector<UICamera*> all;
  for (UICamera* camera : cameras) {
    if (camera->View()) all.push_back(camera);
  }
  std::ranges::stable_sort(all, std::greater(), [](const UICamera* camera) { return camera->View()->depth; });
  return all;
}

UICamera::Met UICamera::Meet(Vec2 pixel) const {
  const Ref<Camera> view = View();
  if (!view || !view->On()) return {};
  if (meets == TouchKind::Widgets) return MeetWidgets(pixel, *view);
  const Ray ray = view->ScreenToRay(pixel);
  const RayHit hit = CastRay(ray, view->farPlane - view->nearPlane, view->eventMask);
  if (!hit.collider) return {};
  return {&hit.collider->Owner(), hit.point};
}

UICamera::Met UICamera::MeetAny(Vec2 pixel) {
  const std::vector<UICamera*> all = All();
  for (UICamera* camera : all) {
    if (const Met met = camera->Meet(pixel); met.object) return {met.object, met.point, camera};
  }
  if (all.empty()) return {};
  return {nullptr, all.front()->View()->ScreenToRay(pixel).origin, all.front()};
}

// Compares places on the screen, so that no matrix of a flat object has to be inverted.
UICamera::Met UICamera::MeetWidgets(Vec2 pixel, const Camera& view) const {
  const Mat4 toScreen = view.Projection() * view.WorldToCamera();
  const Vec2 half(static_cast<float>(view.PixelWidth()) * 0.5f,
                  static_cast<float>(view.PixelHeight()) * 0.5f);
  const Vec2 target = pixel / half - Vec2(1);
  const Ray ray = view.ScreenToRay(pixel);

  Met met;
  Nearness nearest;
  for (BoxCollider* collider : BoxCollider::All()) {
    const Object& object = collider->Owner();
    if (!view.eventMask.Has(object.Layer()) || !view.Sees(object.Layer())) continue;
    const Mat4 place = toScreen * object.LocalToWorld();
    std::array<Vec2, 4> corners;
    for (size_t i = 0; i < 4; ++i) {
      const Vec3 side(i == 0 || i == 1 ? -0.5f : 0.5f, i == 0 || i == 3 ? -0.5f : 0.5f, 0);
      const Vec4 corner = place * Vec4(collider->center + side * collider->size, 1);
      corners[i] = Vec2(corner) / corner.w;
    }
    if (!Inside(target, corners)) continue;

    const Ref<Panel> panel = object.GetInParents<Panel>();
    const Ref<Widget> widget = object.Get<Widget>();
    Nearness nearness;
    nearness.panel = panel ? panel->Rank() : -1;
    nearness.widget = widget ? widget->Order() : FirstOrderBelow(object);
    for (Ref<Object> above = object.Parent(); above; above = above->Parent()) ++nearness.tree;
    if (met.object && nearness <= nearest) continue;

    // Invisible objects get no touches.
    const Ref<Area> area = object.GetInParents<Area>();
    if (area && area->FinalAlpha() < 0.001f) continue;
    const float depth = glm::dot(object.Position() - ray.origin, ray.direction);
    const Vec3 point = ray.origin + ray.direction * depth;
    if (panel && !panel->Shows(point)) continue;
    nearest = nearness;
    met = {&collider->Owner(), point};
  }
  return met;
}
