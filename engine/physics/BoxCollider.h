#pragma once

#include "engine/base/Bounds.h"
#include "engine/objects/LayerMask.h"
#include "engine/objects/Object.h"

// A box that touches and rays can hit, in its object's own units. Without a size, it takes that of the widget
// beside it.
class BoxCollider final : public Component {
 public:
  static void Describe(Type<BoxCollider>& type);

  Vec3 center = Vec3(0), size = Vec3(0);

  std::array<Vec3, 8> WorldCorners() const;
  Bounds WorldBounds() const;
  // The distance along the ray to the box. This also works if the box has no depth, or is below a flat scale.
  std::optional<float> Hit(const Ray& ray) const;

  static const std::vector<BoxCollider*>& All();  // that are on

  void OnSwitchedOn() override;
  void OnSwitchedOff() override;
};

struct RayHit {
  Ref<BoxCollider> collider;
  Vec3 point = Vec3(0);
  float distance = 0;
};

// The nearest collider on these layers. If there is none within the length, the hit has no collider.
RayHit CastRay(const Ray& ray, float length = std::numeric_limits<float>::max(), LayerMask layers = {});
