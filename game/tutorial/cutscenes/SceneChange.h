#pragma once

#include "engine/objects/Object.h"
#include "game/cellar/Fields.h"
#include "game/cellar/Listening.h"

// Changes the place behind a cutscene: hides some objects and shows others. This happens when the cutscene
// starts, or with a certain line. If the player skips that line, it happens at the end.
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

  bool _isAwaited = false;  // the cutscene is playing, but has not reached the line
  Listening _heard;
};
