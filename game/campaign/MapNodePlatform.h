#pragma once

#include "engine/objects/Object.h"

class Animation;

enum class MapNodeAnimation { None, IdleLocked, IdleUnlocked, Unlock, Selected, IdleSelected, Deselected };

// The platform below a node: two rings whose movement shows whether it is locked, open or selected.
class MapNodePlatform final : public Component {
 public:
  static void Describe(Type<MapNodePlatform>& type);

  Ref<Animation> innerRingAnimation, outerRingAnimation;

  void PlayAnimation(MapNodeAnimation animation);
  void PlayQueuedAnimation(MapNodeAnimation animation);  // after the present one
  void StopAnimation();
};

// The stars of a node: the plate below them, the stars themselves, and the places for their effects.
class MapNodeStars final : public Component {
 public:
  static void Describe(Type<MapNodeStars>& type);

  Ref<Object> starBase;
  std::vector<Ref<Object>> stars, starCenters;
};
