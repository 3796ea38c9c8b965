#pragma once

#include "game/system/account/ConsentPopup.h"

class Label;
class Toggle;

// Lets the player give and withdraw the two consents. They change only when the server replies.
class GDPROptionsUIController final : public ConsentPopup {
 public:
  static constexpr std::string_view UIKey = "gdprOptions";
  static void Describe(Type<GDPROptionsUIController>& type);

  // --- set by the layout. The server stores the texts that the player agrees to.
  Ref<Toggle> Consent1aToggle, Consent1bToggle;
  Ref<Label> Consent1aToggleOffText, Consent1bToggleOffText, debugInfo;

  static void Show(Args args = {}, PopupImportance importance = PopupImportance::Notification,
                   Action<> onClosed = {});
  void OnEnter(int32_t direction, const std::any& param) override;

  // --- bound to the buttons in the layout
  void OnContinueClicked();
  void OnBackClicked() { Close(); }

 private:
  std::string _country;
};
