#pragma once

#include "engine/drawing/Light.h"

// Lists the lights that a scene has put around a combatant.
class CombatantLighting final : public Component {
 public:
  static constexpr size_t MainLightIndex = 0;
  static void Describe(Type<CombatantLighting>& type);

  std::vector<Ref<Light>> lights;

  Ref<Light> MainLight() const { return lights.empty() ? nullptr : lights[MainLightIndex]; }
};
