#pragma once

#include "engine/drawing/Camera.h"
#include "game/devtools/RenderingInstrumentation.h"
#include "game/devtools/measure/Observed.h"

class Label;

// Makes all cameras draw in green, and reports how green the screen is on average, in percent. Each thing
// that is drawn on a pixel adds a tenth to its green. The result is also shown on the screen. Needs an object
// of its own.
class OverdrawCalculator final : public Component, public CameraHooks, public Observed<float> {
 public:
  enum class ComputeFrequency { FrameBased, TimeBased };  // every frame, or every two seconds

  static void Describe(Type<OverdrawCalculator>& type) { type.Base<Component>(); }

  ComputeFrequency Compute = ComputeFrequency::TimeBased;
  bool isInUIOnlyMode = false;  // leaves out the main camera

  static float OverdrawOf(const Image& picture);

  void OnCreated() override;
  void OnSwitchedOn() override;
  void OnSwitchedOff() override;
  void OnBeforeCamera(Camera& camera) override;
  void OnFrame() override;

 private:
  static constexpr float scoreTimeStep = 2;

  bool IsDue();
  std::vector<Camera*> OtherCameras() const;

  std::optional<RenderingInstrumentation::Waking> _waking;
  Ref<Label> _textLabel;
  float _scoreTimeAccumulator = 0;
  std::optional<float> _news;  // reported in the next frame, because an observer may destroy this component
};
