#pragma once

#include "game/cellar/Listening.h"
#include "game/data/records/Currency.h"
#include "json/OrderedMap.h"

class CharacterInstance;
class OstrelApp;
class XPItemPrototype;

// The cart of experience items for one of the player's heroes: what is in it, what it costs, and which level
// the hero would reach. Heroes are named by their prototypes.
class HeroLevelUpUC final : public Tracked {
 public:
  using Id = const std::string&;
  using Selection = Json::OrderedMap<int32_t>;  // how many of each item

  struct XpItemData {
    std::string ProtoId;
    int32_t TotalCount = 0;         // how many the player has
    int32_t ShoppingCartCount = 0;  // how many of them are in the cart
    bool IsSelected = false;        // the player is choosing how many to use
    int32_t GetRemainingCount() const { return TotalCount - ShoppingCartCount; }
  };

  void Setup(OstrelApp& app);
  void Teardown();

  // All items that the player has had since the game started, even if none are left.
  const Json::OrderedMap<XpItemData>& InventoryXpItem() const { return _items; }
  const XpItemData& LineOf(Id item) const { return _items.at(item); }

  // --- the hero
  bool IsMaxLevel(Id hero) const;
  std::string WhatOpensMore(Id hero) const;       // how to raise the top level; "" if nothing does
  bool HasEnoughXPToCoverLevelUp(Id hero) const;  // whether all items together are enough for the next level
  int64_t MaxXpForLevel(Id hero, int32_t level) const;
  int64_t GetAmountXPFromItem(Id hero, Id item) const;

  // --- the cart
  void UpdateXpItemShoppingCartCount(Id item, int32_t quantityToApply);
  void ResetShoppingCart();
  bool IsShoppingCartEmpty() const;
  void SetSelected(Id item);  // "" for none
  // Replaces the cart. Unless a book may be partly wasted, the hero may stay short of the top level.
  Selection AutoSelect(Id hero, bool mayWaste);

  // --- what the cart would do
  struct Potential {
    int32_t level;
    int64_t xp;  // within that level
  };
  Potential GetPotential(Id hero) const;
  int64_t AppliedXP(Id hero) const;
  int64_t XPToMaxLevel(Id hero) const;                    // after what is in the cart
  int32_t GetQuantityToMaxLevel(Id hero, Id item) const;  // including those in the cart
  bool IsWastingHalfXpItem(Id hero, Id item) const;

  // --- the price, which the server calculates by itself. Experience beyond the highest level costs nothing.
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
