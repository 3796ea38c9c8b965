#pragma once

#include "game/data/records/Reward.h"

class BattleInstance;

// An opponent in the arena: one from the list, or one who has attacked the player.
class IPvpMatchEntry {
 public:
  virtual ~IPvpMatchEntry() = default;

  virtual std::string GetOpponentName() const = 0;
  virtual int32_t GetOpponentLevel() const = 0;
  virtual const std::vector<Reward>& GetRewards() const = 0;
  virtual std::shared_ptr<BattleInstance> GetBattleInstance() const = 0;
  virtual int32_t GetOpponentTrophies() const = 0;
  virtual int32_t GetOpponentRank() const = 0;
  virtual std::string CreateVpRangeStringFromMatchData() const = 0;  // the trophies for a victory
};
