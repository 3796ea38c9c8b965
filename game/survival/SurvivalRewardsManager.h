#pragma once

#include "game/cellar/DataLoader.h"
#include "game/data/records/Reward.h"
#include "json/OrderedMap.h"

// When the day of the survival mode begins, in seconds after midnight, and how many threats it has.
class SurvivalModeConfig final : public Tracked {
 public:
  void Setup(const DataLoader& load);

  int64_t RolloverTimeOffset = 0;
  int32_t MaxThreats = 0;
};

// What each cleared threat of a day pays: a tier has some buckets, and each of them gives another reward
// every day.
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
