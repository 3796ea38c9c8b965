#pragma once

#include "engine/base/Tracked.h"
#include "game/data/records/Currency.h"
#include "json/OrderedMap.h"

class BaseApp;
class Profile;

// A display of one currency. Whoever is one is Tracked too.
class IProfileDataView {
 public:
  virtual ~IProfileDataView() = default;
  virtual const std::string& GetCurrencyType() const = 0;
  virtual void UpdateView(int64_t currencyValue, int64_t currencySoftMaxValue) = 0;
};

// Tells the displays of currencies what has changed: once a second, as some refill by themselves. While
// something is spent before their eyes, the displays can run ahead of the purse.
class ProfileDataController : public Tracked {
 public:
  explicit ProfileDataController(const Profile& profile) : _profile(profile) {}
  void SetUp(BaseApp& app);
  void Teardown();
  void UpdateData();  // the profile has been loaded

  // Its first value a display asks for itself.
  void AddView(IProfileDataView& view);
  void RemoveView(const IProfileDataView& view);

  struct Amounts {
    int64_t currency = 0;
    int64_t currencySoftMax = 0;
  };
  Amounts GetDataCurrency(std::string_view currency) const;  // 0 until the profile has been loaded

  void PauseAndManuallyDecreaseCurrency(const std::vector<Currency>& costs);
  void UnpauseAndTickCurrencyUpdate();

 private:
  void TickCurrency();
  void Show(const std::string& currency, int64_t amount);

  const Profile& _profile;
  Ref<BaseApp> _app;
  int32_t _tickCurrencyTaskId = -1;
  bool _dataReady = false;
  bool _pauseCurrencyUpdate = false;
  Json::OrderedMap<int64_t> _lastKnownCurrencyValues;  // as shown
  Json::OrderedMap<std::vector<Ref<IProfileDataView>>> _views;
};
