#pragma once

#include "game/ui/framework/tendrils/PopupBehaviour.h"

class Grid;
class ScrollView;
class UIButton;

// Lets the player choose the emblem of an alliance. However it closes, it passes on the chosen one.
class AllianceEmblemPickerPopupHub final : public PopupBehaviour {
 public:
  static constexpr const char* UIKey = "AllianceEmblemPickerPopup";
  using OnChosen = Action<const std::string&>;

  struct AllianceEmblemPickerPopupData final : IPopupData {
    std::string EmblemName;  // chosen at first; if empty, the first emblem is
    OnChosen OnClose;
  };
  static void Describe(Type<AllianceEmblemPickerPopupHub>& type);
  static void Show(const std::string& emblemName, OnChosen onClose);

  void Setup(const PopupData& data, bool permanent) override;
  void Close() override;
  void OnBack() override;

 private:
  void ShowChoices(const Json::Value& names);
  void OnEmblemClick(const Ref<UIButton>& button, const std::string& name);

  Ref<Object> EmblemTemplate;
  Ref<::Grid> Grid;
  Ref<::ScrollView> ScrollView;

  std::shared_ptr<AllianceEmblemPickerPopupData> _data;
  std::string _currentEmblem;
  Ref<UIButton> _currentEmblemButton;
};
