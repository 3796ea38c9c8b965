#pragma once

#include "game/ui/framework/UIElement.h"
#include "game/ui/kit/currency/CurrencyView.h"

class CurrencyContainerController;
class Table;

// Tells a counter how much the player has, after every change. If the currency refills, also its limit.
class ProfileDataViewCurrencyElement final : public UIElement {
 public:
  static void Describe(Type<ProfileDataViewCurrencyElement>& type);

  // Both are read only in the first frame.
  std::string CurrencyType;
  std::string CharacterProtoId;  // whose talent points

  void ForceUpdateView();  // without counting

  void OnFirstFrame() override;
  void OnDestroyed() override;

 private:
  void OnTextUpdated(int64_t currencyValue, int64_t currencySoftMaxValue, bool firstSet);
  void OnTextUpdatedWithMaximum(int64_t currencyValue, int64_t currencySoftMaxValue, bool firstSet);

  Ref<CurrencyContainerController> _uiTarget;
  Ref<Table> TableToUpdate;
  std::unique_ptr<CurrencyView> _dataView;
};
