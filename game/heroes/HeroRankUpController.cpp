#include "game/heroes/HeroRankUpController.h"

#include "game/app/Managed.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "game/profile/Profile.h"

static const Managed<HeroRankUpController> managed({.madeAnew = true, .setUp = &HeroRankUpController::Setup});

HeroRankUpController& OstrelApp::GetHeroRankUpController() const {
  return managed.Of(*this);
}

std::shared_ptr<const HeroStatsEntry> HeroRankUpController::GetCharacterStatsEntry(
    std::string_view characterProtoID, IProfile& profile) const {
  const HeroStatsData& table = _app->GetProgressionDataManager().HeroStatsData();
  if (!table.HasDataForHeroProtoID(characterProtoID)) return nullptr;
  const int32_t rank = profile.CharacterManager().GetCharacterByProtoId(characterProtoID)->Rank();
  if (rank < 0 || rank > table.GetMaxRank(characterProtoID)) return nullptr;
  return table.GetHeroStats(characterProtoID, rank);
}

int32_t HeroRankUpController::GetMaximumShards(std::string_view characterProtoID, IProfile& profile) const {
  const auto entry = GetCharacterStatsEntry(characterProtoID, profile);
  return entry ? entry->RankUpItemQty : 0;
}

int32_t HeroRankUpController::GetCurrentShards(std::string_view characterProtoID, IProfile& profile) const {
  const auto entry = GetCharacterStatsEntry(characterProtoID, profile);
  const Inventory& shards = _app->GetProfile().InventoryManager().ShardInventoryData;
  return entry ? shards.GetItemStackCount(entry->RankUpItem) : 0;
}

bool HeroRankUpController::CanUnlockCharacter(std::string_view characterProtoID, IProfile& profile) const {
  if (profile.CharacterManager().GetCharacterByProtoId(characterProtoID)->IsUnlocked()) return false;
  const int32_t needed = GetMaximumShards(characterProtoID, profile);
  return needed > 0 && GetCurrentShards(characterProtoID, profile) >= needed;
}
