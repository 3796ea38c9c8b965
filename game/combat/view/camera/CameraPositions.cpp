#include "game/combat/view/camera/CameraPositions.h"

#include "game/cellar/LoggingManager.h"

static const Json::Registered<CameraPositions> registered;
static const Json::Registered<CameraFOVSetting> registeredSetting;

void CameraPositions::Describe(Type<CameraPositions>& type) {
  type.Base<Component>();
  JSON_FIELDS(CameraPositions, positions);
}

void CameraPositions::OnFirstFrame() {
  for (CameraPosition& position : positions) {
    if (const Ref<Object> found = Object::Find(position.name)) {
      position.node = found->Get<CombatCameraNode>();
    } else {
      LoggingManager::Log("Unable to find camera position node: " + position.name);
    }
  }
}

Ref<CombatCameraNode> CameraPositions::GetPosition(std::string_view name) const {
  const auto found = std::ranges::find(positions, name, &CameraPosition::name);
  return found == positions.end() ? nullptr : found->node;
}

void CameraFOVSetting::Describe(Type<CameraFOVSetting>& type) {
  type.Base<Component>();
  JSON_FIELDS(CameraFOVSetting, FOV);
}
