#pragma once

#include "engine/base/Curve.h"

// Reads several curves, which it does not own, as one value at one time. The value is calculated once, until
// the time, the curves or a key are changed through this class.
template <class Value, size_t Components>
class AnimationCurveMulticomponent {
 public:
  using Curves = std::array<Curve*, Components>;

  AnimationCurveMulticomponent(Curves curves, float timePercent)
      : _curves(curves), _timePercent(timePercent) {}

  const Curves& GetCurves() const { return _curves; }
  float Time() const { return _timePercent; }
  void ChangeTime(float timePercent) { *this = {_curves, timePercent}; }
  void SwapOutCurves(Curves curves) { *this = {curves, _timePercent}; }

  Value Resolved() const {
    if (_resolved) return *_resolved;
    Value value{};
    for (size_t i = 0; i < Components; ++i) ComponentOf(value, i) = _curves[i]->At(_timePercent);
    if constexpr (std::is_same_v<Value, Quat>) value = Normalize(value);
    return _resolved.emplace(value);
  }

  // Changes the keys that exist at this time, but adds none.
  void Modify(Value value) {
    _resolved.reset();
    for (size_t i = 0; i < Components; ++i) {
      std::vector<Curve::Key> keys = _curves[i]->Keys();
      for (Curve::Key& key : keys) {
        if (Near(key.time, _timePercent)) key.value = ComponentOf(value, i);
      }
      *_curves[i] = Curve(std::move(keys));
    }
  }

  std::vector<float> GetAllKeyFrameTimes() const {  // ascending, each once
    std::vector<float> times;
    for (const Curve* curve : _curves)
      std::ranges::transform(curve->Keys(), std::back_inserter(times), &Curve::Key::time);
    std::ranges::sort(times);
    times.erase(std::unique(times.begin(), times.end()), times.end());
    return times;
  }

 private:
  static float& ComponentOf(float& value, size_t) { return value; }
  static float& ComponentOf(Vec3& value, size_t i) { return value[static_cast<int>(i)]; }
  static float& ComponentOf(Quat& value, size_t i) {
    return *std::array{&value.x, &value.y, &value.z, &value.w}[i];
  }

  Curves _curves;
  float _timePercent;
  mutable std::optional<Value> _resolved;
};

using AnimationCurveSingle = AnimationCurveMulticomponent<float, 1>;
using AnimationCurveVector = AnimationCurveMulticomponent<Vec3, 3>;
using AnimationCurveQuaternion = AnimationCurveMulticomponent<Quat, 4>;
