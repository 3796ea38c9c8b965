#pragma once

#include "engine/drawing/Camera.h"
#include "game/devtools/RenderingInstrumentation.h"
#include "game/devtools/measure/Observed.h"

class Label;

// On an object of its own: has all cameras draw in green what they draw, and tells how green the screen is on
// average, in percent; a tenth of a pixel's green is one thing drawn there. While it is on it also says so on
// the screen.
class OverdrawCalculator final : public Component, public CameraHooks, public Observed<float> {
 public:
  enum class ComputeFrequency { FrameBased, TimeBased };  // every frame, or every two seconds

  static void Describe(Type<OverdrawCalculator>& type) { type.Base<Component>(); }

  ComputeFrequency Compute = ComputeFrequency::TimeBased;
  bool isInUIOnlyMode = false;  // the main camera's share does not count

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
  std::optional<float> _news;  // told in the next frame: who hears of it may destroy this component
};
