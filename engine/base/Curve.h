#pragma once

#include "engine/base/Math.h"

// A value over time: smooth between its keys, constant before the first and after the last. In layouts it is
// a list of keys, [time, value] or [time, value, slope before, slope after]. Without slopes, it is linear.
class Curve {
 public:
  struct Key {
    float time = 0, value = 0;
    float before = 0, after = 0;  // slopes, in value per unit of time
  };

  Curve() = default;
  explicit Curve(std::vector<Key> keys);

  float At(float time) const;  // 0 without a key
  const std::vector<Key>& Keys() const { return _keys; }
  bool Empty() const { return _keys.empty(); }
  float EndTime() const { return _keys.empty() ? 0 : _keys.back().time; }

 private:
  std::vector<Key> _keys;  // sorted by time
};

template <>
struct Json::FieldOf<Curve> : Json::PlainField<Curve> {
  static void Read(Curve& field, const Value& value, Reading& reading);
  static Value Write(const Curve& field);
};
