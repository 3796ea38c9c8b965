#pragma once

#include "game/data/records/Prototype.h"

// What may drop, and how likely. The server rolls; the client shows.
class LootTablePrototype : public Prototype {
 public:
  struct ItemAndWeight {
    Lower<ItemId> Item;
    int32_t Weight = 0;
    int32_t Amount = 0;
    int32_t Rank = 0;
    static void Describe(Type<ItemAndWeight>& type);
  };

  std::vector<ItemAndWeight> ItemsAndWeights;
  int32_t RollCount = 0;
  std::vector<Id<LootTablePrototype>> AdditionalRolls;

  static void Describe(Type<LootTablePrototype>& type);
};
