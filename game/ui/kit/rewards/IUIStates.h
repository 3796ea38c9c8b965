#pragma once

#include "engine/base/Action.h"

// For everything that can appear with an animation: a screen of rewards, or one reward on it.
class IUIStates {
 public:
  virtual ~IUIStates() = default;
  // A screen calls back when it has been shown; a single reward never does.
  virtual void SetVisible(bool visible, Action<> callback = {}, bool immediate = false) = 0;
};
