#pragma once

#include "engine/objects/Handlers.h"
#include "engine/toolkit/Widget.h"

// A switch that changes with each click. Of several in one group, at most one is on. If one of them must
// always be on, as with tabs, only the one that is switched on runs its handlers.
class Toggle : public Component {
 public:
  static void Describe(Type<Toggle>& type);

  // The toggle whose handlers are running.
  static Ref<Toggle> current;

  int32_t group = 0;           // 0 for one by itself
  bool canBeNone = false;      // a click can switch off the last one of a group
  bool instantly = false;      // without fading
  Ref<Widget> activeSprite;    // shown while it is on
  Ref<Widget> inactiveSprite;  // shown while it is off
  Handlers onChange;

  bool Value() const { return _value; }
  // Runs the handlers if this changes anything.
  void SetValue(bool value);

  virtual void OnClick();

  void OnCreated() override;
  void OnSwitchedOn() override;
  void OnSwitchedOff() override;

 private:
  void Show(bool atOnce);

  bool _value = false;
};
