#pragma once

#include "engine/drawing/Renderer.h"

// On every figure of a hero that is shown at home: nobody stands behind himself. Of those that are the same
// hero, the screen's are seen before the world's, and in the world the one that came last.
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

  int32_t _number = 0;  // in the order in which they came
  bool _isGone = false;
  std::vector<Ref<Renderer>> _hidden;  // its own
};
