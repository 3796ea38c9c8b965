#pragma once

#include "engine/objects/Object.h"

// On the content of a scroll view: repeats a line of children without end. A child that leaves at one end
// comes back at the other.
class WrapContent final : public Component {
 public:
  static void Describe(Type<WrapContent>& type);

  float itemSize = 100;  // from one child to the next

  void OnLateFrame() override;
};
