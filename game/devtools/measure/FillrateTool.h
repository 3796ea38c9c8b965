#pragma once

#include <limits>

#include "engine/drawing/Camera.h"
#include "game/devtools/RenderingInstrumentation.h"
#include "game/devtools/measure/Observed.h"

// Beside a camera: has it draw mere shapes, and tells once a second which part of the screen they cover, in
// percent.
class FillrateTool final : public Component, public CameraHooks, public Observed<float> {
 public:
  static void Describe(Type<FillrateTool>& type) { type.Base<Component>(); }
  static inline Ref<FillrateTool> SharedInstance;  // whoever adds one sets it

  float CurrentCoverage() const { return _currCoverage; }
  float MaxCoverage() const { return _maxCoverage; }
  float MinCoverage() const { return _minCoverage; }

  static float CoverageOf(const Image& picture);

  void OnSwitchedOn() override;
  void OnSwitchedOff() override;
  void OnAfterCamera(Camera& camera) override;
  void OnFrame() override;

 private:
  static constexpr float updateGapSecs = 1;

  Ref<Camera> _camera;
  std::optional<RenderingInstrumentation::Waking> _waking;
  float _accumTime = 0;
  std::optional<float> _news;  // told in the next frame: who hears of it may destroy this component
  float _currCoverage = 0;
  float _maxCoverage = std::numeric_limits<float>::lowest(), _minCoverage = std::numeric_limits<float>::max();
};

// Keeps one beside the main camera, and each scene brings another.
class FillrateWatch final : public Component {
 public:
  static void Describe(Type<FillrateWatch>& type) { type.Base<Component>(); }

  void OnFrame() override;
  void OnSwitchedOff() override { Object::Destroy(_tool); }

 private:
  Ref<FillrateTool> _tool;
};
