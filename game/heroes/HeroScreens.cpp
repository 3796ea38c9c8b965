#include "game/heroes/HeroScreens.h"

#include "engine/device/Culture.h"
#include "engine/toolkit/Sprite.h"
#include "game/analytics/TrackingManager.h"
#include "game/cellar/URLHandler.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/ShardPrototype.h"
#include "game/heroes/HeroLibraryUIController.h"
#include "game/missions/FindDataManager.h"
#include "game/profile/Profile.h"
#include "game/store/StoreHub.h"
#include "game/store/StoreManagerV2.h"
#include "game/ui/framework/UIAnimationUtils.h"
#include "game/ui/framework/UIManager.h"

namespace {

// Or else the parcels that may well hold some.
std::vector<Offer> PacksOf(const std::string& hero) {
  const auto shard = HeroScreens::HeroOf(hero)->GetShardPrototype();
  const StoreManagerV2& store = App().GetStoreManagerV2();
  std::vector<Offer> packs = store.GetAllOffers();
  std::erase_if(packs, [&](const Offer& offer) {
    return !shard || !offer->Reward || offer->Reward->type != "Shard" ||
           offer->Reward->name != shard->ProtoID || store.isOfferOutOfStock(offer) ||
           StoreManagerV2::IsOfferExpired(*offer) || store.IsSpecialOfferAndUnavailable(*offer);
  });
  if (!packs.empty() || !shard) return packs;
  return App().GetFindDataManager().GetStoreOffers(shard->ProtoID, FindDataManager::ShardRank);
}

}  // namespace

IProfile& HeroScreens::Shown() {
  return App().GetHeroLibraryUIController().CurrentProfileInspecting();
}

std::shared_ptr<CharacterInstance> HeroScreens::HeroOf(const std::string& protoId) {
  return Shown().CharacterManager().GetCharacterByProtoId(protoId);
}

std::string HeroScreens::NameOf(const CharacterInstance& hero) {
  return T(hero.GetName());
}

std::string HeroScreens::SubnameOf(const CharacterInstance& hero) {
  return hero.GetPrototype() ? T(hero.GetPrototype()->subname) : "";
}

std::string HeroScreens::PowerTextOf(const CharacterInstance& hero) {
  return T("tf_herostats_power", {{"amount", Culture::Format(hero.GetPower())}});
}

void HeroScreens::ShowClass(const CharacterInstance& hero, const Ref<Sprite>& sign, const Ref<Sprite>& disc) {
  const BattleWords::DamageType type = hero.GetDamageType();
  if (!UIAnimationUtils::DamageTypeToSprite.contains(type)) return;
  sign->SetSpriteName(UIAnimationUtils::DamageTypeToSprite.at(type));
  disc->SetTint(UIAnimationUtils::DamageTypeToColor.at(type));
}

bool HeroScreens::AreShardsSold(const std::string& protoId) {
  return !PacksOf(protoId).empty();
}

void HeroScreens::BuyShards(const std::string& protoId) {
  const std::vector<Offer> packs = PacksOf(protoId);
  if (packs.empty()) return;
  const auto special = std::ranges::find(packs, true, &StoreOffer::alsoInSpecialTab);
  const Offer& pack = special == packs.end() ? packs.front() : *special;
  TrackingManager::Current().TrackHeroProfileBuyShards(pack->catalogId, std::string(Json::NameOf(pack->type)),
                                                       static_cast<int32_t>(packs.size()));
  App().GetFindDataManager().ClearCurrentProtoIdSearchingFor();
  StoreHub::Show(pack->catalogId, pack->type);
}

void HeroScreens::OpenOverlay(const char* uiKey, const std::string& protoId) {
  App().GetURLHandler().HandleURL(
      "ui://show?uikey=" + std::string(uiKey) +
      "&uirollback=safe&uiflags=Overlay&uilayer=DefaultPopoverLayer&characterProtoID=" + protoId);
}

void HeroScreens::CloseOverlay(const char* uiKey) {
  App().GetUIManager().Leave(uiKey, nullptr);
}
