#include "game/arena/BonusPvPCharacterScheduleManager.h"

#include "game/cellar/LoggingManager.h"
#include "game/cellar/ServerTime.h"
#include "game/common/App.h"
#include "game/common/Managed.h"
#include "game/data/config/RuntimeVarsManager.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/records/PvPEventDataPrototype.h"
#include "game/profile/Profile.h"

static const Managed<BonusPvPCharacterScheduleManager> schedule(
    {.tearDown = &BonusPvPCharacterScheduleManager::Teardown});

BonusPvPCharacterScheduleManager& OstrelApp::GetBonusPvPCharacterScheduleManager() const {
  return schedule.Of(*this);
}

bool BonusPvPCharacterScheduleManager::IsFeatureActive() const {
  return App().GetRuntimeVarsManager().GetVar("PVP_CHARACTER_BONUS_ACTIVE").AsBoolean();
}

void BonusPvPCharacterScheduleManager::GetBonusPvPCharacterSchedules() {
  if (!IsFeatureActive()) return;
  const Profile::OnReply failed(
      [](const Json::Value&) { LoggingManager::LogWarning("Error while getting Bonus PvP Schedules"); });
  App().GetProfile().SendProfileTransaction("UserController", "GetBonusPvpSchedules", {},
                                            {this, &BonusPvPCharacterScheduleManager::Load}, failed, true);
}

void BonusPvPCharacterScheduleManager::Load(const Json::Value& result) {
  _activeSchedules.clear();
  for (const Json::Value& record : result["schedules"].Elements()) {
    BonusCharacterSchedule schedule{record["campaignId"].Text(), record["timeWindowStart"].AsLong(),
                                    record["timeWindowSize"].AsLong()};
    for (const Json::Value& hero : record["characters"].Elements())
      schedule.characters.push_back(hero["characterProtoId"].Text());
    _activeSchedules.push_back(std::move(schedule));
  }
}

std::vector<std::string> BonusPvPCharacterScheduleManager::GetBonusPvPCharacters(
    std::string_view campaignId) const {
  std::vector<std::string> heroes;
  for (const BonusCharacterSchedule& schedule : _activeSchedules) {
    const int64_t start = schedule.timeWindowStart;
    if (schedule.campaignId != campaignId || ServerTime::Now <= start ||
        ServerTime::Now >= start + schedule.timeWindowSize) {
      continue;
    }
    heroes.insert(heroes.end(), schedule.characters.begin(), schedule.characters.end());
  }
  return heroes;
}

std::vector<std::string> BonusPvPCharacterScheduleManager::GetBonusCharactersOf(
    const std::string& eventId) const {
  const auto event =
      IsFeatureActive() ? App().GetProtoDB().GetPrototype<PvPEventDataPrototype>(eventId) : nullptr;
  return event ? GetBonusPvPCharacters(event->campaignId) : std::vector<std::string>();
}

bool BonusPvPCharacterScheduleManager::IsBonusCharacter(const std::string& eventId,
                                                        const std::string& heroProtoId) const {
  return std::ranges::count(GetBonusCharactersOf(eventId), heroProtoId) > 0;
}
