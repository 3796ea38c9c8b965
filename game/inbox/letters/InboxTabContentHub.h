#pragma once

#include "engine/objects/Object.h"
#include "json/Value.h"

// What a tab of the inbox shows. It is set up with the screen, also while another tab is on.
class InboxTabContentHub : public Component {
 public:
  static void Describe(Type<InboxTabContentHub>& type) { type.Base<Component>(); }

  // The state is the tab's own, and outlives the screen while that can still be gone back to.
  virtual void Setup(const Json::Value& /*state*/) {}
  virtual void Teardown() {}
  virtual void OnBecameActive() {}
  virtual void OnBecameInactive() {}

  void SetActive(bool active) {
    if (active == Owner().ActiveSelf()) return;
    Owner().SetActive(active);
    active ? OnBecameActive() : OnBecameInactive();
  }
};
