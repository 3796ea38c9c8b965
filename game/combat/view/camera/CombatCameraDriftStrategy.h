#pragma once

#include "game/combat/view/camera/CombatCameraStrategy.h"

// The camera stays where it is, and looks at a point far ahead. A drag moves this point, which springs back.
class CombatCameraDriftStrategy final : public CombatCameraStrategy {
 public:
  static void Describe(Type<CombatCameraDriftStrategy>& type);

  float driftSpeed = 0;       // seconds that the point takes to follow
  float driftTime = 1;        // seconds from one return to the next
  float driftDistance = 5;    // the square root of the distance to the point
  Vec3 driftPower = Vec3(0);  // meters per pixel

  CombatCameraStrategyKey Key() const override { return CombatCameraStrategyKey::Drift; }
  void OnEnterMode(const std::any& param) override;
  void OnExitMode() override { _isDragging = false; }
  void CameraUpdate() override;

  void OnDrag(Vec2 delta);
  void OnDragEnd() { _isDragging = false; }
  void PanCamera(Vec3 direction) { _endPosition += direction; }

 private:
  Vec3 _startPosition = Vec3(0), _currentPosition = Vec3(0), _endPosition = Vec3(0);
  Vec3 _driftVelocity = Vec3(0);
  float _driftTimer = 0;
  bool _isFirstFrame = true, _isDragging = false;
};
