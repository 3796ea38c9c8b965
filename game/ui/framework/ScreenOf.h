#pragma once

#include "game/ui/framework/UIElement.h"

// A screen that is always shown with a parameter of one type.
template <class Params, class Base = UIElement>
class ScreenOf : public Base {
 public:
  using Passed = std::conditional_t<std::is_scalar_v<Params>, Params, const Params&>;
  virtual void OnEnter(Passed params) = 0;
  void OnEnter(int32_t /*direction*/, const std::any& param) final {
    OnEnter(Parameter::Require<Params>(param));
  }
};
