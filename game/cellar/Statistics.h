#pragma once

#include "engine/base/Tracked.h"
#include "json/Value.h"

class CharacterInstance;
struct Currency;

// Receives what the player does, for statistics. This class ignores it, because statistics are optional.
class Statistics : public Tracked {
 public:
  using Text = const std::string&;
  using Costs = const std::vector<Currency>&;
  using Hero = const CharacterInstance&;

  static constexpr const char* st1Economy = "economy";
  static constexpr const char* st2Store = "store";

  struct TeamChange {
    std::string characterId;
    int32_t teamIndex = 0, teamPosition = 0;
    std::string teamName;
  };

  static Statistics& Current();
  static void Use(const Ref<Statistics>& statistics);  // for as long as the object exists

  virtual void AddCurrency(Text /*rewardId*/, Text /*st2*/, Text /*st3*/, const Json::Value& /*extraData*/,
                           int32_t /*v*/) {}
  virtual void CharacterRankUp(Hero, Costs, int32_t /*remainingShards*/) {}
  virtual void CharacterLevelUp(Hero, Costs) {}
  virtual void ApplyHeroXP(Hero, Costs) {}
  virtual void GearRankUp(Hero, Costs) {}
  virtual void GearLevelUp(Hero, Text /*gearProtoId*/, Costs) {}
  virtual void TrackLoginBonus(const Json::Value& /*loginBonusData*/) {}
  virtual void TrackSeenFlag(Text /*flag*/) {}
  virtual void AssignSuperteam(const TeamChange&) {}
  virtual void RemoveSuperteam(const TeamChange&) {}
  virtual void InsufficientCurrency(Costs, Text /*analyticsSt1*/, Text /*analyticsSt2*/) {}
  virtual void TrackInspectProfile(Text /*inspectName*/, Text /*id*/, Text /*previousMenuName*/,
                                   Text /*menuAction*/) {}
  virtual void TrackNativeShare(Text /*name*/) {}
  virtual void GlobalTrack(Text /*n*/, int32_t /*v*/, Text /*st1*/, Text /*st2*/ = "", Text /*st3*/ = "",
                           Json::Value /*data*/ = {}, uint8_t /*l*/ = 0) {}
  virtual void QualityDetected(Text /*description*/) {}
};
