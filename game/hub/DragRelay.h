#pragma once

#include "engine/objects/Object.h"

// For an object with a collider in the scene: a drag that begins on it moves the camera, as if nothing were
// there.
class DragRelay final : public Component {
 public:
  static void Describe(Type<DragRelay>& type);

  void OnDrag(Vec2 delta);
  void OnDragEnd();
};
