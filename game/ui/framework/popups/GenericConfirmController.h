#pragma once

#include "game/ui/framework/tendrils/PopupBehaviour.h"

class Grid;
class Label;
class Widget;

struct GenericConfirmData final : IPopupData {
  using Callback = Action<PopupBehaviour&>;

  GenericConfirmData(std::string title, std::string description, Callback okButtonCallback,
                     std::string okButtonText = "", Callback cancelButtonCallback = {},
                     std::string cancelButtonText = "", bool xButtonEnabled = true,
                     bool cancelButtonEnabled = true, bool displaceZ = false)
      : Title(std::move(title)),
        Description(std::move(description)),
        OkButtonCallback(std::move(okButtonCallback)),
        OkButtonText(std::move(okButtonText)),
        CancelButtonCallback(std::move(cancelButtonCallback)),
        CancelButtonText(std::move(cancelButtonText)),
        XButtonEnabled(xButtonEnabled),
        CancelButtonEnabled(cancelButtonEnabled),
        DisplaceZ(displaceZ) {}

  std::string Title, Description;
  Callback OkButtonCallback;
  std::string OkButtonText;       // "" keeps the layout's own caption, as below
  Callback CancelButtonCallback;  // if none is given, the OK button's runs
  std::string CancelButtonText;
  bool XButtonEnabled, CancelButtonEnabled;
  bool DisplaceZ;  // in front of what lies on the same layer
};

// A title, a text and up to three buttons: what every feature shows in place of a dialog of its own. It stays
// open until the caller's action closes it, mostly with PopupManager::ClosePopup.
class GenericConfirmController final : public PopupBehaviour {
 public:
  static constexpr std::string_view UIKey = "genericconfirmation";
  static constexpr std::string_view ErrorUIKey = "genericerror";
  using Callback = GenericConfirmData::Callback;
  static void Describe(Type<GenericConfirmController>& type);

  // Both return the pop-up's id.
  static std::string ShowPopup(const std::string& title, const std::string& description,
                               Callback okButtonCallback, const std::string& okButtonText = "",
                               Callback cancelButtonCallback = {}, const std::string& cancelButtonText = "",
                               bool xButtonEnabled = true, LayerIndex layer = UILayerEnums::ConfirmationLayer,
                               bool cancelButtonEnabled = true,
                               PopupImportance importance = PopupImportance::Normal, Action<> onClosed = {},
                               bool displaceZ = false, const std::string& uiGroupIdentifier = "");
  static std::string ShowErrorPopup(const std::string& title, const std::string& description,
                                    Callback okButtonCallback, const std::string& okButtonText = "",
                                    Callback cancelButtonCallback = {},
                                    const std::string& cancelButtonText = "",
                                    PopupImportance importance = PopupImportance::Error,
                                    Action<> onClosed = {}, const std::string& uiGroupIdentifier = "");

  void SetData(const GenericConfirmData& shown);
  void HandleOk();
  void HandleCancel();

  using PopupBehaviour::OnEnterWithLayer;
  void OnEnterWithLayer(int32_t direction, const std::any& param, int32_t layerIndex) override;
  void OnBack() override { HandleCancel(); }
  void Setup(const PopupData& shown, bool permanent) override;

 private:
  Ref<Label> title, description, okButtonText, cancelButtonText;
  Ref<Widget> popupXButton, okButton, cancelButton;
  Ref<Grid> buttonGrid;
  std::shared_ptr<GenericConfirmData> data;
};
