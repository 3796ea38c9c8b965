#pragma once

#include "game/data/records/Prototype.h"

// What may drop, and how likely it is. The server draws from it; the client only shows it.
class LootTablePrototype : public Prototype {
 public:
  struct ItemAndWeight {
    Lower<ItemId> Item;
    AtLeast<1> Weight;
    AtLeast<1> Amount;
    AtLeast<0> Rank;
    static void Describe(Type<ItemAndWeight>& type);
  };

  std::vector<ItemAndWeight> ItemsAndWeights;
  AtLeast<1> RollCount;
  std::vector<Id<LootTablePrototype>> AdditionalRolls;

  static void Describe(Type<LootTablePrototype>& type);
};
