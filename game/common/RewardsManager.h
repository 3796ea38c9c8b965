#pragma once

#include "game/data/records/Reward.h"

class ScriptedBattleRewardsPrototype;

// The rewards that battles promise, and those that drop when something is damaged.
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

  // A share (0 to 1) of each reward. If less than one would be left of a reward, it is dropped.
  static std::vector<Reward> GetRewardsFromDamage(const IRewardSource& source, float damagePercent);
  // Null if there is none.
  std::shared_ptr<const ScriptedBattleRewardsPrototype> GetRewardSummary(std::string_view id) const;

 private:
  const ProtoDBManager* _protoDB = nullptr;
};
