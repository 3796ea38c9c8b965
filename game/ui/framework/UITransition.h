#pragma once

#include "engine/base/Math.h"
#include "game/cellar/SingleUseCallback.h"
#include "json/Enum.h"

// Hides the display while one screen replaces another, and then shows it again.
class UITransition {
 public:
  virtual ~UITransition() = default;
  virtual void TransitionOut(Action<> onComplete) const = 0;
  virtual void TransitionIn(Action<> onComplete) const = 0;
};

class FadeTransition final : public UITransition {
 public:
  FadeTransition(Color color, float outDuration, float inDuration, float midpointPauseDuration)
      : _color(color), _outDuration(outDuration), _inDuration(inDuration), _pause(midpointPauseDuration) {}
  void TransitionOut(Action<> onComplete) const override;
  void TransitionIn(Action<> onComplete) const override;

 private:
  Color _color;
  float _outDuration, _inDuration, _pause;
};

class UITransitionManager {
 public:
  JSON_MEMBER_ENUM(Transition, None, FadeOutInViaBlack, FadeOutInViaBlackLong, FadeOutInViaBlackLongIn);

  // Null for None, and for anything that is no transition.
  static const UITransition* GetTransition(Transition transition);
  static const UITransition* FadeOutInViaBlack() { return GetTransition(Transition::FadeOutInViaBlack); }
  static const UITransition* FadeOutInViaBlackLong() {
    return GetTransition(Transition::FadeOutInViaBlackLong);
  }
  static const UITransition* FadeOutInViaBlackLongIn() {
    return GetTransition(Transition::FadeOutInViaBlackLongIn);
  }
};
