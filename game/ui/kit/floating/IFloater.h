#pragma once

#include "engine/objects/Object.h"

class Label;

// A text that pops out of a fighter, as its animation sees it.
class IFloater {
 public:
  static constexpr std::string_view AnimationCallbackFunction = "OnAnimationEnd";

  // A way to move. The floater adds it to its object by name: "FloatUp" + "Animation".
  class Animation {
   public:
    virtual ~Animation() = default;
    // Begins at once. The container moves, grows and fades. Most of the times are divided by the speed.
    virtual void Setup(const Ref<IFloater>& controller, Object& container, float speed) = 0;
  };

  virtual ~IFloater() = default;
  virtual Ref<Label> FloatingLabel() const = 0;
  virtual void OnAnimationEnd() = 0;  // the floater may destroy itself now
};
