#pragma once

#include <limits>

#include "engine/drawing/Camera.h"
#include "game/devtools/RenderingInstrumentation.h"
#include "game/devtools/measure/Observed.h"

// Makes a camera draw only plain shapes, and reports once a second which percentage of the screen they cover.
class FillrateTool final : public Component, public CameraHooks, public Observed<float> {
 public:
  static void Describe(Type<FillrateTool>& type) { type.Base<Component>(); }
  static inline Ref<FillrateTool> SharedInstance;  // set by the code that adds one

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
  std::optional<float> _news;  // reported in the next frame, because an observer may destroy this component
  float _currCoverage = 0;
  float _maxCoverage = std::numeric_limits<float>::lowest(), _minCoverage = std::numeric_limits<float>::max();
};

// Adds a FillrateTool to the main camera of each scene.
class FillrateWatch final : public Component {
 public:
  static void Describe(Type<FillrateWatch>& type) { type.Base<Component>(); }

  void OnFrame() override;
  void OnSwitchedOff() override { Object::Destroy(_tool); }

 private:
  Ref<FillrateTool> _tool;
};
