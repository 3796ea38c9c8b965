#pragma once

#include "game/cellar/BattleWords.h"
#include "game/data/records/Prototype.h"

// An item that gives a hero experience, and more of it to heroes with the item's damage type.
class XPItemPrototype : public Prototype {
 public:
  TextId Name;
  TextId Description;
  SpriteId Icon;
  AtLeast<1> Rank;
  BattleWords::DamageType DamageType = BattleWords::DamageType::Unset;
  AtLeast<1, int64_t> XPValue;
  AtLeast<0, float> XPSCRatio;        // price for each point of experience
  AtLeast<0, float> DamageTypeBonus;  // 0.5: half as much again

  static void Describe(Type<XPItemPrototype>& type);

 private:
  void OnSetup(const Json::Value& data, const ProtoDBManager& protoDB) override;
};
