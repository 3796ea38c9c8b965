#pragma once

#include "engine/objects/Object.h"
#include "json/Value.h"

// The contents of an inbox tab. It is set up when the screen opens, even if another tab is shown.
class InboxTabContentHub : public Component {
 public:
  static void Describe(Type<InboxTabContentHub>& type) { type.Base<Component>(); }

  // The state belongs to this tab, and is kept for as long as the player can go back to the screen.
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
