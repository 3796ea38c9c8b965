#pragma once

#include "game/cellar/Listening.h"
#include "game/data/config/BadgeDefinition.h"
#include "game/ui/kit/badges/BadgeContexts.h"

// One of the counters that a badge adds up: it asks a feature a question, and again whenever that feature has
// news. This one asks nobody and is always 0.
class BadgeInput : public Tracked {
 public:
  // Serves every input without arguments of its own. A static Json::Registered<XBadgeInput> in a feature's .cpp
  // lets definitions name "X"; its fields are their arguments.
  template <class T>
  static void Describe(Type<T>& type) {
    if constexpr (std::is_same_v<T, BadgeInput>) {
      type.Field("range", &BadgeInput::_range);
    } else {
      type.template Base<BadgeInput>();
    }
  }

  virtual int32_t Value() const { return _value; }
  // An input that is set up has its first value, and need not have told anybody.
  virtual void Setup(const BadgeContext& context, Action<int32_t> onValueChanged);
  virtual void Teardown() { _heard.End(); }

  int32_t ClampValue(int64_t value) const { return Clamp(value, _range); }
  // Ranges may be written either way round.
  static int32_t Clamp(int64_t value, BadgeDefinition::Range range);

 protected:
  void SetValue(int32_t value) { _value = value; }
  void OnUpdated() const { _onValueChanged(Value()); }

  // Until Teardown. Other listeners still hear of the events.
  void ListenTo(std::initializer_list<std::string_view> eventNames);
  virtual void OnEvent(const IEvent&) {}

 private:
  BadgeDefinition::Range _range;
  Action<int32_t> _onValueChanged;
  int32_t _value = 0;
  Listening _heard;
};
