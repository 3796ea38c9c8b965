#include "game/heroes/ranks/HeroRankUpStatsHUB.h"

#include "engine/device/Culture.h"
#include "engine/toolkit/Label.h"
#include "game/combat/sim/CombatUtils.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/StatPrototype.h"
#include "game/heroes/HeroEvents.h"
#include "game/heroes/HeroRankUpController.h"
#include "game/heroes/HeroScreens.h"
#include "game/heroes/profile/StatChangeRows.h"
#include "game/heroes/ranks/LegendaryHeroHUB.h"
#include "game/heroes/ranks/RankStars.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/tendrils/PopupManager.h"

static const Json::Registered<HeroRankUpStatsHUB> registered;

using namespace HeroScreens;

struct HeroRankUpStatsHUB::HeroRankUpStatsPopupData final : IPopupData {
  HeroRankUpStatsPopupData(std::string hero, int32_t rank) : characterprotoID(std::move(hero)), rank(rank) {}
  std::string characterprotoID;
  int32_t rank;  // the new one
};

void HeroRankUpStatsHUB::Describe(Type<HeroRankUpStatsHUB>& type) {
  type.Base<PopupBehaviour>();
  JSON_FIELDS(HeroRankUpStatsHUB, heroName, powerBeforeRU, powerAfterRU, stars, rows);
}

void HeroRankUpStatsHUB::ShowPopup(const std::string& characterProtoID, Action<> onClosed) {
  const int32_t rank = HeroOf(characterProtoID)->Rank();
  App().GetPopupManager().QueuePopup(
      UIKey, std::make_shared<HeroRankUpStatsPopupData>(characterProtoID, rank),
      UILayerEnums::DefaultPopupLayer, PopupImportance::Unimportant, std::move(onClosed));
  if (rank == App().GetHeroRankUpController().GetRankHeroLimit())
    LegendaryHeroHUB::ShowPopup(characterProtoID);
}

void HeroRankUpStatsHUB::Setup(const PopupData& data, bool) {
  App().GetEventManager().QueueEvent(HeroEvents::RankUpBecomeALegendDone);
  const auto shown = Expect<HeroRankUpStatsPopupData>(data);
  if (!shown) return;
  const HeroRankUpController& ranks = App().GetHeroRankUpController();
  const auto hero = HeroOf(shown->characterprotoID);
  const int32_t rank = shown->rank, before = rank - 1;
  heroName->SetText(NameOf(*hero));
  powerBeforeRU->SetText(Culture::Format(ranks.GetPower(*hero, before)));
  powerAfterRU->SetText(Culture::Format(ranks.GetPower(*hero, rank)));
  stars->Show(rank, hero->GetMaxRank());
  for (const HeroStat stat : HeroRankUpController::RankedStats) {
    const std::string grows = Culture::Format(ranks.GetModifier(*hero, stat, before), "N1") + "  >  " +
                              Culture::Format(ranks.GetModifier(*hero, stat, rank), "N1");
    rows->Add(T(CombatUtils::GetPrototypeFromHeroStat(App().GetProtoDB(), stat)->Name),
              Culture::Format(ranks.GetStats(*hero, stat, before)),
              Culture::Format(ranks.GetStats(*hero, stat, rank)), grows);
  }
}
