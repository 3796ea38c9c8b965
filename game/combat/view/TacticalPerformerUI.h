#pragma once

#include "engine/objects/Object.h"
#include "game/cellar/AspectRatio.h"

// For a node whose bars must not be over the figure's head: says where they are, for each aspect ratio.
class TacticalPerformerUI final : public Component {
 public:
  struct TacticalPerformerUIHealthBar {
    AspectRatio::Ratio aspectRatio = AspectRatio::Ratio::r_unset;
    Vec3 healthBarPosition{0, 2.8f, 0};
    static void Describe(Type<TacticalPerformerUIHealthBar>& type);
  };
  static void Describe(Type<TacticalPerformerUI>& type);

  std::vector<TacticalPerformerUIHealthBar> HealthBarPositionBasedOnAspectRation;

  void UpdateHealthBar(Object& model3D) const;
};
