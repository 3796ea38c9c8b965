#pragma once

#include "game/system/account/ConsentPopup.h"

class Label;

// Asks the player to accept the terms, if the law requires it. The start of the game waits for this, so the
// pop-up closes only after the server has stored the consent.
class GDPRAcceptPopupController final : public ConsentPopup {
 public:
  static constexpr std::string_view UIKey = "gdprAccept";
  static void Describe(Type<GDPRAcceptPopupController>& type);

  static inline Action<> onAccepted;  // after the server has stored it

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

  Ref<Label> _gdprFtueWarningLabel;  // its text, which the layout sets, contains {0} and {1}
};
