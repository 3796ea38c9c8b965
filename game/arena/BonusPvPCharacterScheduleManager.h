#pragma once

#include "engine/base/Tracked.h"
#include "json/Value.h"

// Which heroes bring more trophies in a tournament, and when.
class BonusPvPCharacterScheduleManager final : public Tracked {
 public:
  void Teardown() { _activeSchedules.clear(); }

  bool IsFeatureActive() const;
  void GetBonusPvPCharacterSchedules();  // asks the server, while the feature is active
  // Prototypes of those who do now, by the tournament's campaign.
  std::vector<std::string> GetBonusPvPCharacters(std::string_view campaignId) const;
  // The same by the tournament itself; nobody for the id of a battle that is none.
  std::vector<std::string> GetBonusCharactersOf(const std::string& eventId) const;
  bool IsBonusCharacter(const std::string& eventId, const std::string& heroProtoId) const;

 private:
  struct BonusCharacterSchedule {
    std::string campaignId;
    int64_t timeWindowStart, timeWindowSize;  // in the server's time
    std::vector<std::string> characters;
  };

  void Load(const Json::Value& result);

  std::vector<BonusCharacterSchedule> _activeSchedules;
};
