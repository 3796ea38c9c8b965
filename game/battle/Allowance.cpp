#include "game/battle/Allowance.h"

#include "game/cellar/LoggingManager.h"
#include "game/cellar/Moment.h"
#include "game/cellar/ServerTime.h"
#include "game/common/App.h"
#include "game/common/HelpersLookups.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/CampaignPrototype.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/records/ScriptedBattlePrototype.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "game/profile/Profile.h"
#include "game/ui/kit/popups/GenericPurchaseController.h"

namespace {

using Kind = RefreshOffer::RefreshType;

bool IsForSale(int32_t bought, int32_t most) {
  return most < 0 || bought < most;
}

std::optional<RefreshOffer> MoreOfChapter(const CampaignMap& chapter, Kind kind) {
  const bool isCount = kind == Kind::Count;
  const std::string type = CostManager::GetCurrencyFromCurrencyProto(isCount ? chapter.ResetCountCurrencyId
                                                                             : chapter.RefreshCurrencyId);
  if (type.empty()) {
    LoggingManager::LogError("CAMPAIGN MAP HAD MISSING CURRENCY INFORMATION FOR REFRESH COSTS. MAP: " +
                             chapter.MapSetID);
    return std::nullopt;
  }
  const int32_t amount = isCount ? chapter.ResetCountCurrencyValue : chapter.RefreshCurrencyValue;
  return RefreshOffer{kind, chapter.MapSetID, {type, amount}};
}

std::optional<RefreshOffer> MoreOfBattle(const std::string& battleId, int32_t bought) {
  const std::vector<Currency> price = App()
                                          .GetProgressionDataManager()
                                          .BattleRefreshCostData()
                                          .GetRefreshCost(App().GetProtoDB(), battleId, bought + 1)
                                          .AsList();
  if (price.empty()) return std::nullopt;
  return RefreshOffer{Kind::Battle, battleId, price.front()};
}

}  // namespace

Allowance Allowance::OfChapter(const CampaignMap& chapter, const ChapterCounts& counts) {
  Allowance allowance;
  if (chapter.DailyMaximum > 0)
    allowance.left = std::max(chapter.DailyMaximum - counts.DailyBattlesFought, 0);
  allowance.restsAfterEach = chapter.Cooldown > 0;
  allowance.rests = counts.CooldownEndTime > ServerTime::Now;
  const bool mustWait = allowance.IsUsedUp() || allowance.rests;
  if (mustWait && IsForSale(counts.ResetCount, chapter.MaximumResets))
    allowance.more = MoreOfChapter(chapter, allowance.IsUsedUp() ? Kind::Count : Kind::Cooldown);
  return allowance;
}

Allowance Allowance::OfBattle(const ScriptedBattlePrototype& battle, const BattleCounts& counts,
                              const CampaignMap* chapter, const ChapterCounts& ofChapter) {
  Allowance allowance = chapter ? OfChapter(*chapter, ofChapter) : Allowance();
  if (allowance.left || battle.DailyMaximum <= 0) return allowance;
  const int32_t bought = counts.DailyRefreshCount;  // each one allows as many battles again
  allowance.left = std::max(battle.DailyMaximum * (bought + 1) - counts.DailyBattleFought, 0);
  if (allowance.IsUsedUp()) {
    allowance.more =
        IsForSale(bought, battle.RefreshMaximum) ? MoreOfBattle(battle.ProtoID, bought) : std::nullopt;
  }
  return allowance;
}

std::vector<Currency> Allowance::CostOfSweep(const ScriptedBattlePrototype& battle) {
  std::vector<Currency> cost = Helpers::GetBattleAutoResolveCost(battle, nullptr);
  CostManager::MergeCurrencies(Helpers::GetBattleCost(battle, nullptr), cost);
  return cost;
}

std::string RefreshOffer::Caption() const {
  return T(type == RefreshType::Cooldown ? "tf_play_now" : "tf_refresh_plays");
}

void RefreshOffer::Ask(Action<> onBuying) const {
  const auto buy = [offer = *this, onBuying = std::move(onBuying)](PopupBehaviour& popup) {
    popup.Close();
    onBuying();
    offer.Buy();
  };
  GenericPurchaseController::ShowPopup({.title = T("tf_battlerefresh_info_title"),
                                        .body = T("tf_battlerefresh_info_body"),
                                        .okButton = T("tf_refresh"),
                                        .onOk = buy,
                                        .importance = PopupImportance::PurchaseAction,
                                        .cost = {price},
                                        .until = &Moment::EndOfDay});
}

void RefreshOffer::Buy() const {
  OutpostManager& battles = App().GetProfile().OutpostManager();
  if (type == RefreshType::Count) battles.ResetMapBattleCount(id, price);
  if (type == RefreshType::Cooldown) battles.RefreshMap(id, price);
  if (type == RefreshType::Battle) battles.RefreshBattle(id, price);
}
