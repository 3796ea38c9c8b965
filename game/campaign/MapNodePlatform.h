#pragma once

#include "engine/objects/Object.h"

class Animation;

enum class MapNodeAnimation { None, IdleLocked, IdleUnlocked, Unlock, Selected, IdleSelected, Deselected };

// What a node stands on: two rings that tell by their movement whether it is locked, open or selected.
class MapNodePlatform final : public Component {
 public:
  static void Describe(Type<MapNodePlatform>& type);

  Ref<Animation> innerRingAnimation, outerRingAnimation;

  void PlayAnimation(MapNodeAnimation animation);
  void PlayQueuedAnimation(MapNodeAnimation animation);  // after what plays now
  void StopAnimation();
};

// The stars of a node: the plate that they stand on, each of them, and where each one's effect plays.
class MapNodeStars final : public Component {
 public:
  static void Describe(Type<MapNodeStars>& type);

  Ref<Object> starBase;
  std::vector<Ref<Object>> stars, starCenters;
};
