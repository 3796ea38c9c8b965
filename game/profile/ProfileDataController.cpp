#include "game/profile/ProfileDataController.h"

#include "game/profile/Profile.h"
#include "game/shell/BaseApp.h"

void ProfileDataController::SetUp(BaseApp& app) {
  _app = &app;
  _tickCurrencyTaskId = app.AddTask({this, &ProfileDataController::TickCurrency}, 1, true);
}

void ProfileDataController::Teardown() {
  if (_app) _app->CancelTask(_tickCurrencyTaskId);
  _app = nullptr;
  _dataReady = _pauseCurrencyUpdate = false;
  _lastKnownCurrencyValues.clear();
  _views.clear();
}

void ProfileDataController::UpdateData() {
  if (_dataReady) return;
  for (const std::string& currency : Currency::AllCurrencies()) {
    _lastKnownCurrencyValues[currency] = _profile.GetCurrency(currency);
  }
  _dataReady = true;
}

ProfileDataController::Amounts ProfileDataController::GetDataCurrency(std::string_view currency) const {
  if (!_dataReady) return {};
  return {_profile.GetCurrency(currency), _profile.GetCurrencySoftMax(currency)};
}

void ProfileDataController::TickCurrency() {
  if (!_dataReady || _pauseCurrencyUpdate) return;
  // Not a range loop, because a display may load something that adds a currency.
  for (size_t i = 0; i < Currency::AllCurrencies().size(); ++i) {
    const std::string currency = Currency::AllCurrencies()[i];
    const int64_t now = _profile.GetCurrency(currency);
    const auto known = _lastKnownCurrencyValues.find(currency);
    if (known == _lastKnownCurrencyValues.end() || known->second != now) Show(currency, now);
  }
}

void ProfileDataController::Show(const std::string& currency, int64_t amount) {
  _lastKnownCurrencyValues[currency] = amount;
  const auto registered = _views.find(currency);
  if (registered == _views.end() || registered->second.empty()) return;
  const int64_t softMax = _profile.GetCurrencySoftMax(currency);
  const std::vector<Ref<IProfileDataView>> views = registered->second;
  for (const Ref<IProfileDataView>& view : views) {
    if (view) view->UpdateView(amount, softMax);
  }
}

void ProfileDataController::AddView(IProfileDataView& view) {
  std::vector<Ref<IProfileDataView>>& views = _views[view.GetCurrencyType()];
  std::erase_if(views, [](const Ref<IProfileDataView>& gone) { return !gone; });
  if (std::ranges::find(views, &view, &Ref<IProfileDataView>::Get) == views.end()) views.push_back(&view);
  if (_pauseCurrencyUpdate) UnpauseAndTickCurrencyUpdate();
}

void ProfileDataController::RemoveView(const IProfileDataView& view) {
  const auto registered = _views.find(view.GetCurrencyType());
  if (registered == _views.end()) return;
  std::erase_if(registered->second, [&](const Ref<IProfileDataView>& one) { return one.Get() == &view; });
}

void ProfileDataController::PauseAndManuallyDecreaseCurrency(const std::vector<Currency>& costs) {
  _pauseCurrencyUpdate = true;
  for (const Currency& cost : costs) {
    const auto known = _lastKnownCurrencyValues.find(cost.Type);
    const int64_t shown =
        known == _lastKnownCurrencyValues.end() ? _profile.GetCurrency(cost.Type) : known->second;
    Show(cost.Type, shown - cost.Value);
  }
}

void ProfileDataController::UnpauseAndTickCurrencyUpdate() {
  _pauseCurrencyUpdate = false;
  TickCurrency();
}
