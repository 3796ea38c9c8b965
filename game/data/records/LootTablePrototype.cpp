#include "game/data/records/LootTablePrototype.h"

static const Json::Registered<LootTablePrototype> registered;

void LootTablePrototype::ItemAndWeight::Describe(Type<ItemAndWeight>& type) {
  type.Field("item", &ItemAndWeight::Item);
  type.Field("weight", &ItemAndWeight::Weight);
  type.Field("amount", &ItemAndWeight::Amount);
  type.Field("rank", &ItemAndWeight::Rank);
}

void LootTablePrototype::Describe(Type<LootTablePrototype>& type) {
  type.Base<Prototype>();
  type.Field("itemsAndWeights", &LootTablePrototype::ItemsAndWeights);
  JSON_FIELDS(LootTablePrototype, RollCount, AdditionalRolls);
}
