#include "game/ui/kit/currency/ProfileDataViewCurrencyElement.h"

#include "engine/toolkit/Grid.h"
#include "game/common/OstrelApp.h"
#include "game/profile/CurrencyRechargeManager.h"
#include "game/ui/kit/currency/CurrencyContainerController.h"

static const Json::Registered<ProfileDataViewCurrencyElement> registered;

namespace {

bool HasMaximum(const std::string& currency) {
  if (currency == Currency::Stamina || currency == Currency::Energy) return true;
  const Ref<OstrelApp> app = OstrelApp::Instance();
  return app && app->GetCurrencyRechargeManager().GetRechargeLimitForCurrencyType(currency) !=
                    Currency::NO_CAP_VALUE;
}

}  // namespace

void ProfileDataViewCurrencyElement::Describe(Type<ProfileDataViewCurrencyElement>& type) {
  type.Base<UIElement>();
  JSON_FIELDS(ProfileDataViewCurrencyElement, _uiTarget, TableToUpdate, CurrencyType, CharacterProtoId);
}

void ProfileDataViewCurrencyElement::OnFirstFrame() {
  using Self = ProfileDataViewCurrencyElement;
  const bool hasMaximum = HasMaximum(CurrencyType);
  const CurrencyView::OnTextUpdated updated(
      this, hasMaximum ? &Self::OnTextUpdatedWithMaximum : &Self::OnTextUpdated);
  _dataView = std::make_unique<CurrencyView>(CurrencyType, updated, hasMaximum ? "" : CharacterProtoId);
  _dataView->AttachToController();
}

void ProfileDataViewCurrencyElement::ForceUpdateView() {
  if (_dataView) _dataView->ForceUpdateView();
}

void ProfileDataViewCurrencyElement::OnTextUpdated(int64_t currencyValue, int64_t, bool firstSet) {
  OnTextUpdatedWithMaximum(currencyValue, 0, firstSet);
}

void ProfileDataViewCurrencyElement::OnTextUpdatedWithMaximum(int64_t currencyValue,
                                                              int64_t currencySoftMaxValue, bool firstSet) {
  _uiTarget->SetAmountWithMax(currencyValue, currencySoftMaxValue, firstSet);
  if (TableToUpdate) TableToUpdate->Reposition();
}

void ProfileDataViewCurrencyElement::OnDestroyed() {
  UIElement::OnDestroyed();
  _dataView = nullptr;
}
