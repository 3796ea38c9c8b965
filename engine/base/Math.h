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

// x and y are the bottom left corner.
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
Quat AngleAxis(float degrees, Vec3 axis);              // no rotation for a zero axis
Quat FromToRotation(Vec3 from, Vec3 to);               // the shortest
float Angle(Quat a, Quat b);                           // in degrees
Quat RotateTowards(Quat from, Quat to, float maxDegrees);
Quat Slerp(Quat a, Quat b, float t);  // the short way; t is clamped to 0 to 1
inline Quat SlerpUnclamped(Quat a, Quat b, float t) {
  return glm::slerp(a, b, t);
}
inline Quat Inverse(Quat rotation) {
  return glm::inverse(rotation);
}
inline Quat Normalize(Quat rotation) {
  return glm::normalize(rotation);
}

Mat4 Trs(Vec3 position, Quat rotation, Vec3 scale);
inline Mat4 Inverse(const Mat4& matrix) {
  return glm::inverse(matrix);
}

constexpr float Pi = 3.14159265358979f;
constexpr float Radians(float degrees) {
  return degrees * (Pi / 180);
}
constexpr float Degrees(float radians) {
  return radians * (180 / Pi);
}

// For vectors of any length.
template <class V>
float Dot(V a, V b) {
  return glm::dot(a, b);
}
template <class V>
float Length(V vector) {
  return glm::length(vector);
}
template <class V>
float Distance(V a, V b) {
  return glm::distance(a, b);
}
template <class V>
V Min(V a, V b) {
  return glm::min(a, b);
}
template <class V>
V Max(V a, V b) {
  return glm::max(a, b);
}
template <class V>
V LerpUnclamped(V a, V b, float t) {
  return a + (b - a) * t;
}
inline Vec3 Cross(Vec3 a, Vec3 b) {
  return glm::cross(a, b);
}
float Angle(Vec3 a, Vec3 b);          // in degrees; 0 if one has no length
Vec3 Slerp(Vec3 a, Vec3 b, float t);  // turns the direction and blends the length
Vec3 MoveTowards(Vec3 from, Vec3 to, float maxStep);
// A spring that never overshoots. It arrives after about `smoothTime`. The caller keeps the velocity.
Vec3 SmoothDamp(Vec3 from, Vec3 to, Vec3& velocity, float smoothTime, float seconds);
float SmoothStep(float from, float to, float t);
float InverseLerp(float from, float to, float value);  // from 0 to 1; 0 if both ends are the same

Vec2 Normalize(Vec2 vector);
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

// The four ways in which the game rounds. They are not interchangeable.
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
