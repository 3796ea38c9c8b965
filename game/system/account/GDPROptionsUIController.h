#pragma once

#include "game/system/account/ConsentPopup.h"

class Label;
class Toggle;

// Lets the player give and take back the two consents. They change only by the server's reply.
class GDPROptionsUIController final : public ConsentPopup {
 public:
  static constexpr std::string_view UIKey = "gdprOptions";
  static void Describe(Type<GDPROptionsUIController>& type);

  // --- set by the layout. The texts are what the player consents to; the server keeps them.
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
