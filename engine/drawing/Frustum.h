#pragma once

#include "engine/base/Bounds.h"

// The space that a camera sees.
class Frustum {
 public:
  Frustum() = default;
  explicit Frustum(const Mat4& toView) {
    const Mat4 rows = glm::transpose(toView);
    for (int axis = 0; axis < 3; ++axis) {
      _planes[axis * 2] = rows[3] + rows[axis];
      _planes[axis * 2 + 1] = rows[3] - rows[axis];
    }
  }

  // May also be true for a box just outside a corner.
  bool Meets(const Bounds& bounds) const {
    const Vec3 center = bounds.Center(), half = bounds.Size() * 0.5f;
    for (const Vec4& plane : _planes) {
      const Vec3 facing(plane);
      if (glm::dot(facing, center) + plane.w + glm::dot(glm::abs(facing), half) < 0) return false;
    }
    return true;
  }

 private:
  std::array<Vec4, 6> _planes{};
};
