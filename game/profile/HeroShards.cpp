#include "game/profile/HeroShards.h"

#include "game/data/tables/ProgressionDataManager.h"
#include "game/profile/Profile.h"

HeroShards HeroShards::Of(std::string_view characterProtoID, IProfile& shown, Profile& player) {
  const HeroStatsData& table = player.Services().design.progression.HeroStatsData();
  if (!table.HasDataForHeroProtoID(characterProtoID)) return {};
  const int32_t rank = shown.CharacterManager().GetCharacterByProtoId(characterProtoID)->Rank();
  if (rank < 0 || rank > table.GetMaxRank(characterProtoID)) return {};
  const auto entry = table.GetHeroStats(characterProtoID, rank);
  return {player.InventoryManager().ShardInventoryData.GetItemStackCount(entry->RankUpItem),
          entry->RankUpItemQty};
}

bool HeroShards::CanUnlock(std::string_view characterProtoID, IProfile& shown, Profile& player) {
  return !shown.CharacterManager().GetCharacterByProtoId(characterProtoID)->IsUnlocked() &&
         Of(characterProtoID, shown, player).AreEnough();
}
