#pragma once

#include "game/system/account/ConsentPopup.h"

class Label;

// Asks for the player's consent to the terms, where the law wants that. The start waits for it, so only the
// server's word that it has noted the consent closes it.
class GDPRAcceptPopupController final : public ConsentPopup {
 public:
  static constexpr std::string_view UIKey = "gdprAccept";
  static void Describe(Type<GDPRAcceptPopupController>& type);

  static inline Action<> onAccepted;  // once the server has noted it

  static void Show(Args args = {}, PopupImportance importance = PopupImportance::Normal,
                   Action<> onClosed = {});
  void OnCreated() override;
  void OnBack() override {}

  // --- bound to the buttons in the layout
  void OnClick() { Accept(Guid); }
  void OnTermsOfServiceClicked();
  void OnPrivacyPolicyClicked();

 private:
  static void Accept(const std::string& popupGuid);

  Ref<Label> _gdprFtueWarningLabel;  // the layout gives it the id of a text with {0} and {1}
};
