#pragma once

#include "engine/objects/Object.h"

class CombatCameraDollyStrategy;

// The hub is wider than the screen. An arrow at its edge leads to the hidden part, until the player has
// dragged the view there. With a gamepad the arrow stays, because there is no other way. It disappears only a
// moment after the view has arrived, so that another tap does not hit what is behind it.
class SkyholmEdgeArrow final : public Component {
 public:
  static void Describe(Type<SkyholmEdgeArrow>& type);

  Ref<Object> arrow;  // a child, because this object must stay switched on
  float end = 0;      // where it leads to: 0 is the left end of the view, 1 the right one

  void OnSwitchedOn() override;
  void OnFrame() override;
  void Go();

 private:
  static Ref<CombatCameraDollyStrategy> View();  // null while the player is looking at something else
  std::string KnownKey() const { return end > 0 ? "HubRightDragged" : "HubLeftDragged"; }

  bool _isKnown = false;
  float _untilGone = 0;  // seconds
};
