#include "engine/base/Curve.h"

Curve::Curve(std::vector<Key> keys) : _keys(std::move(keys)) {
  std::ranges::stable_sort(_keys, {}, &Key::time);
}

float Curve::At(float time) const {
  if (_keys.empty()) return 0;
  const auto next = std::ranges::upper_bound(_keys, time, {}, &Key::time);
  if (next == _keys.begin()) return next->value;
  const Key& from = *std::prev(next);
  if (next == _keys.end()) return from.value;
  const float length = next->time - from.time;
  const float t = (time - from.time) / length, t2 = t * t, t3 = t2 * t;
  return (2 * t3 - 3 * t2 + 1) * from.value + (t3 - 2 * t2 + t) * length * from.after +
         (3 * t2 - 2 * t3) * next->value + (t3 - t2) * length * next->before;
}

void Json::FieldOf<Curve>::Read(Curve& field, const Value& value, Reading& reading) {
  std::vector<Curve::Key> keys;
  std::vector<bool> sloped;
  for (const Value key : value.Elements()) {
    if (key.Size() != 2 && key.Size() != 4) {
      return reading.Problem("a key is [time, value] or [time, value, slope before, slope after]");
    }
    keys.push_back({key[0].AsFloat(), key[1].AsFloat()});
    sloped.push_back(key.Size() == 4);
    if (key.Size() == 4)
      std::tie(keys.back().before, keys.back().after) = std::pair(key[2].AsFloat(), key[3].AsFloat());
  }
  for (size_t i = 0; i + 1 < keys.size(); ++i) {
    const float length = keys[i + 1].time - keys[i].time;
    const float slope = length > 0 ? (keys[i + 1].value - keys[i].value) / length : 0;
    if (!sloped[i]) keys[i].after = slope;
    if (!sloped[i + 1]) keys[i + 1].before = slope;
  }
  field = Curve(std::move(keys));
}

Json::Value Json::FieldOf<Curve>::Write(const Curve& field) {
  Value keys = Value::Array();
  for (const Curve::Key& key : field.Keys())
    keys.Append(Value::Array({key.time, key.value, key.before, key.after}));
  return keys;
}
