#include "game/tutorial/BrimmelLogoController.h"

#include "engine/toolkit/Tweens.h"

static const Json::Registered<BrimmelLogoController> registered;

void BrimmelLogoController::Describe(Type<BrimmelLogoController>& type) {
  type.Base<UIElement>();
  JSON_FIELDS(BrimmelLogoController, logoRoot, backgroundFade);
}

void BrimmelLogoController::OnCreated() {
  backgroundFade->SetActive(false);
}

void BrimmelLogoController::OnEnter(int32_t, const std::any& param) {
  const auto shown = Parameter::Require<std::shared_ptr<Param>>(param);
  Start(WaitAndFade(shown));
  shown->onInstantiated();
}

Routine BrimmelLogoController::WaitAndFade(std::shared_ptr<Param> param) {
  logoRoot->SetAlpha(1);
  backgroundFade->SetActive(param->withFadedBackground);
  co_await Seconds(param->waitDuration);
  TweenAlpha::Begin(logoRoot->Owner(), param->fadeOutDuration, 0).onFinished.AddOnce(param->onFinished);
}

void BrimmelLogoController::OnExit(int32_t) {
  StopAllRoutines();
  logoRoot->SetAlpha(0);
}
