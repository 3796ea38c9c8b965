#pragma once

#include "engine/objects/Object.h"

// Lets the player press and hold its object, and distinguishes a hold from a tap. If the finger moves, the
// time starts again.
class HoldButtonElement final : public Component {
 public:
  static void Describe(Type<HoldButtonElement>& type);

  bool pressed = false;

  // The first callback runs once the press has lasted this long, the second when the finger is lifted, and
  // the third after a tap that was not a hold.
  void RegisterHoldCallback(float holdDuration, Action<> pressedCB, Action<> releasedCB = {},
                            Action<> releasedInPlaceCB = {});
  void RegisterTapCallback(Action<> tapped) { _releasedInPlaceCB = std::move(tapped); }  // only for taps
  void CancelCurrentHold();  // a press that goes on can fire again

  void OnPress(bool isPressed);
  void OnDrag(Vec2 delta);
  void OnClick();

  void OnFrame() override;

 private:
  float _holdDuration = 1, _timeHeld = 0;
  Action<> _pressedCB, _releasedCB, _releasedInPlaceCB;
  bool _fired = false;
  int64_t _lastPressFrame = 0;  // the frame in which a hold ended: a tap in that frame does not count
};
