#pragma once

#include "game/cellar/Listening.h"
#include "game/data/config/BadgeDefinition.h"
#include "game/ui/kit/badges/BadgeContexts.h"

// One of the counters that a badge adds up. It gets its value from a feature, and gets it again whenever that
// feature reports a change. This base class is always 0.
class BadgeInput : public Tracked {
 public:
  // Works for every input without arguments of its own. With a static Json::Registered<XBadgeInput> in a
  // feature's .cpp, definitions can use the name "X". The fields of the class are their arguments.
  template <class T>
  static void Describe(Type<T>& type) {
    if constexpr (std::is_same_v<T, BadgeInput>) {
      type.Field("range", &BadgeInput::_range);
    } else {
      type.template Base<BadgeInput>();
    }
  }

  virtual int32_t Value() const { return _value; }
  // After this, the input has its first value. It does not need to report that.
  virtual void Setup(const BadgeContext& context, Action<int32_t> onValueChanged);
  virtual void Teardown() { _heard.End(); }

  int32_t ClampValue(int64_t value) const { return Clamp(value, _range); }
  // The limits of a range may be in either order.
  static int32_t Clamp(int64_t value, BadgeDefinition::Range range);

 protected:
  void SetValue(int32_t value) { _value = value; }
  void OnUpdated() const { _onValueChanged(Value()); }

  // Until Teardown. Other listeners still get the events.
  void ListenTo(std::initializer_list<std::string_view> eventNames);
  virtual void OnEvent(const IEvent&) {}

 private:
  BadgeDefinition::Range _range;
  Action<int32_t> _onValueChanged;
  int32_t _value = 0;
  Listening _heard;
};
