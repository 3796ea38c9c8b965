#include "engine/physics/BoxCollider.h"

static const Json::Registered<BoxCollider> registered;

namespace {

std::vector<BoxCollider*>& Living() {
  static std::vector<BoxCollider*> colliders;
  return colliders;
}

}  // namespace

void BoxCollider::Describe(Type<BoxCollider>& type) {
  type.Base<Component>();
  type.Field("center", &BoxCollider::center);
  type.Field("size", &BoxCollider::size);
}

void BoxCollider::OnSwitchedOn() {
  Living().push_back(this);
}

void BoxCollider::OnSwitchedOff() {
  std::erase(Living(), this);
}

const std::vector<BoxCollider*>& BoxCollider::All() {
  return Living();
}

std::array<Vec3, 8> BoxCollider::WorldCorners() const {
  std::array<Vec3, 8> corners;
  for (int i = 0; i < 8; ++i) {
    const Vec3 side(i & 1 ? 0.5f : -0.5f, i & 2 ? 0.5f : -0.5f, i & 4 ? 0.5f : -0.5f);
    corners[i] = Owner().ToWorld(center + side * size);
  }
  return corners;
}

Bounds BoxCollider::WorldBounds() const {
  Bounds bounds;
  for (const Vec3& corner : WorldCorners()) bounds.Grow(corner);
  return bounds;
}

std::optional<float> BoxCollider::Hit(const Ray& ray) const {
  // Checks the ray against each of the box's own axes in the world, which needs no inverse matrix.
  const Mat4& place = Owner().LocalToWorld();
  const Vec3 toBox = Owner().ToWorld(center) - ray.origin;
  const Quat turned = Owner().Rotation();
  float enter = 0, leave = std::numeric_limits<float>::max();
  for (int axis = 0; axis < 3; ++axis) {
    const float half = glm::length(Vec3(place[axis])) * std::abs(size[axis]) * 0.5f;
    Vec3 direction(0);
    direction[axis] = 1;
    direction = turned * direction;
    const float offset = glm::dot(direction, toBox), speed = glm::dot(direction, ray.direction);
    if (std::abs(speed) < 1e-9f) {
      if (std::abs(offset) > half) return std::nullopt;
      continue;
    }
    const float first = (offset - half) / speed, second = (offset + half) / speed;
    enter = std::max(enter, std::min(first, second));
    leave = std::min(leave, std::max(first, second));
  }
  if (enter > leave) return std::nullopt;
  return enter;
}

RayHit CastRay(const Ray& ray, float length, LayerMask layers) {
  RayHit nearest;
  const Ray straight{ray.origin, Normalize(ray.direction)};
  for (BoxCollider* collider : BoxCollider::All()) {
    if (!layers.Has(collider->Owner().Layer())) continue;
    const std::optional<float> distance = collider->Hit(straight);
    if (!distance || *distance > length || (nearest.collider && *distance >= nearest.distance)) continue;
    nearest = {collider, straight.origin + straight.direction * *distance, *distance};
  }
  return nearest;
}
