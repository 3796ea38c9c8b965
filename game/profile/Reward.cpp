#include "game/profile/Reward.h"

void Reward::Describe(::Type<Reward>& type) {
  JSON_FIELDS(Reward, ID, Type, Amount, Rank);
}

void Json::FieldOf<Reward>::Read(Reward& reward, const Value& value, Reading& reading) {
  if (!value.IsObject()) return reading.Problem("a reward is expected");
  TypeInfo::Of<Reward>().Read(&reward, value, reading);
  if (reward.Type != "XP" && reward.Type != "Trophy") reading.Names(reward.Type, reward.ID);
}
