#pragma once

#include "engine/toolkit/Widget.h"
#include "game/ui/framework/UIElement.h"

// Shows the game's name for a while, and then fades out.
class BrimmelLogoController final : public UIElement {
 public:
  static constexpr const char* UIKey = "brimmelLogo";
  static void Describe(Type<BrimmelLogoController>& type);

  // The screen's parameter, as a shared pointer.
  struct Param {
    float waitDuration = 7, fadeOutDuration = 0.4f;  // in seconds
    bool withFadedBackground = true;
    Action<> onInstantiated, onFinished;
  };

  void OnCreated() override;
  using UIElement::OnExit;
  void OnEnter(int32_t direction, const std::any& param) override;
  void OnExit(int32_t direction) override;

 private:
  Routine WaitAndFade(std::shared_ptr<Param> param);

  Ref<Widget> logoRoot;
  Ref<Object> backgroundFade;
};
