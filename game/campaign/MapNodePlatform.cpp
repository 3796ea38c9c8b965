#include "game/campaign/MapNodePlatform.h"

#include "engine/drawing/Animator.h"

namespace {

const Json::Registered<MapNodePlatform> registered;
const Json::Registered<MapNodeStars> registeredStars;

// In the order of MapNodeAnimation. A ring without a clip continues its present movement.
constexpr struct {
  const char *inner, *outer;
} clips[] = {
    {"", ""},
    {"Inner Ring Locked Idle", "Outer Ring Locked Idle"},
    {"Inner Ring Unlocked Idle", "Outer Ring Unlocked Idle"},
    {"Inner Ring Unlock", "Outer Ring Unlock"},
    {"", "Outer Ring Selected"},
    {"", "Outer Ring Selected Idle"},
    {"", "Outer Ring Deselected"},
};

}  // namespace

void MapNodePlatform::Describe(Type<MapNodePlatform>& type) {
  type.Base<Component>();
  JSON_FIELDS(MapNodePlatform, innerRingAnimation, outerRingAnimation);
}

void MapNodeStars::Describe(Type<MapNodeStars>& type) {
  type.Base<Component>();
  JSON_FIELDS(MapNodeStars, starBase, stars, starCenters);
}

void MapNodePlatform::PlayAnimation(MapNodeAnimation animation) {
  if (!innerRingAnimation || !outerRingAnimation) return;
  innerRingAnimation->Play(clips[static_cast<size_t>(animation)].inner);
  outerRingAnimation->Play(clips[static_cast<size_t>(animation)].outer);
}

void MapNodePlatform::PlayQueuedAnimation(MapNodeAnimation animation) {
  if (!innerRingAnimation || !outerRingAnimation) return;
  innerRingAnimation->Queue(clips[static_cast<size_t>(animation)].inner);
  outerRingAnimation->Queue(clips[static_cast<size_t>(animation)].outer);
}

void MapNodePlatform::StopAnimation() {
  if (!innerRingAnimation || !outerRingAnimation) return;
  innerRingAnimation->Stop();
  outerRingAnimation->Stop();
}
