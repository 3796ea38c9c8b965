#pragma once

#include "game/cellar/Listening.h"
#include "game/system/loading/LoadingScreenUC.h"
#include "game/ui/framework/UIElement.h"

class SmartUITexture;
class SpinnerV3;

// The screen during a change of scene: a picture, some texts on both sides, a hint and the progress of the
// downloads.
class LoadingScreenHub final : public UIElement {
 public:
  static constexpr const char* UIKey = "loading";
  static void Describe(Type<LoadingScreenHub>& type);

  // --- set by the layout
  std::vector<Ref<Label>> leftTexts, rightTexts;  // six each
  Ref<Sprite> leftAffinity, rightAffinity;
  Ref<SpinnerV3> spinner;
  Ref<Object> logoSpinnerPrefab;
  Ref<Object> leftSpinnerAnchor, rightSpinnerAnchor, leftLabelAnchor, rightLabelAnchor;
  Ref<Label> loadingLabel, statusLabel;
  Ref<SmartUITexture> background;

  void OnEnter(int32_t direction, const std::any& param) override;
  using UIElement::OnExit;
  void OnExit(int32_t direction) override;
  void OnFrame() override;

  void ChangeStatusMessage();  // to a hint for the next scene

 private:
  using Screen = LoadingScreenManager::ScreenParams;
  void OnLoadingComplete();
  Routine Leave();
  void ShowTexts(const Screen& screen);
  void ColorSpinner(const Screen& screen);
  void PlaceSpinner(Object& spinnerAnchor, Object& labelAnchor);

  Ref<LoadingScreenUC> _controller;
  std::string _statusMessageContext;
  float _progress = 0;
  Listening _heard;
};
