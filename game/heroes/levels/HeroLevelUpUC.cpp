#include "game/heroes/levels/HeroLevelUpUC.h"

#include "game/common/App.h"
#include "game/common/HelpersTexts.h"
#include "game/common/Managed.h"
#include "game/data/records/XPItemPrototype.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "game/heroes/HeroEvents.h"
#include "game/profile/Profile.h"

static const Managed<HeroLevelUpUC> managed({.madeAnew = true,
                                             .setUp = &HeroLevelUpUC::Setup,
                                             .tearDown = &HeroLevelUpUC::Teardown});

HeroLevelUpUC& OstrelApp::GetHeroLevelUpController() const {
  return managed.Of(*this);
}

void HeroLevelUpUC::Setup(OstrelApp& app) {
  _heard.On(app.GetEventManager(), InventoryManager::InventoryLoadedEventName,
            {this, &HeroLevelUpUC::UpdateXpItemDictionnary});
}

void HeroLevelUpUC::Teardown() {
  _items.clear();
  _heard.End();
}

// Items that are used up stay in the list with a count of 0.
void HeroLevelUpUC::UpdateXpItemDictionnary() {
  EventManager& events = App().GetEventManager();
  const auto& held = App().GetProfile().InventoryManager().XPItems.Items;
  for (const auto& [id, count] : held) _items[id].ProtoId = id;
  for (auto& [id, line] : _items) {
    line.TotalCount = held.contains(id) ? held.at(id) : 0;
    if (line.ShoppingCartCount <= line.TotalCount) continue;
    line.ShoppingCartCount = line.TotalCount;
    events.TriggerEvent(HeroEvents::UpdateShoppingCart, id);
  }
  events.TriggerEvent(HeroEvents::GeneralUpdate);
}

// --- the hero

std::shared_ptr<CharacterInstance> HeroLevelUpUC::HeroOf(Id hero) const {
  return App().GetProfile().CharacterManager().GetCharacterByProtoId(hero);
}

std::shared_ptr<const XPItemPrototype> HeroLevelUpUC::ItemOf(Id item) const {
  return App().GetProtoDB().GetPrototype<XPItemPrototype>(item);
}

int32_t HeroLevelUpUC::MaxLevelOf(const CharacterInstance& hero) const {
  return hero.GetMaxLevel(App().GetProfile().GetMaxHeroLevel());
}

bool HeroLevelUpUC::IsMaxLevel(Id hero) const {
  return !HeroOf(hero)->CanLevelUp(App().GetProfile().GetMaxHeroLevel());
}

// The next player level that allows a higher hero level; 0 if there is none.
int32_t HeroLevelUpUC::NextLevelThatRaisesHeroes() const {
  const HeroLevelCostData& levels = App().GetProgressionDataManager().HeroLevelCostData();
  const int32_t level = App().GetProfile().ProfileData().Level, top = App().GetProfile().GetMaxHeroLevel();
  for (int32_t next = level + 1; next <= levels.PlayerMaxLevel(); ++next) {
    if (levels.GetPlayerLevelData(next)->MaxHeroLevel > top) return next;
  }
  return 0;
}

// The answer may be the hero's next rank, a higher player level, or both.
std::string HeroLevelUpUC::WhatOpensMore(Id id) const {
  const auto hero = HeroOf(id);
  const int32_t top = std::max(hero->Level(), MaxLevelOf(*hero));
  const bool waitsForPlayer = top >= App().GetProfile().GetMaxHeroLevel();
  const bool waitsForRank = hero->GetMaxLevel(top + 1) <= top && !hero->IsMaxRank();
  const int32_t level = waitsForPlayer ? NextLevelThatRaisesHeroes() : 0;
  if (level == 0) return waitsForRank ? T("hero_next_rank") : "";
  return T(waitsForRank ? "hero_next_rank_and_level" : "hero_next_own_level",
           {{"level", std::to_string(level)}});
}

int64_t HeroLevelUpUC::MaxXpForLevel(Id hero, int32_t level) const {
  return HeroOf(hero)->GetXPToPassLevel(level);
}

int64_t HeroLevelUpUC::GetAmountXPFromItem(Id hero, Id item) const {
  const auto record = ItemOf(item);
  return record ? HeroOf(hero)->GetXPFromItem(*record) : 0;
}

bool HeroLevelUpUC::HasEnoughXPToCoverLevelUp(Id hero) const {
  int64_t held = 0;
  for (const auto& [id, count] : App().GetProfile().InventoryManager().XPItems.Items)
    held += count * GetAmountXPFromItem(hero, id);
  return held >= MaxXpForLevel(hero, GetPotential(hero).level);
}

// --- the cart

void HeroLevelUpUC::UpdateXpItemShoppingCartCount(Id item, int32_t quantityToApply) {
  XpItemData& line = _items.at(item);
  const int32_t before = std::exchange(line.ShoppingCartCount, quantityToApply);
  if (before == quantityToApply) return;

  const std::string id = item;  // a listener may free the caller's string
  const int32_t total = line.TotalCount;
  EventManager& events = App().GetEventManager();
  if (before == 0) {
    events.TriggerEvent(HeroEvents::AddedToShoppingCart, id);
  } else if (quantityToApply == 0) {
    events.TriggerEvent(HeroEvents::RemovedToShoppingCart, id);
  }
  if (quantityToApply == total) {
    events.TriggerEvent(HeroEvents::RemovedToInventoryPanel, id);
  } else if (before == total) {
    events.TriggerEvent(HeroEvents::AddedToInventoryPanel, id);
  }
  events.TriggerEvent(HeroEvents::UpdateShoppingCart, id);
}

void HeroLevelUpUC::ResetShoppingCart() {
  for (const auto& [id, line] : _items) UpdateXpItemShoppingCartCount(id, 0);
}

bool HeroLevelUpUC::IsShoppingCartEmpty() const {
  return std::ranges::none_of(_items, [](const auto& line) { return line.second.ShoppingCartCount > 0; });
}

void HeroLevelUpUC::SetSelected(Id item) {
  for (auto& [id, line] : _items) line.IsSelected = id == item;
  App().GetEventManager().TriggerEvent(HeroEvents::UpdateShoppingCart, item);
}

HeroLevelUpUC::Selection HeroLevelUpUC::AutoSelect(Id hero, bool mayWaste) {
  ResetShoppingCart();
  const Selection chosen = GenerateApplyAllXPItemsList(hero, mayWaste);
  for (const auto& [id, count] : chosen) UpdateXpItemShoppingCartCount(id, count);
  return chosen;
}

// Prefers items of the hero's own class, then those for everybody, and the larger ones first. It takes no
// item that would be wasted by more than half. If that leaves the hero short of the top, the smallest item
// fills the gap. A book does so only if it may be wasted.
HeroLevelUpUC::Selection HeroLevelUpUC::GenerateApplyAllXPItemsList(Id hero, bool mayWaste) const {
  using DamageType = BattleWords::DamageType;
  const DamageType own = HeroOf(hero)->GetDamageType();
  std::vector<std::pair<std::tuple<bool, bool, int64_t>, std::string>> order;
  for (const auto& [id, line] : _items) {
    const DamageType type = line.TotalCount > 0 && ItemOf(id) ? ItemOf(id)->DamageType : DamageType::Unset;
    if (line.TotalCount > 0)
      order.push_back({{type != own, type != DamageType::Unset, -GetAmountXPFromItem(hero, id)}, id});
  }
  std::ranges::sort(order);

  Selection chosen;
  int64_t room = XPToMaxLevel(hero), smallest = std::numeric_limits<int64_t>::max();
  std::string filler;
  for (const auto& [rank, id] : order) {
    const int64_t amount = GetAmountXPFromItem(hero, id), held = _items.at(id).TotalCount;
    if (room <= 0 || amount <= 0) continue;
    const int64_t count = std::min((room + amount / 2) / amount, held);
    if (count > 0) chosen[id] = static_cast<int32_t>(count);
    room -= count * amount;
    if (count == held || amount >= smallest) continue;
    smallest = amount;
    filler = id;
  }
  if (room > 0 && !filler.empty() && (mayWaste || ItemOf(filler)->Rank == 1)) {
    ++chosen[filler];
    room -= smallest;
  }
  // A large book at the end may make smaller items unnecessary.
  for (auto& [id, count] : chosen) {
    const int64_t amount = GetAmountXPFromItem(hero, id);
    const auto needless = static_cast<int32_t>(std::clamp<int64_t>(-room / amount, 0, count));
    count -= needless;
    room += needless * amount;
  }
  return chosen;
}

// --- what the cart would do

int64_t HeroLevelUpUC::AppliedXP(Id hero) const {
  int64_t applied = 0;
  for (const auto& [id, line] : _items) {
    if (line.ShoppingCartCount > 0) applied += line.ShoppingCartCount * GetAmountXPFromItem(hero, id);
  }
  return applied;
}

HeroLevelUpUC::Potential HeroLevelUpUC::GetPotential(Id hero) const {
  CharacterInstance after = *HeroOf(hero);
  if (const int64_t applied = AppliedXP(hero)) after.AddXP(applied, App().GetProfile().GetMaxHeroLevel());
  return {after.Level(), after.Level() == MaxLevelOf(after) ? 0 : after.XP()};
}

int64_t HeroLevelUpUC::XPBetween(const CharacterInstance& hero, int32_t from, int32_t to) const {
  int64_t xp = 0;
  for (int32_t level = from; level < to; ++level) xp += hero.GetXPToPassLevel(level);
  return xp;
}

int64_t HeroLevelUpUC::XPToMaxLevel(Id hero) const {
  const Potential potential = GetPotential(hero);
  return XPBetween(*HeroOf(hero), potential.level, MaxLevelOf(*HeroOf(hero))) - potential.xp;
}

int32_t HeroLevelUpUC::GetQuantityToMaxLevel(Id hero, Id item) const {
  const int64_t amount = GetAmountXPFromItem(hero, item);
  const int64_t room = XPToMaxLevel(hero) + amount * _items.at(item).ShoppingCartCount;
  if (room <= 0 || amount <= 0) return 0;
  return static_cast<int32_t>(std::min<int64_t>((room + amount - 1) / amount, _items.at(item).TotalCount));
}

bool HeroLevelUpUC::IsWastingHalfXpItem(Id hero, Id item) const {
  return 2 * XPToMaxLevel(hero) < GetAmountXPFromItem(hero, item);
}

// --- the price

int32_t HeroLevelUpUC::GetShoppingCartPrice(const CharacterInstance& hero) const {
  using Line = std::pair<std::shared_ptr<const XPItemPrototype>, int32_t>;
  std::vector<Line> lines;
  for (const auto& [id, line] : _items) {
    if (line.ShoppingCartCount > 0 && ItemOf(id)) lines.emplace_back(ItemOf(id), line.ShoppingCartCount);
  }
  std::ranges::stable_sort(lines, {}, [&hero](const Line& line) {
    return std::pair(line.first->DamageType != hero.GetDamageType(), -line.first->XPValue);
  });

  int64_t left = XPBetween(hero, hero.Level(), MaxLevelOf(hero)) - hero.XP();
  int32_t price = 0;
  for (const auto& [item, count] : lines) {
    for (int32_t i = 0; i < count && left > 0; ++i) {
      const int64_t paid = std::min<int64_t>(item->XPValue, left);
      price += Helpers::RoundToInt(static_cast<float>(paid) * item->XPSCRatio);
      left -= paid;
    }
  }
  return price;
}

Currency HeroLevelUpUC::GetCurrencyForShoppingCart(Id hero) const {
  return {Currency::HeroPoints, GetShoppingCartPrice(*HeroOf(hero))};
}

bool HeroLevelUpUC::CanAffordShoppingCart(Id hero) const {
  return App().GetProfile().CanAfford({GetCurrencyForShoppingCart(hero)});
}

void HeroLevelUpUC::ApplyXPToCharacter(Id hero) {
  const std::string id = hero;
  const int32_t level = HeroOf(hero)->Level();
  const int64_t xp = HeroOf(hero)->XP();
  if (IsShoppingCartEmpty()) return OnApplied(hero, level, xp);

  Selection items;
  for (const auto& [item, line] : _items) items[item] = line.ShoppingCartCount;
  const auto onApplied = [this, id, level, xp](const Json::Value&) { OnApplied(id, level, xp); };
  const auto onRefused = [](const std::string& reason) {
    App().GetEventManager().TriggerEvent(HeroEvents::LevelUpTransactionFailed, reason);
  };
  App().GetProfile().PerformApplyXPItemsToHero(HeroOf(hero)->ID(), items, {GetCurrencyForShoppingCart(hero)},
                                               {this, onApplied}, {this, onRefused});
}

void HeroLevelUpUC::OnApplied(Id hero, int32_t oldLevel, int64_t oldXp) {
  ResetShoppingCart();
  const auto now = HeroOf(hero);
  EventManager& events = App().GetEventManager();
  events.TriggerEvent(HeroEvents::LevelUpApplyXP, {hero, oldLevel, now->Level(), oldXp, now->XP()});
  if (oldLevel < now->Level()) events.TriggerEvent(HeroEvents::LevelUp, hero);
}
