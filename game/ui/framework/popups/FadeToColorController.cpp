#include "game/ui/framework/popups/FadeToColorController.h"

#include "engine/toolkit/Tweens.h"

static const Json::Registered<FadeToColorController> registered;

void FadeToColorController::Describe(Type<FadeToColorController>& type) {
  type.Base<UIElement>();
  type.Field("FadeOverlay", &FadeToColorController::FadeOverlay);
}

void FadeToColorController::FadeOut(Color color, float time, Action<> onComplete) {
  Begin(true, time, color, std::move(onComplete));
}

void FadeToColorController::FadeIn(Color color, float time, Action<> onComplete) {
  Begin(false, time, color, std::move(onComplete));
}

void FadeToColorController::AddCallbackOnFadeComplete(Action<> callback) {
  if (!IsFading()) return callback();
  _callbacks.push_back(std::move(callback));
}

void FadeToColorController::Begin(bool fadeOut, float time, Color color, Action<> onComplete) {
  const Action<> onEnded(this, &FadeToColorController::OnFadeEnded);
  // A screen that is still appearing darkens from where it is. Otherwise it would flash up first.
  const float dark = _currentTween ? FadeOverlay->Alpha() : 0;
  if (_currentTween) {
    // The new fade replaces the current one, so the callbacks that wait for that one run now.
    _currentTween->onFinished.Remove(onEnded);
    ExecuteCallbacks();
  }
  _callbacks.push_back(std::move(onComplete));
  FadeOverlay->Owner().SetActive(true);
  color.a = fadeOut ? dark : 1;
  FadeOverlay->SetTint(color);
  if (std::exchange(_fadedOut, fadeOut) == fadeOut) return OnFadeEnded();

  TweenAlpha& tween = TweenAlpha::Begin(FadeOverlay->Owner(), time, fadeOut ? 1.0f : 0.0f);
  if (time <= 0) return OnFadeEnded();
  _currentTween = &tween;
  tween.onFinished.AddOnce(onEnded);
}

void FadeToColorController::OnFadeEnded() {
  // A clear overlay draws nothing and takes no touches.
  if (!_fadedOut) FadeOverlay->Owner().SetActive(false);
  ExecuteCallbacks();
}

void FadeToColorController::ExecuteCallbacks() {
  _currentTween = nullptr;
  const std::vector<Action<>> callbacks = std::exchange(_callbacks, {});
  for (const Action<>& callback : callbacks) callback();
}
