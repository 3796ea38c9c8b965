#pragma once

#define GLM_FORCE_CTOR_INIT
#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

#include "json/Type.h"

// x right, y up, z forward; rotations in degrees, applied z, x, y; 32-bit floats.
using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Vec4 = glm::vec4;
using Quat = glm::quat;
using Mat4 = glm::mat4;

struct Color {
  float r = 1, g = 1, b = 1, a = 1;

  bool operator==(const Color&) const = default;
  // "#RRGGBB" or "#RRGGBBAA"
  static std::optional<Color> Parse(std::string_view text);
  std::string Text() const;
};

// From the bottom left corner.
struct Rect {
  float x = 0, y = 0, w = 0, h = 0;

  bool operator==(const Rect&) const = default;
  bool Contains(Vec2 point) const {
    return point.x >= x && point.x < x + w && point.y >= y && point.y < y + h;
  }
};

// A ray or a plane through a point.
struct Ray {
  Vec3 origin, direction;
};

Quat FromEuler(Vec3 degrees);
Vec3 ToEuler(Quat rotation);
Quat LookRotation(Vec3 forward, Vec3 up = {0, 1, 0});  // no rotation for a zero vector

Vec3 Normalize(Vec3 vector);  // zero for a very short vector
bool Near(Vec3 a, Vec3 b);    // closer than 0.00001
bool Near(float a, float b);
inline float Clamp01(float t) {
  return t < 0 ? 0 : t > 1 ? 1 : t;
}
inline float Lerp(float a, float b, float t) {
  return a + (b - a) * Clamp01(t);
}
inline Vec3 Lerp(Vec3 a, Vec3 b, float t) {
  return a + (b - a) * Clamp01(t);
}
Color Lerp(Color a, Color b, float t);

// The four roundings of the game, never mixed.
inline int32_t FloorToInt(float value) {
  return static_cast<int32_t>(std::floor(value));
}
inline int32_t RoundToInt(float value) {
  return static_cast<int32_t>(std::floor(value + 0.5f));
}
inline int32_t TruncateToInt(float value) {
  return static_cast<int32_t>(value);
}
inline int32_t RoundHalfToEven(float value) {
  return static_cast<int32_t>(std::nearbyint(value));
}

template <>
struct Json::FieldOf<Vec2> : Json::PlainField<Vec2> {
  static void Read(Vec2& field, const Value& value, Reading& reading);
  static Value Write(Vec2 field) { return Value::Array({field.x, field.y}); }
};
template <>
struct Json::FieldOf<Vec3> : Json::PlainField<Vec3> {
  static void Read(Vec3& field, const Value& value, Reading& reading);
  static Value Write(Vec3 field) { return Value::Array({field.x, field.y, field.z}); }
};
template <>
struct Json::FieldOf<Vec4> : Json::PlainField<Vec4> {
  static void Read(Vec4& field, const Value& value, Reading& reading);
  static Value Write(Vec4 field) { return Value::Array({field.x, field.y, field.z, field.w}); }
};
template <>
struct Json::FieldOf<Color> : Json::PlainField<Color> {
  static void Read(Color& field, const Value& value, Reading& reading);
  static Value Write(Color field) { return field.Text(); }
};
template <>
struct Json::FieldOf<Rect> : Json::PlainField<Rect> {
  static void Read(Rect& field, const Value& value, Reading& reading);
  static Value Write(Rect field) { return Value::Array({field.x, field.y, field.w, field.h}); }
};
