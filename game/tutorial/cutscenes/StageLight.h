#pragma once

#include "engine/drawing/Light.h"

// Lights the figures of a scene like the place behind them: its air, its sun and its lamps fall on them as if
// they stood before the main camera.
class StageLight final : public Component {
 public:
  static void Describe(Type<StageLight>& type);

  float scale = 0.58f;  // how large on the screen something is that measures 1 in the place

  void OnSwitchedOn() override;
  void OnSwitchedOff() override;

 private:
  Ref<Object> _copies;
  std::vector<Ref<Light>> _originals;  // that shine among the widgets again afterwards
};
