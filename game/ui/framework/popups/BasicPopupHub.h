#pragma once

#include "game/ui/framework/tendrils/PopupBehaviour.h"

class Grid;
class Label;
class ScrollView;

struct BasicPopupData : IPopupData {
  std::string title, content, buttonLabel;
  Action<PopupBehaviour&> onClickButton;  // without it there is no such button
  bool hideCloseButton = false;
  bool showXButton = true;
  float displaceZ = 0;
  bool showUserId = false;  // for players who write to the support

  std::string ToString() const;
};

// A title and a text of any length.
class BasicPopupHub final : public PopupBehaviour {
 public:
  static constexpr std::string_view UIKey = "popup.ui.basic";
  static void Describe(Type<BasicPopupHub>& type);

  void OnClickButton();

  void OnEnterWithLayer(int32_t direction, const std::any& param, int32_t layerIndex) override;
  void Setup(const PopupData& shown, bool permanent) override;

 private:
  void ShowContent(const std::string& text);

  Ref<Label> title, content, buttonLabel, userId;
  Ref<Object> buttonRoot, closeButton, xButton;
  Ref<ScrollView> scrollview;
  Ref<Grid> grid;
  std::shared_ptr<BasicPopupData> data;
};
