#include "game/ui/framework/UITransition.h"

#include "engine/toolkit/TweenWait.h"
#include "game/common/OstrelApp.h"
#include "game/ui/framework/popups/FadeToColorController.h"

void FadeTransition::TransitionOut(Action<> onComplete) const {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  const Ref<FadeToColorController> fade = app ? app->GetFullscreenFadeToColor() : nullptr;
  if (!fade) return onComplete();
  fade->FadeOut(_color, _outDuration, std::move(onComplete));
}

void FadeTransition::TransitionIn(Action<> onComplete) const {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  const Ref<FadeToColorController> fade = app ? app->GetFullscreenFadeToColor() : nullptr;
  if (!fade) return onComplete();
  const Action<> fadeIn(fade.Get(), [fade, duration = _inDuration, color = _color, onComplete] {
    fade->FadeIn(color, duration, onComplete);
  });
  TweenWait::Begin(fade->Owner(), _pause).onFinished.AddOnce(fadeIn);
}

const UITransition* UITransitionManager::GetTransition(Transition transition) {
  constexpr float standardFade = FadeToColorController::STANDARD_FADE_DURATION;
  static const FadeTransition viaBlack({0, 0, 0, 1}, 0.1f, standardFade, 0.08f);
  static const FadeTransition viaBlackLong({0, 0, 0, 1}, 0.3f, standardFade, 0.08f);
  static const FadeTransition viaBlackLongIn({0, 0, 0, 1}, 0.1f, 0.4f, 1.0f);
  switch (transition) {
    case Transition::FadeOutInViaBlack:
      return &viaBlack;
    case Transition::FadeOutInViaBlackLong:
      return &viaBlackLong;
    case Transition::FadeOutInViaBlackLongIn:
      return &viaBlackLongIn;
    default:
      return nullptr;
  }
}
