#include "game/campaign/MapRefreshOffer.h"

#include "game/analytics/TrackingManager.h"
#include "game/cellar/LoggingManager.h"
#include "game/cellar/ServerTime.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/CampaignPrototype.h"
#include "game/data/tables/CostManager.h"
#include "game/profile/Profile.h"

bool MapRefreshOffer::IsUsedUp(const CampaignMap& chapter, const OutpostManager::MapCoolDownData& counters) {
  return chapter.DailyMaximum > 0 && counters.DailyBattlesFought >= chapter.DailyMaximum;
}

std::optional<MapRefreshOffer> MapRefreshOffer::For(const CampaignMap& chapter,
                                                    const OutpostManager::MapCoolDownData& counters) {
  const bool isUsedUp = IsUsedUp(chapter, counters), rests = counters.CooldownEndTime > ServerTime::Now;
  const bool isForSale = chapter.MaximumResets < 0 || counters.ResetCount < chapter.MaximumResets;
  if (!(isUsedUp || rests) || !isForSale) return std::nullopt;
  const std::string& currency = isUsedUp ? chapter.ResetCountCurrencyId : chapter.RefreshCurrencyId;
  const std::string type = CostManager::GetCurrencyFromCurrencyProto(currency);
  if (type.empty()) {
    LoggingManager::LogError("CAMPAIGN MAP HAD MISSING CURRENCY INFORMATION FOR REFRESH COSTS. MAP: " +
                             chapter.MapSetID);
    return std::nullopt;
  }
  return MapRefreshOffer{
      isUsedUp ? RefreshType::Count : RefreshType::Cooldown, chapter.MapSetID,
      Currency(type, isUsedUp ? chapter.ResetCountCurrencyValue : chapter.RefreshCurrencyValue)};
}

std::string MapRefreshOffer::Caption() const {
  return T(type == RefreshType::Count ? "tf_refresh_plays" : "tf_play_now");
}

void MapRefreshOffer::Buy(const std::string& location) const {
  TrackingManager::Current().TrackRefreshUpgradeEvents(location, price);
  OutpostManager& battles = App().GetProfile().OutpostManager();
  type == RefreshType::Count ? battles.ResetMapBattleCount(mapSetId, price)
                             : battles.RefreshMap(mapSetId, price);
}
