#include "game/ui/framework/PlayUISoundEventButton.h"

#include "engine/input/Input.h"
#include "game/ui/framework/UISoundManager.h"

static const Json::Registered<PlayUISoundEventButton> registered;

void PlayUISoundEventButton::Describe(Type<PlayUISoundEventButton>& type) {
  type.Base<Component>();
  type.Field("trigger", &PlayUISoundEventButton::trigger);
  type.Operation("OnHover", &PlayUISoundEventButton::OnHover);
  type.Operation("OnPress", &PlayUISoundEventButton::OnPress);
  type.Operation("OnClick", &PlayUISoundEventButton::OnClick);
  type.Operation("OnSelect", &PlayUISoundEventButton::OnSelect);
}

void PlayUISoundEventButton::OnHover(bool over) {
  if (IsTrigger(EventTrigger::OnMouseOver) && std::exchange(_isOver, over) == over) return;
  if (!Enabled()) return;
  if (over && IsTrigger(EventTrigger::OnMouseOver)) UISoundManager::Play("button.over");
  if (!over && IsTrigger(EventTrigger::OnMouseOut)) UISoundManager::Play("button.out");
}

void PlayUISoundEventButton::OnPress(bool down) {
  if (IsTrigger(EventTrigger::OnPress) && std::exchange(_isOver, down) == down) return;
  if (!Enabled()) return;
  if (down && IsTrigger(EventTrigger::OnPress)) UISoundManager::Play("button.down");
  if (!down && IsTrigger(EventTrigger::OnRelease)) UISoundManager::Play("button.up");
}

void PlayUISoundEventButton::OnClick() {
  if (Enabled() && IsTrigger(EventTrigger::OnClick)) UISoundManager::Play("button.click");
}

// A finger selects everything it touches, so only a gamepad's selection makes a sound.
void PlayUISoundEventButton::OnSelect(bool selected) {
  if (Enabled() && (!selected || Input::Scheme() == ControlScheme::Controller)) OnHover(selected);
}
