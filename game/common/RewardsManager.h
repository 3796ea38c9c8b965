#pragma once

#include "game/data/records/Reward.h"

class ScriptedBattleRewardsPrototype;

// What battles promise, and what damage shakes loose.
class RewardsManager {
 public:
  class IRewardSource {
   public:
    virtual ~IRewardSource() = default;
    virtual std::vector<Reward> GetRewardsOnDamage() const = 0;
    virtual std::vector<Reward> GetRewardsOnDestroy() const = 0;
  };

  void Setup(const ProtoDBManager& protoDB) { _protoDB = &protoDB; }
  void Teardown() { _protoDB = nullptr; }

  // That part, 0 to 1, of each reward; without those of which less than one is left.
  static std::vector<Reward> GetRewardsFromDamage(const IRewardSource& source, float damagePercent);
  // Null if there is none.
  std::shared_ptr<const ScriptedBattleRewardsPrototype> GetRewardSummary(std::string_view id) const;

 private:
  const ProtoDBManager* _protoDB = nullptr;
};
