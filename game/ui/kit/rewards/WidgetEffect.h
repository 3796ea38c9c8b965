#pragma once

#include "game/ui/framework/UIParticleSorter.h"

class VFXBase;

// Effects between widgets. Their layouts use the units of the screen.
struct WidgetEffect {
  using Position = UIParticleSorter::Position;

  // Starts the effect as a child of the holder, so that it moves, grows and disappears with it.
  static void Start(VFXBase& effect, Object& holder, Widget& sortedBy, Position position);
  // The same for an effect that must be loaded first. Nothing happens if the holder is gone by then.
  static void Play(const std::string& name, Object& holder, Widget& sortedBy, Position position,
                   Action<VFXBase&> onStarted = {});
};
