#include "game/heroes/HeroRankUpController.h"

#include "game/app/Managed.h"
#include "game/data/tables/CharacterAttributeIndex.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "game/heroes/HeroLibraryUIController.h"
#include "game/profile/Profile.h"
#include "game/ui/framework/UISoundManager.h"
#include "game/ui/kit/cards/HeroPickerItemController.h"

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

std::vector<std::string> HeroRankUpController::GetUnlockableProtos() const {
  IProfile& profile = _app->GetHeroLibraryUIController().CurrentProfileInspecting();
  std::vector<std::string> ids = _app->GetCharacterAttributeIndex().GetOwnableCharacterProtoIDs();
  std::erase_if(ids, [&](const std::string& id) { return !CanUnlockCharacter(id, profile); });
  std::ranges::reverse(ids);
  return ids;
}

void HeroRankUpController::PerformCharacterUnlock(const std::string& characterProtoID,
                                                  const Action<>& unlocked, const Action<>& failed) const {
  Profile& player = _app->GetProfile();
  const auto onUnlocked = [&events = _app->GetEventManager(), unlocked](const Json::Value&) {
    // Who asked would have told the lists, after its own show.
    if (unlocked.FellSilent()) events.QueueEvent(HeroPickerItemController::CharacterUnlockCompleteEvent);
    unlocked();
    // later: the tutorial's flag and trigger for its two heroes, and RateMeUIHub::flagForShow
    events.QueueEvent(UISoundManager::PlayUISoundEventName, "CharacterUnlock");
  };
  const auto hero = player.CharacterManager().GetCharacterByProtoId(characterProtoID);
  if (!player.PerformHeroRankUp(*hero, onUnlocked, [failed](const Json::Value&) { failed(); })) failed();
}
