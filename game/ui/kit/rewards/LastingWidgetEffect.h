#pragma once

#include "engine/objects/Object.h"

class VFXBase;
class Widget;

// An effect that plays in front of a widget until its owner ends it. If several are requested, the last one
// counts, in whichever order they load.
class LastingWidgetEffect final : public Tracked {
 public:
  void Play(const std::string& name, Object& holder, Widget& sortedBy);
  void End();

 private:
  std::string _name;  // "" while none is wanted
  Ref<VFXBase> _effect;
};
