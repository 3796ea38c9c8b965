#pragma once

#include "engine/objects/Component.h"

// Lets a scene open a screen. It is shown once, as soon as the game can show it.
class UINavigationCue final : public Component {
 public:
  static void Describe(Type<UINavigationCue>& type);

  std::string navigationPointUIKey;

  void OnFirstFrame() override { OnFrame(); }
  void OnFrame() override;

 private:
  bool _triggered = false;
};
