#pragma once

#include "game/data/tables/IStaticData.h"

class LootTablePrototype;

struct ArenaLadderEntry {
  int32_t Rank = 0;  // its place on the ladder, from 0
  TextId Title;
  AtLeast<0> TrophyRequirement;
  AtLeast<0> PlayerLimit;  // only for this many of the best players; 0: for all
  SpriteId Icon;
  Id<LootTablePrototype> RewardLootTable;
  static void Describe(Type<ArenaLadderEntry>& type);
};

// The leagues of the arena, lowest first.
class ArenaLadderData : public StaticTable<std::vector<ArenaLadderEntry>> {
 public:
  const std::vector<ArenaLadderEntry>& LadderEntries() const { return Rows(); }
  // The highest league for these points and this place on the leaderboard, or null.
  std::shared_ptr<const ArenaLadderEntry> GetLadderEntry(int32_t points, int32_t rank) const;

 private:
  void Complete(std::vector<ArenaLadderEntry>& entries) const override;
};
