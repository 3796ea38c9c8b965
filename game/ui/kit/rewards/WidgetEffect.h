#pragma once

#include "game/ui/framework/UIParticleSorter.h"

class VFXBase;

// Effects among widgets. Their layouts count in units of the screen.
struct WidgetEffect {
  using Position = UIParticleSorter::Position;

  // Starts it below the holder, with whom it moves, grows and goes.
  static void Start(VFXBase& effect, Object& holder, Widget& sortedBy, Position position);
  // The same for one that has to be loaded first; nothing if the holder has gone by then.
  static void Play(const std::string& name, Object& holder, Widget& sortedBy, Position position,
                   Action<VFXBase&> onStarted = {});
};
