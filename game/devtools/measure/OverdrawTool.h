#pragma once

#include "engine/drawing/Camera.h"

// Makes a camera draw everything in one faint color, which adds up where things overlap.
class OverdrawTool final : public Component, public CameraHooks {
 public:
  enum class Mode { UIONLY, BOTHUIANDWORLD };  // green, which counts, or red, which does not

  static void Describe(Type<OverdrawTool>& type) { type.Base<Component>(); }

  Mode ToolMode = Mode::UIONLY;

  // Skips cameras that have one already.
  static void AttachToCameras(const std::vector<Camera*>& cameras,
                              const std::function<bool(const Camera&)>& excludeCond = nullptr);
  static void RemoveFromCameras(const std::vector<Camera*>& cameras);

  void OnSwitchedOn() override;
  void OnSwitchedOff() override;
  void OnBeforeCamera(Camera& camera) override;

 private:
  Ref<Camera> _camera;
};
