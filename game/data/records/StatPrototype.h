#pragma once

#include "game/cellar/HeroStat.h"
#include "game/data/records/Prototype.h"

// The name of a stat, and what it adds to a hero's power.
class StatPrototype : public Prototype {
 public:
  TextId Name;
  TextId Abbreviation;  // what the screens show
  TextId Description;
  ::HeroStat HeroStat = ::HeroStat::None;
  bool IsInteger = false;
  float PowerScoreOffset = 0;
  float PowerScoreMultiplier = 0;

  static void Describe(Type<StatPrototype>& type);

 private:
  void OnSetup(const Json::Value& data, const ProtoDBManager& protoDB) override;
};
