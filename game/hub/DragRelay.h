#pragma once

#include "engine/objects/Object.h"

// Beside a collider in the scene: a drag that begins on it counts as one that has met nothing, so that the
// camera follows it.
class DragRelay final : public Component {
 public:
  static void Describe(Type<DragRelay>& type);

  void OnDrag(Vec2 delta);
  void OnDragEnd();
};
