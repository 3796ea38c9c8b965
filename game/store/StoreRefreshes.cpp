// Offers that the server draws at random. New ones can be drawn for a price that rises each time.
#include "game/cellar/Files.h"
#include "game/cellar/LoggingManager.h"
#include "game/common/Managers.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/ConfigFile.h"
#include "game/data/records/CurrencyPrototype.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/store/StoreManagerV2.h"
#include "game/system/OnlineTroubles.h"
#include "game/ui/framework/popups/HelpersPopups.h"

void StoreManagerV2::ReloadRefreshesData(Action<> onComplete) {
  const auto onFile = [this, onComplete](const DataFile& file) {
    ReadConfigFile(file, {this, &StoreManagerV2::ReadRefreshes});
    onComplete();
  };
  Managers::DataOf (*_app)(Files::storeRefreshCostFile, {this, onFile});
}

// If a price is in an unknown currency, the list of prices ends there.
void StoreManagerV2::ReadRefreshes(const Json::Value& ladders) {
  _storeRefreshCostByTab.clear();
  for (const auto& [tab, steps] : ladders.Members()) {
    std::vector<Currency>& ladder = _storeRefreshCostByTab[std::string(tab)];
    for (const Json::Value step : steps.Elements()) {
      const auto currency = _app->GetProtoDB().GetPrototype<CurrencyPrototype>(step["CurrencyId"].Text());
      if (!currency) {
        LoggingManager::LogError("StoreManagerV2: There is no currency " + step["CurrencyId"].Text());
        break;
      }
      ladder.push_back({currency->TypeName, step["CurrencyValue"].AsInt()});
    }
  }
}

Currency StoreManagerV2::GetRefreshRandomizedCost(const std::string& tab) const {
  const auto ladder = _storeRefreshCostByTab.find(tab);
  if (ladder == _storeRefreshCostByTab.end() || ladder->second.empty()) {
    LoggingManager::LogError("StoreManagerV2: No cost data for refresh for the tab " + tab);
    return {};
  }
  const auto used = _storeRefreshesByTab.find(tab);
  const size_t step = used == _storeRefreshesByTab.end() ? 0 : std::max(used->second, 0);
  return ladder->second[std::min(step, ladder->second.size() - 1)];
}

void StoreManagerV2::RefreshRandomizedOffers(const std::string& tab) {
  const Currency price = GetRefreshRandomizedCost(tab);
  if (price.Value < 1)
    return LoggingManager::LogError("StoreManagerV2: No cost data for refresh for the tab " + tab);

  const auto onOffers = [this](const Json::Value& offers) {
    _refreshOfferInFlight = false;
    Rebuild(offers);
    if (_app) _app->GetEventManager().QueueEvent(ObjectEvent(std::string(StorePurchasedSuccessful.name)));
  };
  const auto onFailure = [this](const Json::Value& error) {
    if (_app && _app->GetOnlineTroubles().IsSentAgain(error)) return;
    _refreshOfferInFlight = false;
    const auto fetch = [this] { RefreshOffers(); };
    Helpers::ShowRetryErrorPopup("tf_cant_get_store_offers", {this, fetch}, true);
    if (_app) _app->GetEventManager().QueueEvent(FailPurchasedRefreshedOfferEvent);
  };
  _refreshOfferInFlight = true;
  const Json::Value body = Json::Value::Object(
      {{"Tab", tab}, {"Cost", Json::Value::Object({{price.Type, price.Value}})}, {"type", "GooglePlay"}});
  _app->GetProfile().SendProfileTransaction(kServerController, kRefreshOffers, body, {this, onOffers},
                                            {this, onFailure});
}

std::vector<Offer> StoreManagerV2::GetActivateRandomizedOffer(StoreProductType tab) const {
  std::vector<Offer> offers = GetProductsByType(tab);
  std::erase_if(offers, [](const Offer& offer) { return !offer->randomized; });
  return offers;
}
