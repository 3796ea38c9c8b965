#pragma once

#include "game/cellar/Event.h"
#include "game/combat/view/camera/CombatCameraStrategy.h"

class Camera;

// The position and direction of a camera.
struct CameraPose {
  Vec3 position = Vec3(0), forward = Vec3(0), up = Vec3(0);

  static CameraPose Of(const Object& object) { return {object.Position(), object.Forward(), object.Up()}; }
  static CameraPose Between(const CameraPose& a, const CameraPose& b, float t) {
    return {Lerp(a.position, b.position, t), Lerp(a.forward, b.forward, t), Lerp(a.up, b.up, t)};
  }
};

// Controls the scene's camera, in the hub and in battle. One of the strategies beside it sets a target, and
// late in the frame, this writes what has changed to the camera. As long as nothing changes, other code can
// move the camera itself.
class CombatCamera final : public Component {
 public:
  using Key = CombatCameraStrategyKey;
  static constexpr EventName<std::any> CameraShakeEvent{"CameraShake"};
  static constexpr EventName<std::any> ForceCameraShakeEvent{"ForceCameraShake"};
  static void Describe(Type<CombatCamera>& type);

  Ref<CombatCameraStrategy> defaultStrategy;
  float nearClipPlane = 1, farClipPlane = 100;

  void Setup();
  void Teardown();
  bool IsSetup() const { return !_strategies.empty(); }
  Ref<Camera> CachedCamera() const { return _camera; }

  // --- strategies
  Ref<CombatCameraStrategy> GetStrategy(Key key) const;
  void AddStrategy(CombatCameraStrategy& strategy);  // keeps the first one for each key
  Ref<CombatCameraStrategy> CurrentStrategy() const { return _currentStrategy; }
  Key Mode() const { return _currentStrategy ? _currentStrategy->Key() : Key::None; }
  // Returns the strategy; null if it is missing, or another one is locked.
  Ref<CombatCameraStrategy> SwitchMode(Key mode, const std::any& param = {});
  void LockMode(Key mode);  // only the current one
  void UnlockMode(Key mode);
  bool IsLocked() const { return _lockedMode != Key::None; }

  // --- what was written last
  const CameraPose& CurrentPose() const { return _currentPose; }

  // --- what is written next
  const CameraPose& TargetPose() const { return _targetPose; }
  float TargetFoV() const { return _targetLens.fov; }
  Vec3 TargetPositionOffset() const { return _targetPositionOffset; }
  void SetTargetPose(const CameraPose& pose);
  void SetTargetPositionOffset(Vec3 offset);  // a shake
  void SetTargetPlanes(float nearPlane, float farPlane);
  void SetTargetFoV(float fov);
  void ForceUpdate();  // now, and without the offset

  // A screen that covers the scene has reduced the far plane. Do not write the lens until it is closed.
  void blockLateUpdateForCamera(bool shouldBlock) { _blockLateCamUpdate = shouldBlock; }

  void OnFirstFrame() override;
  void OnLateFrame() override;
  void OnDestroyed() override { Teardown(); }

  // --- used only by tests so far
  void AppendCallbackToNextModeSwitch(Action<> callback) { _nextModeSwitch.push_back(std::move(callback)); }
  float CurrentNearPlane() const { return _currentLens.nearPlane; }
  float CurrentFarPlane() const { return _currentLens.farPlane; }
  float CurrentFoV() const { return _currentLens.fov; }
  float TargetNearPlane() const { return _targetLens.nearPlane; }
  float TargetFarPlane() const { return _targetLens.farPlane; }

 private:
  struct Lens {
    float nearPlane = 0, farPlane = 0, fov = 0;
  };
  void WritePose(Vec3 offset);
  void WriteLens();

  Ref<Camera> _camera;
  std::map<Key, Ref<CombatCameraStrategy>> _strategies;
  Ref<CombatCameraStrategy> _currentStrategy;
  Key _lockedMode = Key::None;
  std::vector<Action<>> _nextModeSwitch;

  CameraPose _currentPose, _targetPose;
  Lens _currentLens, _targetLens;
  Vec3 _targetPositionOffset = Vec3(0);
  bool _isDirty = true, _isCameraDirty = true;
  bool _blockLateCamUpdate = false;
};
