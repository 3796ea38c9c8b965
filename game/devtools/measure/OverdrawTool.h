#pragma once

#include "engine/drawing/Camera.h"

// Beside a camera: has it draw everything in one thin color, that adds up where things lie over each other.
class OverdrawTool final : public Component, public CameraHooks {
 public:
  enum class Mode { UIONLY, BOTHUIANDWORLD };  // green, which counts, and red, which does not

  static void Describe(Type<OverdrawTool>& type) { type.Base<Component>(); }

  Mode ToolMode = Mode::UIONLY;

  // To those that have none yet.
  static void AttachToCameras(const std::vector<Camera*>& cameras,
                              const std::function<bool(const Camera&)>& excludeCond = nullptr);
  static void RemoveFromCameras(const std::vector<Camera*>& cameras);

  void OnSwitchedOn() override;
  void OnSwitchedOff() override;
  void OnBeforeCamera(Camera& camera) override;

 private:
  Ref<Camera> _camera;
};
