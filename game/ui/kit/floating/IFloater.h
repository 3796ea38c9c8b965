#pragma once

#include "engine/objects/Object.h"

class Label;

// A text that pops out of somebody, as its animation sees it.
class IFloater {
 public:
  static constexpr std::string_view AnimationCallbackFunction = "OnAnimationEnd";

  // A way to move, which a floater adds to its object by name: "FloatUp" + "Animation".
  class Animation {
   public:
    virtual ~Animation() = default;
    // Begins at once. The container is what moves, grows and fades; the speed divides most of the times.
    virtual void Setup(const Ref<IFloater>& controller, Object& container, float speed) = 0;
  };

  virtual ~IFloater() = default;
  virtual Ref<Label> FloatingLabel() const = 0;
  virtual void OnAnimationEnd() = 0;  // it may go now
};
