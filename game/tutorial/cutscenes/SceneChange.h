#pragma once

#include "engine/objects/Object.h"
#include "game/cellar/Fields.h"
#include "game/cellar/Listening.h"

// What a scene changes in its place: something goes, and something else is there from then on. It happens as
// the scene begins, or with the line that speaks of it; who skips that line finds it done.
class SceneChange final : public Component {
 public:
  static void Describe(Type<SceneChange>& type);

  std::string scene;
  TextId line;
  std::vector<Ref<Object>> before, after;

  void OnSwitchedOn() override;
  void OnSwitchedOff() override { _heard.End(); }

 private:
  void Change();

  bool _isAwaited = false;  // the scene is on, and has not come to the line
  Listening _heard;
};
