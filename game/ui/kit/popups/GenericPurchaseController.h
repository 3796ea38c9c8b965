#pragma once

#include "game/cellar/Listening.h"
#include "game/ui/framework/popups/PopupQuestion.h"

class CurrencyButton;
class Label;

struct GenericPurchaseData final : IPopupData {
  explicit GenericPurchaseData(PopupQuestion asked) : question(std::move(asked)), until(question.until()) {}
  // onOk runs only if the player can pay. onCancel also runs when something has been bought.
  PopupQuestion question;
  int64_t until;  // its value when the question was asked
};

// Asks before something is paid. It stays open until the caller's action closes it. Without an onCancel, it
// closes by itself when the player cancels.
class GenericPurchaseController final : public PopupBehaviour {
 public:
  static constexpr std::string_view UIKey = "genericpurchase";
  static void Describe(Type<GenericPurchaseController>& type);

  static void ShowPopup(PopupQuestion question);

  void SetData(const GenericPurchaseData& shown);
  void HandleOk();
  void HandleCancel();

  void OnEnter(int32_t direction, const std::any& param) override;
  void OnExit(int32_t direction) override;
  void OnBack() override { HandleCancel(); }
  void Setup(const PopupData& shown, bool permanent) override;

 private:
  Ref<Label> title, description, cancelButtonText;
  Ref<CurrencyButton> purchaseButton;
  std::shared_ptr<GenericPurchaseData> data;
  Listening _heard;
};
