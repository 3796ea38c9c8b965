#pragma once

#include "game/cellar/Listening.h"
#include "game/data/records/Currency.h"
#include "json/OrderedMap.h"

class CharacterInstance;
class OstrelApp;
class XPItemPrototype;

// What one of the player's heroes is to learn from: a cart of experience items, what it costs, and what would
// become of the hero. Heroes go by their prototypes.
class HeroLevelUpUC final : public Tracked {
 public:
  using Id = const std::string&;
  using Selection = Json::OrderedMap<int32_t>;  // how many of each item

  struct XpItemData {
    std::string ProtoId;
    int32_t TotalCount = 0;         // that the player has
    int32_t ShoppingCartCount = 0;  // that lie in the cart
    bool IsSelected = false;        // their number is being chosen
    int32_t GetRemainingCount() const { return TotalCount - ShoppingCartCount; }
  };

  void Setup(OstrelApp& app);
  void Teardown();

  // Every item that the player has had since the game started.
  const Json::OrderedMap<XpItemData>& InventoryXpItem() const { return _items; }
  const XpItemData& LineOf(Id item) const { return _items.at(item); }

  // --- the hero
  bool IsMaxLevel(Id hero) const;
  std::string WhatOpensMore(Id hero) const;       // beyond the top level; "" for nothing
  bool HasEnoughXPToCoverLevelUp(Id hero) const;  // all items together are worth the next level
  int64_t MaxXpForLevel(Id hero, int32_t level) const;
  int64_t GetAmountXPFromItem(Id hero, Id item) const;

  // --- the cart
  void UpdateXpItemShoppingCartCount(Id item, int32_t quantityToApply);
  void ResetShoppingCart();
  bool IsShoppingCartEmpty() const;
  void SetSelected(Id item);  // "" for none
  // In place of what was in it. Unless a book may be wasted, the hero may stay short of the top level.
  Selection AutoSelect(Id hero, bool mayWaste);

  // --- what would become of the hero
  struct Potential {
    int32_t level;
    int64_t xp;  // in that level
  };
  Potential GetPotential(Id hero) const;
  int64_t AppliedXP(Id hero) const;
  int64_t XPToMaxLevel(Id hero) const;                    // that the cart still leaves room for
  int32_t GetQuantityToMaxLevel(Id hero, Id item) const;  // those in the cart included
  bool IsWastingHalfXpItem(Id hero, Id item) const;

  // --- the price, which the server reckons for itself. What goes beyond the highest level costs nothing.
  Currency GetCurrencyForShoppingCart(Id hero) const;
  bool CanAffordShoppingCart(Id hero) const;
  void ApplyXPToCharacter(Id hero);

 private:
  std::shared_ptr<CharacterInstance> HeroOf(Id hero) const;
  std::shared_ptr<const XPItemPrototype> ItemOf(Id item) const;
  int32_t MaxLevelOf(const CharacterInstance& hero) const;
  int32_t NextLevelThatRaisesHeroes() const;
  int64_t XPBetween(const CharacterInstance& hero, int32_t from, int32_t to) const;
  int32_t GetShoppingCartPrice(const CharacterInstance& hero) const;
  Selection GenerateApplyAllXPItemsList(Id hero, bool mayWaste) const;
  void UpdateXpItemDictionnary();
  void OnApplied(Id hero, int32_t oldLevel, int64_t oldXp);

  Json::OrderedMap<XpItemData> _items;
  Listening _heard;
};
