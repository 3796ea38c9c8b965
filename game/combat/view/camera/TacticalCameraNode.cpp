#include "game/combat/view/camera/TacticalCameraNode.h"

#include "game/combat/view/camera/CombatCameraNode.h"

static const Json::Registered<TacticalCameraNode> registered;

void TacticalCameraNode::Describe(Type<TacticalCameraNode>& type) {
  type.Base<Component>();
  JSON_FIELDS(TacticalCameraNode, nearPlane, farPlane, fov);
}

float TacticalCameraNode::FoVForWindow() const {
  return CombatCameraNode::FoVForWindow(fov, 4.0f / 3);
}
