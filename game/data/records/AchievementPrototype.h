#pragma once

#include "game/data/records/Prototype.h"
#include "game/data/records/Reward.h"

struct AchievementCheckpoint {
  AtLeast<1, int64_t> Count;
  std::vector<Reward> RewardsOnComplete;
  static void Describe(Type<AchievementCheckpoint>& type);
};

// Something that the player does again and again, with a reward at each checkpoint.
class AchievementPrototype : public Prototype {
 public:
  TextId Name;
  TextId Description;
  TextId ExtraTournamentDescription;
  AtLeast<0, int64_t> StartDate;
  AtLeast<0, int64_t> Duration;
  std::string TriggerType;
  std::string TriggerID;
  std::vector<AchievementCheckpoint> Checkpoints;

  static void Describe(Type<AchievementPrototype>& type);
};
