#pragma once

#include "game/cellar/BattleWords.h"
#include "game/data/records/Prototype.h"

// What heroes learn from; those of its damage type learn more.
class XPItemPrototype : public Prototype {
 public:
  TextId Name;
  TextId Description;
  SpriteId Icon;
  int32_t Rank = 0;
  BattleWords::DamageType DamageType = BattleWords::DamageType::Unset;
  int64_t XPValue = 0;
  float XPSCRatio = 0;        // price for each point of experience
  float DamageTypeBonus = 0;  // 0.5: half as much again

  static void Describe(Type<XPItemPrototype>& type);

 private:
  void OnSetup(const Json::Value& data, const ProtoDBManager& protoDB) override;
};
