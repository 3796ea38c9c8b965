#pragma once

#include "engine/toolkit/Tween.h"
#include "engine/toolkit/Widget.h"
#include "game/ui/framework/UIElement.h"

// Covers the whole screen with a color, and clears it again.
class FadeToColorController final : public UIElement {
 public:
  static constexpr float STANDARD_FADE_DURATION = 0.1f;
  static void Describe(Type<FadeToColorController>& type);

  Ref<Widget> FadeOverlay;

  // With a duration of 0 or less, the fade ends at once, and the callback runs before the call returns.
  void FadeOut(Color color, float time, Action<> onComplete);
  void FadeIn(Color color, float time, Action<> onComplete);
  void AddCallbackOnFadeComplete(Action<> callback);  // runs at once when nothing fades

  bool IsFadedOut() const { return _fadedOut; }
  bool IsFadedIn() const { return !_fadedOut; }
  bool IsFading() const { return _currentTween != nullptr; }

 private:
  void Begin(bool fadeOut, float time, Color color, Action<> onComplete);
  void ExecuteCallbacks();
  void OnFadeEnded();

  Ref<Tween> _currentTween;
  std::vector<Action<>> _callbacks;
  bool _fadedOut = false;
};
