#pragma once

#include "engine/objects/Object.h"

// Beside a label with a collider: a tap on a link in its text goes to the router.
class UILabelURLHandler final : public Component {
 public:
  static void Describe(Type<UILabelURLHandler>& type);

  void OnClick();
};
