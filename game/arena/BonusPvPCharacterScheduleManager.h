#pragma once

#include "engine/base/Tracked.h"
#include "json/Value.h"

// Which heroes win more trophies in a tournament, and when.
class BonusPvPCharacterScheduleManager final : public Tracked {
 public:
  void Teardown() { _activeSchedules.clear(); }

  bool IsFeatureActive() const;
  void GetBonusPvPCharacterSchedules();  // asks the server if the feature is active
  // The prototypes of the heroes who have this bonus now, by the tournament's campaign.
  std::vector<std::string> GetBonusPvPCharacters(std::string_view campaignId) const;
  // The same, by the tournament itself. Empty for the id of an ordinary battle.
  std::vector<std::string> GetBonusCharactersOf(const std::string& eventId) const;
  bool IsBonusCharacter(const std::string& eventId, const std::string& heroProtoId) const;

 private:
  struct BonusCharacterSchedule {
    std::string campaignId;
    int64_t timeWindowStart, timeWindowSize;  // in server time
    std::vector<std::string> characters;
  };

  void Load(const Json::Value& result);

  std::vector<BonusCharacterSchedule> _activeSchedules;
};
