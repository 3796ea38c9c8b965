#pragma once

#include "engine/base/Action.h"
#include "game/combat/view/camera/CombatCameraStrategy.h"

// A drag turns the view, within limits. Some time after the last drag, it turns back within a second.
class CombatCameraSecurityCamStrategy final : public CombatCameraStrategy {
 public:
  static void Describe(Type<CombatCameraSecurityCamStrategy>& type);

  Vec3 MaxLook = Vec3(0);  // the largest change of the forward direction
  float TrackSpeed = 1;
  float RestoreDelay = 5;
  Action<float, float> OnDistUpdate;  // while it turns back: the rest of the drag, each from -1 to 1

  CombatCameraStrategyKey Key() const override { return CombatCameraStrategyKey::SkyholmSecurityCam; }
  void OnCreated() override { _wantedDest = _restoreFrom = _originalForward = Owner().Forward(); }
  void OnEnterMode(const std::any&) override { _isActive = true; }
  void OnExitMode() override;
  void CameraUpdate() override;

  void OnDrag(Vec2 delta);
  void OnDragEnd() { _isPanning = false; }

 private:
  void TurnBack();

  Vec3 _originalForward = Vec3(0), _wantedDest = Vec3(0), _restoreFrom = Vec3(0);
  Vec2 _panDist = Vec2(0);
  std::optional<double> _lastDragged;
  bool _isActive = false, _isPanning = false;
};
