#include "game/system/loading/LoadingScreenHub.h"

#include "engine/toolkit/Label.h"
#include "engine/toolkit/Sprite.h"
#include "game/cellar/LocalizationManager.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/ColorManager.h"
#include "game/system/loading/SuggestionsManager.h"
#include "game/ui/kit/icons/SmartUITexture.h"
#include "game/ui/kit/widgets/SpinnerV3.h"

namespace {

const Json::Registered<LoadingScreenHub> registered;

constexpr float logoScale = 0.6f;
constexpr int32_t logoDepths = 100;  // directly above the background

void HangOn(Object& anchor, Object& object) {
  object.SetParent(&anchor);
  object.ResetLocalPlace();
}

}  // namespace

void LoadingScreenHub::Describe(Type<LoadingScreenHub>& type) {
  type.Base<UIElement>();
  type.Field("leftTexts", &LoadingScreenHub::leftTexts);
  type.Field("rightTexts", &LoadingScreenHub::rightTexts);
  type.Field("leftAffinity", &LoadingScreenHub::leftAffinity);
  type.Field("rightAffinity", &LoadingScreenHub::rightAffinity);
  type.Field("spinner", &LoadingScreenHub::spinner);
  type.Field("logoSpinnerPrefab", &LoadingScreenHub::logoSpinnerPrefab);
  type.Field("leftSpinnerAnchor", &LoadingScreenHub::leftSpinnerAnchor);
  type.Field("rightSpinnerAnchor", &LoadingScreenHub::rightSpinnerAnchor);
  type.Field("leftLabelAnchor", &LoadingScreenHub::leftLabelAnchor);
  type.Field("rightLabelAnchor", &LoadingScreenHub::rightLabelAnchor);
  type.Field("loadingLabel", &LoadingScreenHub::loadingLabel);
  type.Field("statusLabel", &LoadingScreenHub::statusLabel);
  type.Field("background", &LoadingScreenHub::background);
}

void LoadingScreenHub::OnEnter(int32_t, const std::any& param) {
  const auto params = Parameter::Record<LoadingScreenUC::LoadingScreenParams>(param);
  if (!params) return;
  _controller = params->screenController;
  _statusMessageContext = params->statusMessageContext;

  const Screen& screen = params->loadingManagerParams;
  ShowTexts(screen);
  ColorSpinner(screen);
  if (screen.SpinnerPos == "Left" || screen.SpinnerPos.empty())
    PlaceSpinner(*leftSpinnerAnchor, *leftLabelAnchor);
  if (screen.SpinnerPos == "Right") PlaceSpinner(*rightSpinnerAnchor, *rightLabelAnchor);
  statusLabel->Owner().SetActive(screen.ShowRotatingHints);
  background->EnableVisibilityChecks = false;  // because none of its corners is on the screen
  background->SetTextureName(screen.ImageAssetName);
  ChangeStatusMessage();

  if (_controller) _controller->OnLoadingScreenClosed();
  EventManager& events = App().GetEventManager();
  _heard.On(events, LoadingScreenUC::LoadingComplete, {this, &LoadingScreenHub::OnLoadingComplete});
  _heard.On(events, LoadingScreenUC::ChangeLoadingProgressValue,
            {this, [this](float progress) { _progress = progress; }});
}

void LoadingScreenHub::ShowTexts(const Screen& screen) {
  const LocalizationManager& texts = App().GetLocalizationManager();
  for (size_t line = 0; line < screen.LeftText.size(); ++line) {
    Screen::SetLabel(texts, *leftTexts.at(line), screen.LeftText[line]);
    Screen::SetLabel(texts, *rightTexts.at(line), screen.RightText[line]);
  }
  Screen::SetSprite(*leftAffinity, screen.LeftAffinity);
  Screen::SetSprite(*rightAffinity, screen.RightAffinity);
}

void LoadingScreenHub::ColorSpinner(const Screen& screen) {
  const auto take = [this](size_t place, const std::string& name) {
    const auto color = name.empty() ? nullptr : App().GetColorManager().GetColorByName(name);
    if (color) spinner->Colors.at(place) = color->MainColor;
  };
  take(0, screen.SpinnerColor1);
  take(1, screen.SpinnerColor2);
}

void LoadingScreenHub::PlaceSpinner(Object& spinnerAnchor, Object& labelAnchor) {
  HangOn(spinnerAnchor, spinner->Owner());
  HangOn(labelAnchor, loadingLabel->Owner());
  const Ref<Object> logo = Object::Copy(*logoSpinnerPrefab, &spinnerAnchor);
  logo->ResetLocalPlace();
  logo->SetLocalScale(Vec3(logoScale));
  for (const Ref<Widget>& widget : logo->GetAllInTree<Widget>(true))
    widget->SetDepth(background->Depth() + std::clamp(widget->Depth() + 1, 1, logoDepths));
}

void LoadingScreenHub::ChangeStatusMessage() {
  if (!App().GetLocalizationManager().TextIsLoaded()) return;
  statusLabel->SetText(App().GetSuggestionsManager().GetRandomSuggestion(_statusMessageContext));
}

void LoadingScreenHub::OnFrame() {
  if (!IsEntered()) return;
  const auto percent = static_cast<int32_t>(_progress * 100);
  loadingLabel->SetText(percent < 1 ? "" : T("tf_spinner_loading", {{"pct", std::to_string(percent)}}));
}

void LoadingScreenHub::OnLoadingComplete() {
  if (_controller) _controller->OnLoadingScreenOpen();
  Start(Leave());
}

// Waits until the new scene was drawn once. This can take a while, and the scene is black until then.
Routine LoadingScreenHub::Leave() {
  co_await NextFrame();
  co_await NextFrame();
  Close();
}

void LoadingScreenHub::OnExit(int32_t) {
  _heard.End();
  _controller = nullptr;
}
