#pragma once

#include "engine/toolkit/Label.h"

// Hides the label on its object for a while. Its text is meant for players who have to wait for long.
class DelayedLabelShower final : public Component {
 public:
  static void Describe(Type<DelayedLabelShower>& type);

  float secondsBeforeShow = 10;

  void OnFirstFrame() override;
  void OnFrame() override;

 private:
  float _timeActive = 0;
  Ref<Label> _label;
};
