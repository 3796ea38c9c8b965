#pragma once

#include "game/cellar/DataLoader.h"
#include "game/data/records/Reward.h"
#include "json/OrderedMap.h"

// When a day of the survival mode begins, in seconds after midnight, and how many threats it has.
class SurvivalModeConfig final : public Tracked {
 public:
  void Setup(const DataLoader& load);

  int64_t RolloverTimeOffset = 0;
  int32_t MaxThreats = 0;
};

// The rewards for the cleared threats of a day. Each tier has several buckets, and each of these gives
// another reward every day.
class SurvivalRewardsManager final : public Tracked {
 public:
  void Setup(const DataLoader& load);
  void Teardown();

  bool IsReady = false;
  bool IsTierSpecial(int32_t tierNumber) const;
  std::vector<Reward> GetRewardsForTier(int32_t tierNumber, int64_t now) const;
  std::vector<Reward> GetTodaysRewardsForTier(int32_t tierNumber) const;

 private:
  struct RewardTier {
    bool IsSpecial = false;
    std::vector<std::string> Buckets;
  };
  void OnFileLoaded(const DataFile& file);

  Json::OrderedMap<RewardTier> rewardTiers;
  Json::OrderedMap<std::vector<Reward>> rewardBuckets;
};
