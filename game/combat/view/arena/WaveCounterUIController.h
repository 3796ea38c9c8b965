#pragma once

#include "game/ui/framework/ScreenOf.h"

class Label;
class Widget;

struct WaveCounterUIControllerParams {
  int32_t waveNumber = 0;  // from 0
  int32_t totalWaves = 0;
  Action<> onDoneCallback = {};
  bool showFight = true;
};

// Announces a wave and, before the first one, the fight. It closes by itself.
class WaveCounterUIController final : public ScreenOf<std::shared_ptr<WaveCounterUIControllerParams>> {
 public:
  static constexpr const char* UIKey = "wavecounterui";
  static void Describe(Type<WaveCounterUIController>& type);

  static void Show(WaveCounterUIControllerParams params);
  static std::string TextOf(int32_t waveNumber, int32_t totalWaves);

  void OnEnter(const std::shared_ptr<WaveCounterUIControllerParams>& params) override;
  void OnBack() override {}  // the battle waits until it ends

 private:
  Routine Animate(WaveCounterUIControllerParams params);
  Routine SlideIn();
  Routine CallToFight();
  Routine SlideOut();

  Ref<Label> waveLabel, fightLabel, fightLabelAnimated;
  Ref<Widget> lineTexture, band;
  float labelZoomInDuration = 0.2f, labelResumeFadeIn = 0.1f, barFadeIn = 0.4f, afterBarPause = 1;
  float fightAnimateDuration = 0.4f, afterFightPause = 2, animateOutDuration = 0.5f;
};
