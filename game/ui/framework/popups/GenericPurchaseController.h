#pragma once

#include "game/cellar/Event.h"
#include "game/data/records/Currency.h"
#include "game/ui/framework/tendrils/PopupBehaviour.h"

class CurrencyButton;
class Label;

struct GenericPurchaseData final : IPopupData {
  using Callback = Action<PopupBehaviour&>;

  std::string Title, Description;
  std::string AnalyticsInfo;
  std::vector<Currency> Cost;
  Callback OkButtonCallback;         // only when the player can pay
  std::string OkButtonText;          // "" keeps the layout's own caption
  Callback CancelButtonCallback;     // also when something has been bought meanwhile
  std::string CancelButtonText;      // "" says "Cancel"
  std::string IAPOverrideString;     // a price in real money, shown in place of the cost
  int32_t OverrideAmountToUse = -1;  // counts in place of what the player has
};

// Asks before something is paid. It stays open until the caller's action closes it.
class GenericPurchaseController final : public PopupBehaviour, public IEventListener {
 public:
  static constexpr std::string_view UIKey = "genericpurchase";
  using Callback = GenericPurchaseData::Callback;
  static void Describe(Type<GenericPurchaseController>& type);

  static void ShowPopup(const std::string& title, const std::string& description,
                        const std::string& analyticsInfo, std::vector<Currency> cost,
                        Callback okButtonCallback, const std::string& okButtonText = "",
                        Callback cancelButtonCallback = {}, const std::string& cancelButtonText = "",
                        const std::string& iapOverrideString = "", int32_t overrideAmountToUse = -1,
                        Action<> onClosed = {}, PopupImportance importance = PopupImportance::Normal);

  void SetData(const GenericPurchaseData& shown);
  void HandleOk();
  void HandleCancel();

  void OnEnter(int32_t direction, const std::any& param) override;
  void OnExit(int32_t direction) override;
  void OnBack() override { HandleCancel(); }
  void Setup(const PopupData& shown, bool permanent) override;
  bool HandleEvent(const IEvent& event) override;

 private:
  Ref<Label> title, description, cancelButtonText;
  Ref<CurrencyButton> purchaseButton;
  std::shared_ptr<GenericPurchaseData> data;
};
