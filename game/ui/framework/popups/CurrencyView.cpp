#include "game/ui/framework/popups/CurrencyView.h"

#include "game/app/OstrelApp.h"
#include "game/profile/Profile.h"

CurrencyView::CurrencyView(std::string type, OnTextUpdated onTextUpdated, std::string characterProtoId)
    : _currencyType(std::move(type)),
      _textUpdatedCB(std::move(onTextUpdated)),
      _characterProtoId(std::move(characterProtoId)) {
  if (const Ref<OstrelApp> app = OstrelApp::Instance())
    _controller = &app->GetProfile().ProfileDataController();
  ForceUpdateView();
}

ProfileDataController::Amounts CurrencyView::GetData() const {
  // later: a hero's ascended talent points, with _characterProtoId
  return _controller ? _controller->GetDataCurrency(_currencyType) : ProfileDataController::Amounts();
}

void CurrencyView::UpdateView(int64_t currencyValue, int64_t currencySoftMaxValue) {
  _textUpdatedCB(currencyValue, currencySoftMaxValue, false);
}

void CurrencyView::ForceUpdateView() {
  const ProfileDataController::Amounts amounts = GetData();
  _textUpdatedCB(amounts.currency, amounts.currencySoftMax, true);
}

void CurrencyView::AttachToController() {
  if (_controller) _controller->AddView(*this);
}

void CurrencyView::DetachFromController() {
  if (_controller) _controller->RemoveView(*this);
}
