#include "engine/base/Math.h"

namespace {

constexpr float degree = 3.14159265358979f / 180;

template <class V>
void ReadNumbers(V& field, const Json::Value& value, Json::Reading& reading) {
  const bool whole = value.IsArray() && value.Size() == V::length();
  if (!whole && !reading.Converts("a number for each direction is expected")) return;
  field = V(0);
  for (int i = 0; i < std::min<int>(value.Size(), V::length()); ++i) {
    Json::FieldOf<float>::Read(field[i], value[i], reading);
  }
}

}  // namespace

std::optional<Color> Color::Parse(std::string_view text) {
  if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9)) return std::nullopt;
  float channels[4] = {0, 0, 0, 1};
  for (size_t i = 0; i * 2 + 1 < text.size(); ++i) {
    int byte = 0;
    for (const char c : text.substr(i * 2 + 1, 2)) {
      if (!std::isxdigit(static_cast<unsigned char>(c))) return std::nullopt;
      byte = byte * 16 + (c <= '9' ? c - '0' : (c | 32) - 'a' + 10);
    }
    channels[i] = static_cast<float>(byte) / 255;
  }
  return Color{channels[0], channels[1], channels[2], channels[3]};
}

std::string Color::Text() const {
  std::string text = "#";
  for (const float channel : {r, g, b, a}) {
    const int byte = RoundToInt(Clamp01(channel) * 255);
    text += "0123456789ABCDEF"[byte / 16];
    text += "0123456789ABCDEF"[byte % 16];
  }
  return text;
}

Quat FromEuler(Vec3 degrees) {
  const Vec3 half = degrees * (degree / 2);
  const Quat x(std::cos(half.x), std::sin(half.x), 0, 0);
  const Quat y(std::cos(half.y), 0, std::sin(half.y), 0);
  const Quat z(std::cos(half.z), 0, 0, std::sin(half.z));
  return y * x * z;
}

Vec3 ToEuler(Quat rotation) {
  const glm::mat3 m = glm::mat3_cast(rotation);
  const float sinX = std::clamp(-m[2][1], -1.0f, 1.0f);
  if (std::abs(sinX) > 0.99999f) return Vec3(std::asin(sinX), std::atan2(-m[0][2], m[0][0]), 0.0f) / degree;
  return Vec3(std::asin(sinX), std::atan2(m[2][0], m[2][2]), std::atan2(m[0][1], m[1][1])) / degree;
}

Quat LookRotation(Vec3 forward, Vec3 up) {
  forward = Normalize(forward);
  if (forward == Vec3(0)) return Quat(1, 0, 0, 0);
  Vec3 right = Normalize(glm::cross(up, forward));
  if (right == Vec3(0))
    right =
        Normalize(glm::cross(std::abs(forward.y) > 0.9f ? Vec3(0, 0, -forward.y) : Vec3(0, 1, 0), forward));
  return glm::quat_cast(glm::mat3(right, glm::cross(forward, right), forward));
}

Vec3 Normalize(Vec3 vector) {
  const float length = glm::length(vector);
  return length > 0.00001f ? vector / length : Vec3(0);
}

bool Near(Vec3 a, Vec3 b) {
  const Vec3 between = a - b;
  return glm::dot(between, between) < 1e-10f;
}

bool Near(float a, float b) {
  return std::abs(a - b) <
         std::max(1e-6f * std::max(std::abs(a), std::abs(b)), 8 * std::numeric_limits<float>::denorm_min());
}

Color Lerp(Color a, Color b, float t) {
  return {Lerp(a.r, b.r, t), Lerp(a.g, b.g, t), Lerp(a.b, b.b, t), Lerp(a.a, b.a, t)};
}

void Json::FieldOf<Vec2>::Read(Vec2& field, const Value& value, Reading& reading) {
  ReadNumbers(field, value, reading);
}
void Json::FieldOf<Vec3>::Read(Vec3& field, const Value& value, Reading& reading) {
  ReadNumbers(field, value, reading);
}
void Json::FieldOf<Vec4>::Read(Vec4& field, const Value& value, Reading& reading) {
  ReadNumbers(field, value, reading);
}

void Json::FieldOf<Color>::Read(Color& field, const Value& value, Reading& reading) {
  const std::optional<Color> color = Color::Parse(value.View());
  if (!color) return reading.Problem("a color such as \"#RRGGBBAA\" is expected");
  field = *color;
}

void Json::FieldOf<Rect>::Read(Rect& field, const Value& value, Reading& reading) {
  Vec4 numbers(field.x, field.y, field.w, field.h);
  ReadNumbers(numbers, value, reading);
  field = {numbers.x, numbers.y, numbers.z, numbers.w};
}

Vec2 Normalize(Vec2 vector) {
  return Vec2(Normalize(Vec3(vector, 0)));
}

Quat AngleAxis(float degrees, Vec3 axis) {
  const Vec3 unit = Normalize(axis);
  return unit == Vec3(0) ? Quat(1, 0, 0, 0) : glm::angleAxis(Radians(degrees), unit);
}

Quat FromToRotation(Vec3 from, Vec3 to) {
  from = Normalize(from), to = Normalize(to);
  Vec3 axis = Cross(from, to);
  // For opposite vectors, any axis that is perpendicular to them will do.
  if (Normalize(axis) == Vec3(0)) axis = Cross(from, std::abs(from.y) < 0.9f ? Vec3(0, 1, 0) : Vec3(1, 0, 0));
  return AngleAxis(Angle(from, to), axis);
}

float Angle(Quat a, Quat b) {
  return 2 * Degrees(std::acos(std::min(std::abs(glm::dot(a, b)), 1.0f)));
}

float Angle(Vec3 a, Vec3 b) {
  return Normalize(a) == Vec3(0) || Normalize(b) == Vec3(0)
             ? 0
             : Degrees(std::atan2(Length(Cross(a, b)), Dot(a, b)));
}

Quat RotateTowards(Quat from, Quat to, float maxDegrees) {
  const float angle = Angle(from, to);
  return angle <= maxDegrees ? to : Slerp(from, to, maxDegrees / angle);
}

Quat Slerp(Quat a, Quat b, float t) {
  return glm::slerp(a, b, Clamp01(t));
}

Vec3 Slerp(Vec3 a, Vec3 b, float t) {
  if (Normalize(a) == Vec3(0) || Normalize(b) == Vec3(0)) return Lerp(a, b, t);
  return Slerp(Quat(1, 0, 0, 0), FromToRotation(a, b), t) * Normalize(a) * Lerp(Length(a), Length(b), t);
}

Mat4 Trs(Vec3 position, Quat rotation, Vec3 scale) {
  Mat4 matrix = glm::mat4_cast(rotation);
  for (int32_t axis = 0; axis < 3; ++axis) matrix[axis] *= scale[axis];
  matrix[3] = Vec4(position, 1);
  return matrix;
}

Vec3 MoveTowards(Vec3 from, Vec3 to, float maxStep) {
  const float way = Distance(from, to);
  return way <= maxStep || way == 0 ? to : from + (to - from) * (maxStep / way);
}

// The exact step of a critically damped spring.
Vec3 SmoothDamp(Vec3 from, Vec3 to, Vec3& velocity, float smoothTime, float seconds) {
  const float stiffness = 2 / std::max(smoothTime, 0.0001f);
  const float decay = std::exp(-stiffness * seconds);
  const Vec3 away = from - to;
  const Vec3 drift = (velocity + stiffness * away) * seconds;
  const Vec3 left = (away + drift) * decay;
  const bool swingsOver = Dot(away, left) < 0;
  velocity = swingsOver ? Vec3(0) : (velocity - stiffness * drift) * decay;
  return swingsOver ? to : to + left;
}

float SmoothStep(float from, float to, float t) {
  t = Clamp01(t);
  return from + (to - from) * (t * t * (3 - 2 * t));
}

float InverseLerp(float from, float to, float value) {
  return from == to ? 0 : Clamp01((value - from) / (to - from));
}
