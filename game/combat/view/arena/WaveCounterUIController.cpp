#include "game/combat/view/arena/WaveCounterUIController.h"

#include "engine/toolkit/Label.h"
#include "engine/toolkit/Tweens.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/UISoundManager.h"

namespace {

const Json::Registered<WaveCounterUIController> registered;

constexpr Vec3 offScreen{1000, 0, 0};

void Slide(Object& object, Vec3 by, float seconds, TweenMethod method) {
  TweenPosition::Begin(object, seconds, object.LocalPosition() + by).method = method;
}

}  // namespace

void WaveCounterUIController::Describe(Type<WaveCounterUIController>& type) {
  type.Base<UIElement>();
  JSON_FIELDS(WaveCounterUIController, waveLabel, fightLabel, fightLabelAnimated, lineTexture, band,
              labelZoomInDuration, labelResumeFadeIn, barFadeIn, afterBarPause, fightAnimateDuration,
              afterFightPause, animateOutDuration);
}

void WaveCounterUIController::Show(WaveCounterUIControllerParams params) {
  App().GetUIManager().Show(UIKey, std::make_shared<WaveCounterUIControllerParams>(std::move(params)),
                            static_cast<int32_t>(UIGroupStack::ShowFlag::Overlay),
                            UILayerEnums::DefaultScreenOverlayLayer);
}

std::string WaveCounterUIController::TextOf(int32_t waveNumber, int32_t totalWaves) {
  return T("tf_wave_counter",
           {{"wave", std::to_string(waveNumber + 1)}, {"numWaves", std::to_string(totalWaves)}});
}

void WaveCounterUIController::OnEnter(const std::shared_ptr<WaveCounterUIControllerParams>& params) {
  Start(Animate(*params));
}

Routine WaveCounterUIController::Animate(WaveCounterUIControllerParams params) {
  waveLabel->SetText(TextOf(params.waveNumber, params.totalWaves));
  co_await SlideIn();
  if (params.showFight) co_await CallToFight();
  co_await Seconds(afterFightPause);
  co_await SlideOut();
  params.onDoneCallback();
  Close();  // going back instead would close a pop-up that has opened meanwhile
}

Routine WaveCounterUIController::SlideIn() {
  Object& wave = waveLabel->Owner();
  wave.SetLocalPosition(wave.LocalPosition() + offScreen);
  waveLabel->SetAlpha(0.7f);
  Slide(wave, -offScreen, labelZoomInDuration, TweenMethod::CubicOut);
  TweenAlpha::Begin(band->Owner(), labelZoomInDuration, 1);
  UISoundManager::Play("WaveArrives");
  co_await Seconds(labelZoomInDuration);
  TweenAlpha::Begin(wave, labelResumeFadeIn, 1);
  co_await Seconds(labelResumeFadeIn);
}

Routine WaveCounterUIController::CallToFight() {
  TweenAlpha::Begin(lineTexture->Owner(), barFadeIn, 1);
  co_await Seconds(barFadeIn + afterBarPause);
  fightLabel->SetAlpha(1);
  fightLabelAnimated->SetAlpha(1);
  TweenAlpha::Begin(fightLabelAnimated->Owner(), fightAnimateDuration, 0);
  TweenScale::Begin(fightLabelAnimated->Owner(), fightAnimateDuration, Vec3(3));
  UISoundManager::Play("BattleConfirm");
  co_await Seconds(fightAnimateDuration);
}

Routine WaveCounterUIController::SlideOut() {
  Slide(waveLabel->Owner(), -offScreen, animateOutDuration, TweenMethod::CubicIn);
  Slide(fightLabel->Owner(), offScreen, animateOutDuration, TweenMethod::CubicIn);
  TweenAlpha::Begin(lineTexture->Owner(), barFadeIn, 0);
  TweenAlpha::Begin(band->Owner(), animateOutDuration, 0);
  co_await Seconds(animateOutDuration);
}
