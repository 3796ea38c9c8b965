#pragma once

#include "game/cellar/Event.h"
#include "game/cellar/HeroStat.h"

class IProfile;
class OstrelApp;

// What a hero's gear gives.
// later: its recipes and costs; crafting and levelling up
class HeroGearController {
 public:
  static constexpr EventName<> GearLeveledUp{"GearLeveledUp"};

  struct GearStats {
    HeroStat heroStat;
    float Value;
  };

  void Setup(const OstrelApp& app) { _app = &app; }

  bool IsMaxLevel(std::string_view characterProtoID, IProfile& profile) const;
  // Every piece is made, the hero is far enough, and the price can be paid.
  bool CanLevelUpGear(std::string_view characterProtoID, IProfile& profile) const;
  // Nothing for a piece that the hero has not made yet.
  std::vector<GearStats> GetGearStats(std::string_view characterProtoID, std::string_view gearProtoID,
                                      IProfile& profile) const;

 private:
  const OstrelApp* _app = nullptr;
};
