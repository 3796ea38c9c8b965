#pragma once

#include "game/cellar/Listening.h"
#include "game/cellar/Moment.h"
#include "game/data/records/Reward.h"
#include "game/data/tables/CostManager.h"

class OstrelApp;

// The lucky wheel, as the server describes it: the possible rewards, the price of the next turn, and the
// reward of the last one. The first turn of each day is free.
class DailySpinUIController final : public Tracked {
 public:
  static constexpr EventName<> DailySpinControllerInfoLoaded{"DailySpinControllerInfoLoaded"};
  static constexpr EventName<> DailySpinCollectSuccess{"DailySpinCollectSuccess"};
  static constexpr EventName<> DailySpinCollectFailed{"DailySpinCollectFailed"};

  void Setup(OstrelApp& app);
  void RefreshSpinData();
  void CollectSpinReward();         // turns once; does nothing while the wheel is turning
  void ShowPrizeElsewhere() const;  // if a link has led away from the wheel before it stood still

  bool DataLoaded() const { return _spinCost.has_value(); }
  bool IsSpinning() const { return _isSpinning; }
  bool FreeSpinAvailable() const { return _spinCost && _spinCost->IsFree(); }
  int64_t GetTimeTillRefresh() const;  // until the next free turn
  std::vector<Currency> GetCost() const;
  const std::vector<Reward>& GetSectorRewards() const { return _sectorRewards; }
  const Reward& GetCollectedReward() const { return _collectedReward; }
  int32_t GetCollectedSector() const { return _collectedSector; }

 private:
  void OnNewDay();
  void SaveSpinInfo(const Json::Value& info);
  void SaveSpinCollect(const Json::Value& result);
  void SpinCollectFailed(const std::string& error);

  Listening _heard;
  std::vector<Reward> _sectorRewards;
  Reward _collectedReward;
  int32_t _collectedSector = 0;
  std::optional<CostManager::Cost> _spinCost;
  int64_t _nextRolloverTime = 0;
  Moment _newDay;
  bool _spinInfoRequestInFlight = false, _isSpinning = false;
};
