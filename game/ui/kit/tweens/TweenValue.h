#pragma once

#include "engine/toolkit/Label.h"
#include "engine/toolkit/Tween.h"

// Counts in the label on the same object.
class TweenValue final : public Tween {
 public:
  static constexpr const char* DefaultNumberFormat = "N0";
  static void Describe(Type<TweenValue>& type);
  // Starts from the value that was shown last, or from the given one.
  static TweenValue& Begin(Object& object, float duration, float endValue,
                           const std::string& numberFormat = DefaultNumberFormat);
  static TweenValue& Begin(Object& object, float duration, float startValue, float endValue,
                           const std::string& numberFormat = DefaultNumberFormat);

  float from = 0, to = 0;
  std::string numberFormat = DefaultNumberFormat;
  float increment = 0;  // smaller changes are not shown, except the last one
  std::string prefix, suffix;
  bool applyAbreviation = false;

  float Value() const { return _current; }
  void SetValue(float value);

 protected:
  void Update(float factor, bool finished) override;

 private:
  void Show(float value);

  Ref<Label> _label;
  float _current = -1;
};
