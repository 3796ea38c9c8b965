#pragma once

#include "engine/objects/Component.h"
#include "game/cellar/Listening.h"

// Hides things at the edges of the screen during cutscenes.
class AwayInScenes final : public Component {
 public:
  static void Describe(Type<AwayInScenes>& type) { type.Base<Component>(); }

  void OnSwitchedOn() override;
  void OnSwitchedOff() override { _heard.End(); }

 private:
  Listening _heard;
};
