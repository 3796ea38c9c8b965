#pragma once

#include "engine/drawing/Light.h"

// Lights the figures of a cutscene like the place behind them. They get the same air, sun and lamps as if
// they stood in front of the main camera.
class StageLight final : public Component {
 public:
  static void Describe(Type<StageLight>& type);

  float scale = 0.58f;  // the size on the screen of an object that measures 1 in the place

  void OnSwitchedOn() override;
  void OnSwitchedOff() override;

 private:
  Ref<Object> _copies;
  std::vector<Ref<Light>> _originals;  // these also light the widgets, and do so again afterwards
};
