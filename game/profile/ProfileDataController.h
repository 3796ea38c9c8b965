#pragma once

#include "engine/base/Tracked.h"
#include "game/data/records/Currency.h"
#include "json/OrderedMap.h"

class BaseApp;
class Profile;

// A display of one currency. Classes that implement it must also derive from Tracked.
class IProfileDataView {
 public:
  virtual ~IProfileDataView() = default;
  virtual const std::string& GetCurrencyType() const = 0;
  virtual void UpdateView(int64_t currencyValue, int64_t currencySoftMaxValue) = 0;
};

// Tells the displays of currencies about changes. It checks once a second, since some currencies refill by
// themselves. When the player spends something, the displays can show the new amount before the purse has it.
class ProfileDataController : public Tracked {
 public:
  explicit ProfileDataController(const Profile& profile) : _profile(profile) {}
  void SetUp(BaseApp& app);
  void Teardown();
  void UpdateData();  // the profile has been loaded

  // A display has to fetch its first value itself.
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
