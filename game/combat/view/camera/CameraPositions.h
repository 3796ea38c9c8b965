#pragma once

#include "game/combat/view/camera/CombatCameraNode.h"

// A scene's table of camera nodes, found by the names of their objects when the scene starts.
class CameraPositions final : public Component {
 public:
  struct CameraPosition {
    std::string name;
    Ref<CombatCameraNode> node;
    static void Describe(Type<CameraPosition>& type) { JSON_FIELDS(CameraPosition, name); }
  };
  static void Describe(Type<CameraPositions>& type);

  std::vector<CameraPosition> positions;

  Ref<CombatCameraNode> GetPosition(std::string_view name) const;  // null for none
  void OnFirstFrame() override;
};

// Stores a field of view on an object of the scene.
class CameraFOVSetting final : public Component {
 public:
  static void Describe(Type<CameraFOVSetting>& type);

  int32_t FOV = 66;
};
