#pragma once

#include "engine/objects/Object.h"

class CombatCameraDollyStrategy;

// The hub is wider than the screen. An arrow at its edge leads to what lies beyond, until the player has been
// there and drags the view himself. A gamepad has no other way there. Once there it stays for a moment: who
// taps once too often would meet what stands behind it.
class SkyholmEdgeArrow final : public Component {
 public:
  static void Describe(Type<SkyholmEdgeArrow>& type);

  Ref<Object> arrow;  // below this object, which stays on
  float end = 0;      // of the way that the view can go: 0 is the left one, 1 the right one

  void OnSwitchedOn() override;
  void OnFrame() override;
  void Go();

 private:
  static Ref<CombatCameraDollyStrategy> View();  // null while the player looks at something else
  std::string KnownKey() const { return end > 0 ? "HubRightDragged" : "HubLeftDragged"; }

  bool _isKnown = false;
  float _untilGone = 0;  // seconds
};
