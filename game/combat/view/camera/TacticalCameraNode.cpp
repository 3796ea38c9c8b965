#include "game/combat/view/camera/TacticalCameraNode.h"

static const Json::Registered<TacticalCameraNode> registered;

void TacticalCameraNode::Describe(Type<TacticalCameraNode>& type) {
  type.Base<Component>();
  JSON_FIELDS(TacticalCameraNode, nearPlane, farPlane, fov);
}
