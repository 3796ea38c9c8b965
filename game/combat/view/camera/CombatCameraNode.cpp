#include "game/combat/view/camera/CombatCameraNode.h"

static const Json::Registered<CombatCameraNode> registered;

void CombatCameraNode::Describe(Type<CombatCameraNode>& type) {
  type.Base<Component>();
  JSON_FIELDS(CombatCameraNode, fov, nearClipPlane, farClipPlane);
}
