#pragma once

#include "engine/objects/Component.h"
#include "game/cellar/Listening.h"

// On what lies at the edges of the screen and has no part in a scene.
class AwayInScenes final : public Component {
 public:
  static void Describe(Type<AwayInScenes>& type) { type.Base<Component>(); }

  void OnSwitchedOn() override;
  void OnSwitchedOff() override { _heard.End(); }

 private:
  Listening _heard;
};
