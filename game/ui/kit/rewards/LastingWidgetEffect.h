#pragma once

#include "engine/objects/Object.h"

class VFXBase;
class Widget;

// An effect that plays in front of a widget for as long as its owner wants it. Of several wishes the last one
// counts, whenever the effects arrive.
class LastingWidgetEffect final : public Tracked {
 public:
  void Play(const std::string& name, Object& holder, Widget& sortedBy);
  void End();

 private:
  std::string _name;  // "" while none is wanted
  Ref<VFXBase> _effect;
};
