#pragma once

#include "json/Type.h"

// One thing that is granted or offered: so many of a currency, of a hero's shards, of an item.
struct Reward {
  std::string ID;    // of the record that Type names
  std::string Type;  // "Currency", "Shard", "XP", "XPItem", "Material", "Character" or "Trophy"
  int64_t Amount = 0;
  int32_t Rank = 0;

  static void Describe(::Type<Reward>& type);
};

template <>
struct Json::FieldOf<Reward> : PlainField<Reward> {
  static void Read(Reward& reward, const Value& value, Reading& reading);
  static Value Write(const Reward& reward) { return TypeInfo::Of<Reward>().Write(&reward); }
};
