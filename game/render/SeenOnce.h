#pragma once

#include "engine/drawing/Renderer.h"

// For every figure of a hero at home: makes sure that no hero is seen twice. A figure on the screen comes
// before those in the world. In the world, the newest one is shown.
class SeenOnce final : public Component {
 public:
  static void Describe(Type<SeenOnce>& type) { type.Base<Component>(); }

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  static void Sort(std::string_view hero);
  std::string_view Hero() const;
  bool IsOnScreen() const;
  void SetSeen(bool seen);

  int32_t _number = 0;  // in the order of their creation
  bool _isGone = false;
  std::vector<Ref<Renderer>> _hidden;  // this figure's renderers, while it is hidden
};
