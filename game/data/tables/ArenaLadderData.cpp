#include "game/data/tables/ArenaLadderData.h"

void ArenaLadderEntry::Describe(Type<ArenaLadderEntry>& type) {
  type.Field("LocTitle", &ArenaLadderEntry::Title);
  JSON_FIELDS(ArenaLadderEntry, TrophyRequirement, PlayerLimit, Icon);
  type.Field("LootTableRank", &ArenaLadderEntry::RewardLootTable);
}

void ArenaLadderData::Complete(std::vector<ArenaLadderEntry>& entries) const {
  for (size_t i = 0; i < entries.size(); ++i) entries[i].Rank = static_cast<int32_t>(i);
}

std::shared_ptr<const ArenaLadderEntry> ArenaLadderData::GetLadderEntry(int32_t points, int32_t rank) const {
  const auto firstOutOfReach =
      std::ranges::find_if(LadderEntries(), [points, rank](const ArenaLadderEntry& entry) {
        return entry.TrophyRequirement > points || (entry.PlayerLimit >= 1 && entry.PlayerLimit < rank);
      });
  return ShareAt(LadderEntries(), firstOutOfReach - LadderEntries().begin() - 1);
}
