#include "game/ui/kit/widgets/HoldButtonElement.h"

#include "engine/base/Clock.h"

static const Json::Registered<HoldButtonElement> registered;

void HoldButtonElement::Describe(Type<HoldButtonElement>& type) {
  type.Base<Component>();
  type.Operation("OnPress", &HoldButtonElement::OnPress);
  type.Operation("OnDrag", &HoldButtonElement::OnDrag);
  type.Operation("OnClick", &HoldButtonElement::OnClick);
}

void HoldButtonElement::RegisterHoldCallback(float holdDuration, Action<> pressedCB, Action<> releasedCB,
                                             Action<> releasedInPlaceCB) {
  _holdDuration = holdDuration;
  _pressedCB = std::move(pressedCB);
  _releasedCB = std::move(releasedCB);
  _releasedInPlaceCB = std::move(releasedInPlaceCB);
}

void HoldButtonElement::CancelCurrentHold() {
  _fired = false;
  _timeHeld = 0;
}

void HoldButtonElement::OnFrame() {
  if (!pressed || _fired) return;
  _timeHeld += Clock::FrameTime();
  if (_timeHeld <= _holdDuration) return;
  _fired = true;
  _pressedCB();
}

void HoldButtonElement::OnPress(bool isPressed) {
  if (!std::exchange(pressed, isPressed) || isPressed) return;
  if (_fired) _lastPressFrame = Clock::FrameNumber();
  CancelCurrentHold();
  _releasedCB();
}

void HoldButtonElement::OnDrag(Vec2 delta) {
  if (Dot(delta, delta) > 0.00001f) _timeHeld = 0;
}

void HoldButtonElement::OnClick() {
  if (Clock::FrameNumber() != _lastPressFrame) _releasedInPlaceCB();
}
