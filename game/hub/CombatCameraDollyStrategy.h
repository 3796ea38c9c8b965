#pragma once

#include "engine/base/Curve.h"
#include "game/cellar/AspectRatio.h"
#include "game/cellar/Event.h"
#include "game/combat/view/camera/CombatCameraStrategy.h"

// The hub's main view. The player drags the camera between a left and a right pose. When the finger is
// lifted, the camera drifts on a little, and springs back if it is too close to an end.
class CombatCameraDollyStrategy final : public CombatCameraStrategy {
 public:
  static void Describe(Type<CombatCameraDollyStrategy>& type);

  struct AnchorsByRatio {
    AspectRatio::Ratio ratio = AspectRatio::Ratio::r_unset;
    Ref<Object> left, right;
    static void Describe(Type<AnchorsByRatio>& type);
  };

  float Sensitivity = 0.1f;   // at 0.5 the ground follows the finger
  float VelocityAmount = 1;   // how far it drifts on: the speed of the last move, times this
  float VelocityDrag = 0.3f;  // how fast it gets there, per second
  int32_t NearPlane = 1, FarPlane = 100, FOV = 25;
  Vec2 SpringBounds = Vec2(0);  // the range in which it comes to rest; 0 is the left pose, 1 the right one
  Curve BoundCurve;
  std::vector<AnchorsByRatio> anchors;  // screens without their own use those for 16:9

  CombatCameraStrategyKey Key() const override { return CombatCameraStrategyKey::Dolly; }
  void OnEnterMode(const std::any& param) override;
  void OnExitMode() override;
  void CameraUpdate() override;
  void Setup();                                  // shows the names of the rooms
  float Place() const { return _pos; }           // 0 is the left pose, 1 the right one
  bool IsDragged() const { return _isDragged; }  // the last one to move it was a finger
  void DriftTo(float place);
  void DriftTo(Vec3 place);

  void OnPress(bool down);
  void OnDrag(Vec2 delta);
  void OnDragEnd();

 private:
  const AnchorsByRatio* getAnchors() const;
  float MeasureOnePixel() const;
  void CalculatePosition();
  void Tell(EventName<> event) const;

  const AnchorsByRatio* _currentAnchors = nullptr;
  float _pos = 0.5f, _lastPos = -1, _driftPos = 0;
  float _lastFoV = 0;  // for the window's shape
  float _onePxToPos = 0;
  bool _isDragging = false, _isDragged = false;
  double _stoppedDraggingAt = 0;
  Vec2 _velocity = Vec2(0);
};
