#include "game/heroes/HeroRankUpController.h"

#include "engine/device/Culture.h"
#include "game/cellar/LocalizationManager.h"
#include "game/common/App.h"
#include "game/common/Managed.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/data/config/KnownIds.h"
#include "game/data/records/CurrencyPrototype.h"
#include "game/data/tables/CharacterAttributeIndex.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "game/heroes/HeroEvents.h"
#include "game/heroes/HeroLibraryUIController.h"
#include "game/profile/HeroShards.h"
#include "game/profile/Profile.h"
#include "game/system/OnlineTroubles.h"
#include "game/system/rating/RateMeUIHub.h"
#include "game/tutorial/FTUEManager.h"
#include "game/tutorial/FTUESeenFlags.h"
#include "game/ui/framework/UISoundManager.h"
#include "game/ui/kit/cards/HeroPickerItemController.h"

static const Managed<HeroRankUpController> ranks({.madeAnew = true});

HeroRankUpController& OstrelApp::GetHeroRankUpController() const {
  return ranks.Of(*this);
}

namespace {

// If the connection was lost, the request is sent again, so it has not failed yet.
Profile::OnReply OnRefusal(const Action<>& failed) {
  return [failed](const Json::Value& refusal) {
    if (!App().GetOnlineTroubles().IsSentAgain(refusal)) failed();
  };
}

}  // namespace

std::shared_ptr<const HeroStatsEntry> HeroRankUpController::GetCharacterStatsEntry(
    std::string_view characterProtoID, IProfile& profile) const {
  const HeroStatsData& table = App().GetProgressionDataManager().HeroStatsData();
  if (!table.HasDataForHeroProtoID(characterProtoID)) return nullptr;
  const int32_t rank = profile.CharacterManager().GetCharacterByProtoId(characterProtoID)->Rank();
  if (rank < 0 || rank > table.GetMaxRank(characterProtoID)) return nullptr;
  return table.GetHeroStats(characterProtoID, rank);
}

int32_t HeroRankUpController::GetMaximumShards(std::string_view characterProtoID, IProfile& profile) const {
  return HeroShards::Of(characterProtoID, profile, App().GetProfile()).needed;
}

int32_t HeroRankUpController::GetCurrentShards(std::string_view characterProtoID, IProfile& profile) const {
  return HeroShards::Of(characterProtoID, profile, App().GetProfile()).held;
}

bool HeroRankUpController::CanUnlockCharacter(std::string_view characterProtoID, IProfile& profile) const {
  return HeroShards::CanUnlock(characterProtoID, profile, App().GetProfile());
}

std::vector<std::string> HeroRankUpController::GetUnlockableProtos() const {
  IProfile& profile = App().GetHeroLibraryUIController().CurrentProfileInspecting();
  std::vector<std::string> ids = App().GetCharacterAttributeIndex().GetOwnableCharacterProtoIDs();
  std::erase_if(ids, [&](const std::string& id) { return !CanUnlockCharacter(id, profile); });
  std::ranges::reverse(ids);
  return ids;
}

// --- costs

Currency HeroRankUpController::GetRankCost(std::string_view characterProtoID, IProfile& profile) const {
  const auto entry = GetCharacterStatsEntry(characterProtoID, profile);
  const auto currency =
      entry ? App().GetProtoDB().GetPrototype<CurrencyPrototype>(entry->RankUpCurrency) : nullptr;
  return {currency ? currency->TypeName : Currency::HeroPoints, entry ? entry->RankUpCost : 0};
}

std::string HeroRankUpController::GetCurrencySpriteName(std::string_view characterProtoID,
                                                        IProfile& profile) const {
  const auto entry = GetCharacterStatsEntry(characterProtoID, profile);
  const auto currency =
      entry ? App().GetProtoDB().GetPrototype<CurrencyPrototype>(entry->RankUpCurrency) : nullptr;
  return currency ? currency->SpriteName : SpriteId();
}

// --- legends

int32_t HeroRankUpController::GetRankHeroLimit() const {
  return App().GetGlobalConfig().maximumHeroicRank;
}

bool HeroRankUpController::IsAlmostALegend(const CharacterInstance& hero) const {
  return hero.Rank() + 1 == GetRankHeroLimit();
}

bool HeroRankUpController::IsJustALegend(const CharacterInstance& hero) const {
  return hero.Rank() == GetRankHeroLimit() + 1;
}

std::string HeroRankUpController::GetAscendedCharacterPortrait(std::string_view characterProtoID) const {
  const auto look = App().GetProgressionDataManager().CharacterViewData().GetViewData(characterProtoID,
                                                                                      GetRankHeroLimit() + 1);
  return look ? look->Portrait : AssetId();
}

std::string HeroRankUpController::GetAscendedCharacterModelPrefabAsset(
    std::string_view characterProtoID) const {
  const auto look = App().GetProgressionDataManager().CharacterViewData().GetViewData(characterProtoID,
                                                                                      GetRankHeroLimit() + 1);
  return look ? look->ModelPrefabAsset : AssetId();
}

std::string HeroRankUpController::GetLegendaryDescription(std::string_view characterProtoID,
                                                          IProfile& profile) const {
  return App().GetLocalizationManager().T(
      "tf_legend_description", {{"0", std::to_string(GetMaximumShards(characterProtoID, profile))},
                                {"1", Culture::Format(GetRankCost(characterProtoID, profile).Value)}});
}

// --- what a rank gives

float HeroRankUpController::GetModifier(const CharacterInstance& hero, HeroStat stat, int32_t rank) const {
  constexpr std::array modifiers{&HeroStatsEntry::StrMod, &HeroStatsEntry::AgiMod, &HeroStatsEntry::StaMod,
                                 &HeroStatsEntry::IntMod};
  const auto row = hero.StatsRow(rank);
  return row ? (*row).*modifiers.at(std::ranges::find(RankedStats, stat) - RankedStats.begin()) : 0;
}

int32_t HeroRankUpController::GetStats(const CharacterInstance& hero, HeroStat stat, int32_t rank) const {
  return hero.GetStatAsInt(stat, rank, hero.Level(), hero.PrestigeMultiplier());
}

int32_t HeroRankUpController::GetPower(const CharacterInstance& hero, int32_t rank) const {
  return hero.GetPower(rank, hero.Level(), hero.PrestigeMultiplier());
}

// --- ranking up

void HeroRankUpController::PerformRankUp(const std::string& characterProtoID, const Action<>& failed) const {
  Profile& player = App().GetProfile();
  const auto onRankedUp = [&events = App().GetEventManager()](const Json::Value&) {
    events.QueueEvent(HeroEvents::RankUpUpdated, true);
  };
  const auto hero = player.CharacterManager().GetCharacterByProtoId(characterProtoID);
  if (!player.PerformHeroRankUp(*hero, onRankedUp, OnRefusal(failed))) failed();
}

void HeroRankUpController::PerformCharacterUnlock(const std::string& characterProtoID,
                                                  const Action<>& unlocked, const Action<>& failed) const {
  Profile& player = App().GetProfile();
  const auto onUnlocked = [this, &events = App().GetEventManager(), unlocked,
                           characterProtoID](const Json::Value&) {
    // Normally the caller tells the lists, after its own animation. If it is gone, this must do so.
    if (unlocked.FellSilent()) events.QueueEvent(HeroPickerItemController::CharacterUnlockCompleteEvent);
    unlocked();
    FollowTutorial(characterProtoID);
    events.QueueEvent(UISoundManager::PlayUISoundEventName, "CharacterUnlock");
  };
  const auto hero = player.CharacterManager().GetCharacterByProtoId(characterProtoID);
  if (!player.PerformHeroRankUp(*hero, onUnlocked, OnRefusal(failed))) failed();
}

// The fourth hero is the first one that a new player unlocks.
void HeroRankUpController::FollowTutorial(const std::string& unlocked) const {
  ProfileData& player = App().GetProfile().ProfileData();
  if (unlocked == App().GetGlobalConfig().ftueFourthHero) {
    if (player.TryMarkAsSeen(FTUESeenFlags::UnlockFourthCharacter))
      RateMeUIHub::flagForShow("showRateMeFourthCharacterUnlock", "FTUE4thCharacterUnlock", "");
  } else if (unlocked == KnownIds::Current().storyHero) {
    App().GetFTUEManager().TriggerEvent(FTUESeenFlags::FTUEExtraUnlockZelbruntEnded);
  }
}
