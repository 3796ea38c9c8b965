#pragma once

#include "engine/base/Bounds.h"
#include "engine/objects/LayerMask.h"
#include "engine/objects/Object.h"

// A box that touches and rays can meet, in its object's own units. One without a size takes that of the
// widget beside it.
class BoxCollider final : public Component {
 public:
  static void Describe(Type<BoxCollider>& type);

  Vec3 center = Vec3(0), size = Vec3(0);

  std::array<Vec3, 8> WorldCorners() const;
  Bounds WorldBounds() const;
  // How far along the ray it is met. A box without depth, or under a flat scale, is met as well.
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

// The nearest collider on one of the layers; none within the length gives a hit without a collider, at 0.
RayHit CastRay(const Ray& ray, float length = std::numeric_limits<float>::max(), LayerMask layers = {});
