#pragma once

#include "engine/objects/Object.h"

// For a label with a collider: if the player taps on a link in the text, this sends it to the router.
class UILabelURLHandler final : public Component {
 public:
  static void Describe(Type<UILabelURLHandler>& type);

  void OnClick();
};
