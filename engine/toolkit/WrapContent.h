#pragma once

#include "engine/objects/Object.h"

// On the content of a scroll view: makes a ring of its children, which stand in a line. The one that leaves
// at one end comes back at the other.
class WrapContent final : public Component {
 public:
  static void Describe(Type<WrapContent>& type);

  float itemSize = 100;  // from one child to the next

  void OnLateFrame() override;
};
