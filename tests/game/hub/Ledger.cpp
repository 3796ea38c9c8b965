#include "tests/game/hub/Ledger.h"

#include "engine/toolkit/Label.h"
#include "engine/toolkit/UICamera.h"
#include "engine/toolkit/UIRoot.h"
#include "game/combat/sim/BattleModel.h"
#include "game/combat/view/BattleManager.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/CurrencyPrototype.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "game/profile/CurrencyRechargeManager.h"
#include "game/profile/Profile.h"
#include "game/survival/SurvivalModeManager.h"
#include "game/survival/SurvivalThreatViews.h"
#include "game/ui/framework/InputBlocker.h"
#include "game/ui/kit/currency/CurrencyButton.h"
#include "game/ui/kit/icons/ItemRewardIconHub.h"
#include "game/ui/kit/rewards/RewardShelf.h"
#include "game/ui/kit/tooltips/LongTouchTooltipInitiator.h"
#include "tests/game/ui/Screen.h"

namespace {

// Tapping on one of these gives the player the rewards on it.
constexpr std::string_view cards[] = {"MissionsItemHub", "InboxItemDetailHub"};
// The rewards on these can be won, but are not certain.
constexpr std::string_view maybes[] = {"GachaDropInfoHub"};
// These show the result of a fight, whose rewards were announced before it.
constexpr std::string_view results[] = {"PVPRewardScreenHub", "SurvivalModeRewardScreenHub"};

Ref<Component> CardAbove(Ref<Object> object, std::span<const std::string_view> classes) {
  for (; object; object = object->Parent()) {
    for (const std::unique_ptr<Component>& component : object->Components()) {
      if (std::ranges::count(classes, Json::ClassName(typeid(*component))) > 0) return component.get();
    }
  }
  return nullptr;
}

std::vector<Ref<RewardShelf>> Shelves() {
  std::vector<Ref<RewardShelf>> shelves = UIRoot::Find()->Owner().GetAllInTree<RewardShelf>();
  std::erase_if(shelves, [](const auto& shelf) { return CardAbove(&shelf->Owner(), maybes) != nullptr; });
  return shelves;
}

bool RefillsByItself(const std::string& currency) {
  const auto rule = App().GetProfile().Services().recharges.TryGetRecharge(currency);
  return rule && rule->Refills();
}

std::string TextOn(const Object& object) {
  return object.Get<Label>()->Text();
}

// The range is "+13-19", or a single number.
bool IsWithin(int64_t number, const std::string& range) {
  const size_t to = range.find('-', 1);
  const int64_t least = std::stoll(range), most = to == range.npos ? least : std::stoll(range.substr(to + 1));
  return number >= least && number <= most;
}

std::string Told(const std::map<std::string, int64_t>& amounts) {
  std::string text;
  for (const auto& [item, amount] : amounts) text += " " + item + " " + std::to_string(amount);
  return text.empty() ? " nothing" : text;
}

}  // namespace

// --- what the player has

Ledger::Amounts Ledger::Holdings() {
  Profile& profile = App().GetProfile();
  Amounts held;
  for (const auto& [currency, amount] : profile.ProfileData().Currencies()) held[currency] = amount;
  for (const auto& [shard, count] : profile.InventoryManager().ShardInventoryData.Items) held[shard] = count;
  for (const auto& [item, count] : profile.InventoryManager().XPItems.Items) held[item] = count;
  for (const RankedInventory::Item& item : profile.InventoryManager().GearMaterials.Items)
    held[item.itemID + " " + std::to_string(item.rank)] += item.count;
  const ProfileData& player = profile.ProfileData();
  const auto level =
      profile.Services().design.progression.HeroLevelCostData().GetPlayerLevelData(player.Level);
  if (level) held["XP"] = level->PlayerTotalXP + player.XP;
  return held;
}

void Ledger::Watch() {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (!app || app->IsRestarting() || !app->GetProfile().IsLoaded()) {
    _held.clear();  // after a restart, earlier promises no longer count
    _price.reset();
    _cards.clear();
    return;
  }
  const Amounts held = Holdings();
  if (_held.empty() || held == _held) {
    _held = held;
    return;
  }
  Amounts change;
  for (const auto& [item, amount] : held) {
    const int64_t before = _held.contains(item) ? _held.at(item) : 0;
    if (amount != before) change[item] = amount - before;
  }
  for (const auto& [item, amount] : _held) {
    if (!held.contains(item)) change[item] = -amount;
  }
  if (!change.empty()) _changes.push_back(change);  // new entries with an amount of 0 are no change
  _held = held;
}

// Adds the price to the rewards, because both may be in the same currency.
Ledger::Amounts Ledger::With(Amounts amounts, const std::optional<Promise>& price) {
  if (!price) return amounts;
  for (const auto& [item, amount] : price->amounts) amounts[item] += amount;
  return amounts;
}

bool Ledger::HaveCome(const Amounts& amounts, size_t since) const {
  for (size_t first = since; first < _changes.size(); ++first) {
    Amounts sum;
    for (size_t last = first; last < _changes.size(); ++last) {
      for (const auto& [item, amount] : _changes[last]) sum[item] += amount;
      const auto isSo = [&](const auto& one) {
        const int64_t came = sum[one.first];
        return came == one.second || (came > one.second && RefillsByItself(one.first));
      };
      if (std::ranges::all_of(amounts, isSo)) return true;
    }
  }
  return amounts.empty();
}

// --- what the screens say

// A mission does not show the level of its materials. It gives those of level 1.
Ledger::Amounts Ledger::SaidBelow(const Object& object) {
  Amounts said;
  for (const Ref<ItemRewardIconHub>& icon : object.GetAllInTree<ItemRewardIconHub>()) {
    const auto data = icon->tooltip ? icon->tooltip->tooltipDataDelegate() : nullptr;
    const bool isRange = icon->ItemCount && icon->ItemCount->Text().find('-') != std::string::npos;
    if (!data || isRange || data->amount <= 0) continue;
    const auto currency = App().GetProtoDB().GetPrototype<CurrencyPrototype>(data->iconID);
    said[currency                       ? currency->TypeName
         : data->iconType == "Material" ? data->iconID + " " + std::to_string(std::max(data->level, 1))
                                        : data->iconID] += data->amount;
  }
  return said;
}

// In the arena, the opponent's panel shows the rewards. For a threat, it is the next tier of the day.
void Ledger::ReadOfferOfFight() {
  const std::vector<Ref<Object>> trophies = Screen::Named("TrophiesWon/Amount"),
                                 tokens = Screen::Named("TokensWon/Amount");
  if (!trophies.empty() && !tokens.empty()) {
    _fight = Promise{{{Currency::PvP, std::stoll(TextOn(*tokens[0]))}}, _changes.size()};
    _fight->trophies = TextOn(*trophies[0]);
  }
  auto tiers = UIRoot::Find()->Owner().GetAllInTree<SurvivalModeMapRewardUIController>(true);
  std::erase_if(tiers, [](const auto& tier) { return !tier->Owner().ActiveSelf(); });  // their template
  std::ranges::reverse(tiers);  // the highest comes first
  const auto next = static_cast<size_t>(App().GetSurvivalModeManager().NumNodesCleared);
  if (next < tiers.size()) _fight = Promise{SaidBelow(tiers[next]->Owner()), _changes.size()};
}

void Ledger::OnTap(Vec2 pixel) {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  const Ref<Object> met = app && UIRoot::Find() ? UICamera::MeetAny(pixel).object : nullptr;
  // Taps do not count until the server has answered, and the result is on the screen.
  if (!met || app->IsBusyConnecting() || InputBlocker::Count() > 0) return;
  ReadOfferOfFight();
  CheckPrice(_complaints);  // by now, everything received is on the screen
  _price.reset();           // if it is still there, the player has declined
  Ref<CurrencyButton> price = met->GetInParents<CurrencyButton>();
  if (price && price->IsValid() && price->IsEnableState()) {
    _price = Promise{{}, _changes.size()};
    for (const Currency& cost : price->Costs()) _price->amounts[cost.Type] -= cost.Value;
  }
  const Ref<Component> card = CardAbove(met, cards);
  if (!card) return _cards.clear();
  _cards.push_back({SaidBelow(card->Owner()), _changes.size()});
}

// --- whether both match

std::vector<std::string> Ledger::Check() {
  std::vector<std::string> complaints;
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (_isClosed || !app || app->IsRestarting() || !app->GetProfile().IsLoaded()) return complaints;
  complaints.swap(_complaints);
  // While the wheel turns, the screen does not show yet what the player wins in return for the price.
  if (InputBlocker::Count() == 0) CheckPrice(complaints);
  CheckPromise(complaints);
  CheckShelves(complaints);
  return complaints;
}

void Ledger::CheckPrice(std::vector<std::string>& complaints) {
  if (!_price || _price->isMet || _changes.size() == _price->madeAt)
    return;  // a question may come before the payment
  _price->isMet = true;
  const auto isMetWith = [&](const Ref<RewardShelf>& shelf) {
    return HaveCome(With(SaidBelow(shelf->Owner()), _price), _price->madeAt);
  };
  if (HaveCome(_price->amounts, _price->madeAt) || std::ranges::any_of(Shelves(), isMetWith)) return;
  complaints.push_back("The price said" + Told(_price->amounts) + ", and it was" + Told(_changes.back()));
}

void Ledger::CheckPromise(std::vector<std::string>& complaints) {
  if (_cards.empty() || _changes.size() == _cards.front().madeAt) return;
  const std::vector<Promise> tapped = std::exchange(_cards, {});  // some have nothing to collect yet
  const auto hasCome = [this](const Promise& card) { return HaveCome(card.amounts, card.madeAt); };
  if (std::ranges::any_of(tapped, hasCome)) return;
  complaints.push_back("A card promised" + Told(tapped.back().amounts) + ", and there came" +
                       Told(_changes.back()));
}

void Ledger::CheckShelves(std::vector<std::string>& complaints) {
  constexpr size_t longAgo = 12;
  const size_t since = _changes.size() - std::min(_changes.size(), longAgo);
  for (const Ref<RewardShelf>& shelf : Shelves()) {
    if (std::ranges::count(_seen, Ref<Object>(&shelf->Owner())) > 0) continue;
    _seen.emplace_back(&shelf->Owner());
    const Amounts shown = SaidBelow(shelf->Owner());
    if (!shown.empty() && CardAbove(&shelf->Owner(), results)) CheckFight(complaints);
    if (HaveCome(shown, since) || HaveCome(With(shown, _price), since)) continue;
    complaints.push_back("The player was given" + Told(shown) + ", and there came" +
                         Told(_changes.empty() ? Amounts() : _changes.back()));
  }
}

// Checks the rewards of a victory. The trophies are read from the battle's result, because the number that
// the player owns is updated only in the arena.
void Ledger::CheckFight(std::vector<std::string>& complaints) {
  if (!_fight) return;
  const Promise fight = *std::exchange(_fight, std::nullopt);
  const int64_t trophies = App().GetBattleManager().BattleModel()->BattleResults()->AttackerVictoryPointGain;
  if (HaveCome(fight.amounts, fight.madeAt) && (fight.trophies.empty() || IsWithin(trophies, fight.trophies)))
    return;
  complaints.push_back("A victory was to bring" + Told(fight.amounts) + " and trophies " + fight.trophies +
                       ", and there came" + Told(_changes.empty() ? Amounts() : _changes.back()) + " and " +
                       std::to_string(trophies));
}
