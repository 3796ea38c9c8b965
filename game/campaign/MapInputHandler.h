#pragma once

#include "engine/objects/Object.h"

class MapManager;

// Belongs to the collider below a map, and passes touches on to the map.
class MapInputHandler final : public Component {
 public:
  static void Describe(Type<MapInputHandler>& type);

  Ref<MapManager> mapManager;

  void OnClick();
  void OnDrag(Vec2 movement);
  void OnDragEnd();
  void OnScroll(float amount);
};
