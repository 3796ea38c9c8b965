#include "game/ui/kit/widgets/DelayedLabelShower.h"

#include "engine/base/Clock.h"

static const Json::Registered<DelayedLabelShower> registered;

void DelayedLabelShower::Describe(Type<DelayedLabelShower>& type) {
  type.Base<Component>();
  type.Field("secondsBeforeShow", &DelayedLabelShower::secondsBeforeShow);
}

void DelayedLabelShower::OnFirstFrame() {
  _label = Owner().Get<Label>();
  if (_label) _label->SetEnabled(false);
}

void DelayedLabelShower::OnFrame() {
  if (!_label) return;
  _timeActive += Clock::FrameTime();
  if (_timeActive > secondsBeforeShow) std::exchange(_label, nullptr)->SetEnabled(true);
}
