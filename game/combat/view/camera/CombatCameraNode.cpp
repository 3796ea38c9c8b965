#include "game/combat/view/camera/CombatCameraNode.h"

#include "engine/drawing/Graphics.h"

static const Json::Registered<CombatCameraNode> registered;

void CombatCameraNode::Describe(Type<CombatCameraNode>& type) {
  type.Base<Component>();
  JSON_FIELDS(CombatCameraNode, fov, nearClipPlane, farClipPlane, narrowest);
}

float CombatCameraNode::FoVForWindow(float fov, float narrowest) {
  const float shape = static_cast<float>(Graphics::Width()) / static_cast<float>(Graphics::Height());
  return shape < narrowest ? 2 * Degrees(std::atan(std::tan(Radians(fov) / 2) * narrowest / shape)) : fov;
}
