#pragma once

#include "game/ui/framework/popups/PopupQuestion.h"

class Grid;
class Label;
class Widget;

struct GenericConfirmData final : IPopupData {
  explicit GenericConfirmData(PopupQuestion asked) : question(std::move(asked)) {}
  PopupQuestion question;
};

// A title, a text and up to three buttons. All features use this instead of dialogs of their own. It stays
// open until the caller's action closes it, usually with PopupManager::ClosePopup.
class GenericConfirmController final : public PopupBehaviour {
 public:
  static constexpr std::string_view UIKey = "genericconfirmation";
  static constexpr std::string_view ErrorUIKey = "genericerror";
  static void Describe(Type<GenericConfirmController>& type);

  // Both return the pop-up's id.
  static std::string ShowPopup(PopupQuestion question);
  static std::string AskToSkip(PopupQuestion::Answer skip, Action<> onClosed = {});  // a cutscene
  static std::string ShowErrorPopup(PopupQuestion question);                         // on the errors' layer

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
