#include "game/ui/kit/tweens/TweenValue.h"

#include "engine/device/Culture.h"
#include "game/common/HelpersTexts.h"

static const Json::Registered<TweenValue> registered;

void TweenValue::Describe(Type<TweenValue>& type) {
  type.Base<Tween>();
  type.Field("from", &TweenValue::from);
  type.Field("to", &TweenValue::to);
  type.Field("numberFormat", &TweenValue::numberFormat);
  type.Field("increment", &TweenValue::increment);
  type.Field("prefix", &TweenValue::prefix);
  type.Field("suffix", &TweenValue::suffix);
  type.Field("applyAbreviation", &TweenValue::applyAbreviation);
}

TweenValue& TweenValue::Begin(Object& object, float duration, float endValue,
                              const std::string& numberFormat) {
  const Ref<TweenValue> last = object.Get<TweenValue>();
  return Begin(object, duration, last ? last->_current : -1, endValue, numberFormat);
}

TweenValue& TweenValue::Begin(Object& object, float duration, float startValue, float endValue,
                              const std::string& numberFormat) {
  TweenValue& tween = Ready<TweenValue>(object, duration);
  tween.from = startValue;
  tween.to = endValue;
  tween.numberFormat = numberFormat;
  return Run(tween);
}

void TweenValue::Update(float factor, bool finished) {
  const float value = std::lerp(from, to, Clamp01(factor));
  finished ? Show(value) : SetValue(value);
}

void TweenValue::SetValue(float value) {
  if (std::abs(value - _current) >= increment) Show(value);
}

void TweenValue::Show(float value) {
  _current = value;
  if (!_label) _label = Owner().Get<Label>();
  if (!_label) return;
  const std::string number =
      applyAbreviation ? Helpers::GetNumberWithAbbreviation(static_cast<int64_t>(value), numberFormat)
                       : Culture::Format(value, numberFormat);
  _label->SetText(prefix + number + suffix);
}
