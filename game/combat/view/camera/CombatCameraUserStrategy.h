#pragma once

#include "game/combat/view/camera/CombatCameraStrategy.h"

// The base of the two cameras that the user controls. The code that reads the input calls Steer.
class SteeredCameraStrategy : public CombatCameraStrategy {
 public:
  static void Describe(Type<SteeredCameraStrategy>& type);

  int32_t minZoomLevel = 1, maxZoomLevel = 100;  // meters
  float idleTimeout = 3;
  Ref<Object> anchor;

  void Steer(Vec3 positionDelta, float zoomDelta);  // takes effect late in this frame
  bool Idle() const;

 protected:
  float WithinZoom(float distance) const;

  Vec3 _positionDelta = Vec3(0);
  float _zoomDelta = 0;

 private:
  std::optional<double> _lastInput;
};

// Looks at a point that is as far away as its anchor, by default the object "CombatCentroid". The user can
// move the point, and zoom in and out.
class CombatCameraUserStrategy final : public SteeredCameraStrategy {
 public:
  static void Describe(Type<CombatCameraUserStrategy>& type) { type.Base<SteeredCameraStrategy>(); }

  CombatCameraStrategyKey Key() const override { return CombatCameraStrategyKey::User; }
  void OnEnterMode(const std::any& param) override;
  void CameraUpdate() override;

 private:
  Vec3 _userPosition = Vec3(0);
  float _userZoom = 0;
};

// Pans in front of an upright plane, more slowly when it is farther away. Zooming out moves the camera
// towards the object "CameraZoomOutPosition", zooming in moves it back to where the user was.
class CombatCameraSkyholmUserControlStrategy final : public SteeredCameraStrategy {
 public:
  static void Describe(Type<CombatCameraSkyholmUserControlStrategy>& type);

  float movementScale = 3;

  CombatCameraStrategyKey Key() const override { return CombatCameraStrategyKey::SkyholmUserControl; }
  void OnEnterMode(const std::any& param) override;
  void CameraUpdate() override;
  Vec3 GetWorkingPlanePosition(Vec2 screenPos) const;  // on the plane perpendicular to the anchor's up axis

 private:
  Vec3 ZoomedFrom(Vec3 position);

  Vec3 _lastUserPosition = Vec3(0);
  Ref<Object> _zoomOutTransform;
  float _zoomDistance = 0;
};
