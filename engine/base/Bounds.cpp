#include "engine/base/Bounds.h"

bool Bounds::Contains(Vec3 point) const {
  return glm::all(glm::greaterThanEqual(point, low)) && glm::all(glm::lessThanEqual(point, high));
}

void Bounds::Grow(Vec3 point) {
  low = glm::min(low, point);
  high = glm::max(high, point);
}

void Bounds::Grow(const Bounds& other) {
  low = glm::min(low, other.low);
  high = glm::max(high, other.high);
}

Bounds Bounds::Placed(const Mat4& place) const {
  if (Empty()) return *this;
  const Vec3 center(place * Vec4(Center(), 1.0f));
  const Vec3 half = Size() * 0.5f;
  const Vec3 reach = glm::abs(Vec3(place[0])) * half.x + glm::abs(Vec3(place[1])) * half.y +
                     glm::abs(Vec3(place[2])) * half.z;
  return {center - reach, center + reach};
}

std::optional<float> Bounds::Hit(const Ray& ray) const {
  if (Empty()) return std::nullopt;
  float enter = 0, leave = std::numeric_limits<float>::max();
  for (int axis = 0; axis < 3; ++axis) {
    if (ray.direction[axis] == 0) {
      if (ray.origin[axis] < low[axis] || ray.origin[axis] > high[axis]) return std::nullopt;
      continue;
    }
    const float one = (low[axis] - ray.origin[axis]) / ray.direction[axis];
    const float other = (high[axis] - ray.origin[axis]) / ray.direction[axis];
    enter = std::max(enter, std::min(one, other));
    leave = std::min(leave, std::max(one, other));
  }
  if (enter > leave) return std::nullopt;
  return enter;
}
