#pragma once

#include "engine/base/Math.h"

// An axis-aligned box. A new one is empty.
struct Bounds {
  Vec3 low = Vec3(std::numeric_limits<float>::max());
  Vec3 high = Vec3(std::numeric_limits<float>::lowest());

  static Bounds Around(Vec3 center, Vec3 size) { return {center - size * 0.5f, center + size * 0.5f}; }
  bool operator==(const Bounds&) const = default;

  bool Empty() const { return low.x > high.x; }
  Vec3 Center() const { return Empty() ? Vec3(0) : (low + high) * 0.5f; }
  Vec3 Size() const { return Empty() ? Vec3(0) : high - low; }
  bool Contains(Vec3 point) const;
  void Grow(Vec3 point);
  void Grow(const Bounds& other);
  // The box around this one after it was moved, turned and scaled.
  Bounds Placed(const Mat4& place) const;
  // The distance along the ray to the box: 0 if the ray begins inside, nothing if it misses.
  std::optional<float> Hit(const Ray& ray) const;
};
