#pragma once

#include "json/Type.h"

class ProtoDBManager;

// One thing that is given or offered: an amount of a currency, of a hero's shards or of an item.
struct Reward {
  std::string ID;    // of the record that Type names
  std::string Type;  // "Currency", "Shard", "XP", "XPItem", "Material", "Character" or "Trophy"
  int64_t Amount = 0;
  int32_t Rank = 0;
  bool isFirstTimeReward = false;  // icons mark it

  static constexpr const char* RewardCharacter = "Character";
  static constexpr const char* RewardPlayerXP = "XP";
  static constexpr const char* RewardCurrency = "Currency";
  static constexpr const char* RewardShard = "Shard";
  static constexpr const char* RewardTrophy = "Trophy";
  static constexpr const char* RewardMaterial = "Material";
  static constexpr const char* RewardXp = "XPItem";

  static Reward FromJson(const Json::Value& record);
  Json::Value ToJson() const;
  std::string ToString() const;

  // The possible amounts as a text, such as "3-7", or the amount itself.
  std::string potentialRange;
  std::string GetPotentialRange() const;
  void SetPotentialRange(std::string range);

  // Whether lists of items show it. Whole heroes are shown in another way.
  static bool IsValidRewardType(std::string_view type);
  // The order for all lists of rewards.
  static bool ComesBefore(const Reward& a, const Reward& b, const ProtoDBManager& protoDB);

  static void Describe(::Type<Reward>& type);
};

// Base class of everything that has rewards.
struct RewardContainer {
  std::vector<Reward> Rewards;
};

template <>
struct Json::FieldOf<Reward> : PlainField<Reward> {
  static void Read(Reward& reward, const Value& value, Reading& reading);
  static Value Write(const Reward& reward) { return TypeInfo::Of<Reward>().Write(&reward); }
};
