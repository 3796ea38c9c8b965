#pragma once

#include "engine/objects/Object.h"
#include "game/cellar/Listening.h"

// What a scene changes in its place, as it begins: something goes, and something else is there from then on.
class SceneChange final : public Component {
 public:
  static void Describe(Type<SceneChange>& type);

  std::string scene;
  std::vector<Ref<Object>> before, after;

  void OnSwitchedOn() override;
  void OnSwitchedOff() override { _heard.End(); }

 private:
  void Follow();

  Listening _heard;
};
