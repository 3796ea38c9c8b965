#pragma once

#include "engine/base/Curve.h"
#include "game/cellar/AspectRatio.h"
#include "game/cellar/Event.h"
#include "game/combat/view/camera/CombatCameraStrategy.h"

// The hub's main view: the player drags the camera along between a left and a right pose. Let go, it drifts
// on a little, and springs back from the very ends.
class CombatCameraDollyStrategy final : public CombatCameraStrategy {
 public:
  static void Describe(Type<CombatCameraDollyStrategy>& type);

  struct AnchorsByRatio {
    AspectRatio::Ratio ratio = AspectRatio::Ratio::r_unset;
    Ref<Object> left, right;
    static void Describe(Type<AnchorsByRatio>& type);
  };

  float Sensitivity = 0.1f;   // at 0.5 the ground follows the finger
  float VelocityAmount = 1;   // how many of the last moves it drifts on
  float VelocityDrag = 0.3f;  // how fast it gets there, a second
  int32_t NearPlane = 1, FarPlane = 100, FOV = 25;
  Vec2 SpringBounds = Vec2(0);  // between which it comes to rest; 0 is the left pose, 1 the right one
  Curve BoundCurve;
  std::vector<AnchorsByRatio> anchors;  // those for 16:9 serve every screen that has none

  CombatCameraStrategyKey Key() const override { return CombatCameraStrategyKey::Dolly; }
  void OnEnterMode(const std::any& param) override;
  void OnExitMode() override;
  void CameraUpdate() override;
  void Setup();                                  // shows the names of the rooms
  float Place() const { return _pos; }           // 0 is the left pose, 1 the right one
  bool IsDragged() const { return _isDragged; }  // it was a finger that moved it last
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
  float _lastFoV = 0;  // as the window's shape wants it
  float _onePxToPos = 0;
  bool _isDragging = false, _isDragged = false;
  double _stoppedDraggingAt = 0;
  Vec2 _velocity = Vec2(0);
};
