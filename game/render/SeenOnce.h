#pragma once

#include "engine/drawing/Renderer.h"

// On a figure that is shown: nobody stands behind himself. While it is there, whoever else is the same hero
// is out of sight. A screen's figure stands before the world's, and in the world the last one before the
// others.
class SeenOnce final : public Component {
 public:
  static void Describe(Type<SeenOnce>& type);

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  void Hide(const Object& figure);

  std::vector<Ref<Renderer>> _hidden;
};
