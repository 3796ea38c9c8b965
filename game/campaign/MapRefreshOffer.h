#pragma once

#include "game/battle/OutpostManager.h"

class CampaignMap;

// For who may not play a map any more today, or must wait: what it takes to go on at once.
struct MapRefreshOffer {
  JSON_MEMBER_ENUM(RefreshType, Count, Cooldown);

  // Nothing while the map can be played, or when nothing more is for sale.
  static std::optional<MapRefreshOffer> For(const CampaignMap& chapter,
                                            const OutpostManager::MapCoolDownData& counters);
  static bool IsUsedUp(const CampaignMap& chapter, const OutpostManager::MapCoolDownData& counters);

  RefreshType type = RefreshType::Count;
  std::string mapSetId;
  Currency price;

  std::string Caption() const;
  // "RefreshMapTransactionComplete" or "ResetMapBattleCountTransactionComplete" follows. The location is for
  // the statistics.
  void Buy(const std::string& location) const;
};
