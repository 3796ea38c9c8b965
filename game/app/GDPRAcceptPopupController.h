#pragma once

#include "game/ui/framework/tendrils/PopupBehaviour.h"

// Asks for the player's consent to the terms, where the law wants that. The start waits for it, so only the
// server's word that it has noted the consent closes it. The texts in its layout are ids.
class GDPRAcceptPopupController final : public PopupBehaviour {
 public:
  static constexpr std::string_view UIKey = "gdprAccept";
  static void Describe(Type<GDPRAcceptPopupController>& type);

  static void Show();
  void OnCreated() override;
  void OnBack() override {}

  // --- bound to the buttons in the layout
  void OnClick();
  void OnTermsOfServiceClicked();
  void OnPrivacyPolicyClicked();
};
