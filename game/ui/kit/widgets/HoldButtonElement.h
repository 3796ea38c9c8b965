#pragma once

#include "engine/objects/Object.h"

// Makes something to press and hold of whatever it stands on: it tells a hold from a tap. Movement begins the
// count anew.
class HoldButtonElement final : public Component {
 public:
  static void Describe(Type<HoldButtonElement>& type);

  bool pressed = false;

  // The first runs once the press has lasted that long, the second when the finger lifts, the third for a tap
  // that was no hold.
  void RegisterHoldCallback(float holdDuration, Action<> pressedCB, Action<> releasedCB = {},
                            Action<> releasedInPlaceCB = {});
  void RegisterTapCallback(Action<> tapped) { _releasedInPlaceCB = std::move(tapped); }  // that alone
  void CancelCurrentHold();  // a press that goes on can fire again

  void OnPress(bool isPressed);
  void OnDrag(Vec2 delta);
  void OnClick();

  void OnFrame() override;

 private:
  float _holdDuration = 1, _timeHeld = 0;
  Action<> _pressedCB, _releasedCB, _releasedInPlaceCB;
  bool _fired = false;
  int64_t _lastPressFrame = 0;  // in which a hold ended: the tap that follows in that frame is none
};
