#pragma once

#include "engine/objects/Object.h"

class TacticalEncounterLayout;

// A tool for building arenas: it keeps some figures on the nodes of the scene's first layout.
class LayoutMonitor final : public Component {
 public:
  static void Describe(Type<LayoutMonitor>& type);

  std::vector<Ref<Object>> attackers, defenders;

  void OnFirstFrame() override;
  void OnFrame() override;

 private:
  void Place(const std::vector<Ref<Object>>& figures, int32_t team) const;

  Ref<TacticalEncounterLayout> _layout;
};
