#include "game/data/records/Reward.h"

#include "engine/device/Culture.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/records/XPItemPrototype.h"

namespace {

constexpr std::string_view order[] = {Reward::RewardCharacter, Reward::RewardPlayerXP, Reward::RewardCurrency,
                                      Reward::RewardShard,     Reward::RewardTrophy,   Reward::RewardMaterial,
                                      Reward::RewardXp};

}  // namespace

void Reward::Describe(::Type<Reward>& type) {
  JSON_FIELDS(Reward, ID, Type, Amount, Rank);
}

void Json::FieldOf<Reward>::Read(Reward& reward, const Value& value, Reading& reading) {
  if (!value.IsObject()) return reading.Problem("a reward is expected");
  TypeInfo::Of<Reward>().Read(&reward, value, reading);
  if (reward.Amount < 1) reading.Problem("nothing would be given");
  if (reward.Type != "XP" && reward.Type != "Trophy") reading.Names(reward.Type, reward.ID);
}

Reward Reward::FromJson(const Json::Value& record) {
  Reward reward;
  reward.ID = record["ID"].Text();
  reward.Type = record["Type"].Text();
  reward.Amount = record["Amount"].AsLong();
  reward.Rank = record["Rank"].AsInt();
  return reward;
}

Json::Value Reward::ToJson() const {
  return Json::Value::Object(
      {{"ID", ID}, {"Type", Type}, {"Amount", Json::Factory::CreateLong(Amount)}, {"Rank", Rank}});
}

std::string Reward::ToString() const {
  return "[Reward " + ID + ", " + std::to_string(Amount) + " x " + Type + " at rank " + std::to_string(Rank) +
         "]";
}

std::string Reward::GetPotentialRange() const {
  return potentialRange.empty() ? std::to_string(Amount) : potentialRange;
}

void Reward::SetPotentialRange(std::string range) {
  potentialRange = std::move(range);
  const size_t middle = potentialRange.find('-');
  if (middle == std::string::npos) return;
  const std::string from = potentialRange.substr(0, middle);
  const std::string to = potentialRange.substr(middle + 1, potentialRange.find('-', middle + 1) - middle - 1);
  if (from == to) potentialRange = from;
}

bool Reward::IsValidRewardType(std::string_view type) {
  return type != RewardCharacter && std::ranges::find(order, type) != std::end(order);
}

bool Reward::ComesBefore(const Reward& a, const Reward& b, const ProtoDBManager& protoDB) {
  // Rewards without a type come last, after those with an unknown type.
  const auto placeOf = [](const Reward& reward) {
    return std::pair(reward.Type.empty(), std::ranges::find(order, reward.Type) - order);
  };
  if (placeOf(a) != placeOf(b)) return placeOf(a) < placeOf(b);
  if (a.Rank != b.Rank) return a.Rank < b.Rank;
  if (a.Type != RewardXp) return Culture::Compare(a.ID, b.ID) < 0;
  const auto experienceOf = [&protoDB](const Reward& reward) {
    const auto item = protoDB.GetPrototype<XPItemPrototype>(reward.ID);
    return item ? item->XPValue.number : 0;
  };
  return experienceOf(a) < experienceOf(b);
}
