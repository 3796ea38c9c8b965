#pragma once

#include "game/combat/view/camera/CombatCamera.h"

class CombatCameraNode;

// Moves the camera to a place, at once or smoothly. In a smooth move, the lens changes towards the end.
class CombatCameraZoomStrategy final : public CombatCameraStrategy {
 public:
  static void Describe(Type<CombatCameraZoomStrategy>& type);

  float timeToZoomIn = 1;

  CombatCameraStrategyKey Key() const override { return CombatCameraStrategyKey::Zoom; }
  void CameraUpdate() override;

  // Each of these ends the previous move, whose callback is then never called.
  void Snap(const CombatCameraNode& node, const Action<>& done = {});
  void ZoomIn(const CombatCameraNode& node, Action<> done = {});
  void ZoomIn(Vec3 position, Vec3 forward, float fov, Action<> done = {});
  void ZoomIn(Vec3 position, Vec3 forward, float fov, float time, Action<> done = {});

 private:
  struct Move {
    CameraPose from, to;
    float fromFov, toFov;
    double began;
    float duration;
    Action<> done;
  };
  void Begin(const CameraPose& to, float fov, float time, Action<> done);
  void TakePlanes(const CombatCameraNode& node);

  std::optional<Move> _move;
};
