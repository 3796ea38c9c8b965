#pragma once

#include "engine/base/Tracked.h"

class HeroPickerItemController;

// Points a new player to the card that matters now.
class HeroLibraryTutorial {
 public:
  static void Guide(const std::vector<Ref<HeroPickerItemController>>& cards);
};
