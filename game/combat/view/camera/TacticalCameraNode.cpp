#include "game/combat/view/camera/TacticalCameraNode.h"

#include "engine/drawing/Graphics.h"

static const Json::Registered<TacticalCameraNode> registered;

void TacticalCameraNode::Describe(Type<TacticalCameraNode>& type) {
  type.Base<Component>();
  JSON_FIELDS(TacticalCameraNode, nearPlane, farPlane, fov);
}

float TacticalCameraNode::FoVForWindow() const {
  constexpr float narrowest = 4.0f / 3;
  const float shape = static_cast<float>(Graphics::Width()) / static_cast<float>(Graphics::Height());
  return shape < narrowest ? 2 * Degrees(std::atan(std::tan(Radians(fov) / 2) * narrowest / shape)) : fov;
}
