#include "game/system/services/AndroidAchievementManager.h"

#include "game/cellar/Files.h"
#include "game/cellar/LoggingManager.h"
#include "game/combat/sim/BattleModel.h"
#include "game/common/Managed.h"
#include "game/data/config/ConfigFile.h"
#include "game/net/client/InfoService.h"
#include "game/system/services/AchievementsHub.h"
#include "json/Converter.h"

static const Managed<AndroidAchievementManager> achievements(
    {.setUp = &AndroidAchievementManager::Setup,
     .loadData = &AndroidAchievementManager::ReloadData,
     .tearDown = &AndroidAchievementManager::Teardown});

AndroidAchievementManager& OstrelApp::GetAndroidAchievementManager() const {
  return achievements.Of(*this);
}

void AndroidAchievementManager::Setup(OstrelApp& app) {
  _heard.On(app.GetEventManager(), BattleModel::OnBattleFinishedEventName,
            {this, &AndroidAchievementManager::OnBattleFinished});
}

void AndroidAchievementManager::Teardown() {
  _heard.End();
  _achievementDataList.clear();
}

// --- the game's own list

void AndroidAchievementManager::ReloadData(const DataLoader& load) {
  load(Files::achievementDataFile, {this, &AndroidAchievementManager::OnFileLoaded});
}

void AndroidAchievementManager::OnFileLoaded(const DataFile& file) {
  ReadConfigFile(file, [this](const Json::Value& records) {
    const char* platformId =
        InfoService::isExternalEnvironment ? "ProdGooglePlayGamesID" : "DevGooglePlayGamesID";
    _achievementDataList.clear();
    for (const Json::Value& record : records.Elements()) {
      _achievementDataList.push_back({.ID = record["AchievementID"].Text(),
                                      .GooglePlayGamesID = record[platformId].Text(),
                                      .Name = record["Name"].Text(),
                                      .Description = record["Description"].Text(),
                                      .Type = Json::Converter::AsEnum<AchievementType>(record["Type"]),
                                      .Value = record["Value"].Text(),
                                      .Points = record["Points"].AsInt()});
    }
  });
}

const AndroidAchievementManager::AchievementData* AndroidAchievementManager::GetAchievementData(
    AchievementType type, std::string_view value) const {
  const auto found = std::ranges::find_if(_achievementDataList, [&](const AchievementData& achievement) {
    return achievement.Type == type && achievement.Value == value;
  });
  return found == _achievementDataList.end() ? nullptr : &*found;
}

// --- the platform's

void AndroidAchievementManager::GetAchievementsFromServer(Action<> callback) {
  if (!GamesPlatform::Authenticated()) return callback();
  std::vector<std::string> ids;
  for (const AchievementData& achievement : _achievementDataList)
    ids.push_back(achievement.GooglePlayGamesID);
  const auto loaded = [this, callback](const std::vector<GamesPlatform::Achievement>& achievements) {
    OnAchievementsLoaded(achievements);
    callback();
  };
  GamesPlatform::LoadAchievements(ids, {this, loaded});
}

void AndroidAchievementManager::OnAchievementsLoaded(
    const std::vector<GamesPlatform::Achievement>& achievements) {
  for (const GamesPlatform::Achievement& achievement : achievements) {
    const auto own =
        std::ranges::find(_achievementDataList, achievement.id, &AchievementData::GooglePlayGamesID);
    if (own != _achievementDataList.end()) own->AchievementRef = achievement;
  }
}

void AndroidAchievementManager::OnBattleFinished(const std::string& battle) {
  const auto won = std::ranges::find(_achievementDataList, battle, &AchievementData::Value);
  if (won == _achievementDataList.end() || !won->AchievementRef || won->AchievementRef->completed) return;
  won->AchievementRef->completed = true;
  GamesPlatform::ReportProgress(won->GooglePlayGamesID, 100, [](bool success) {
    LoggingManager::Log(std::string("AndroidAchievementManager::ProgressReported(") +
                        (success ? "True" : "False") + ")");
  });
}

void AndroidAchievementManager::ShowAchievementUI() {
  AchievementsHub::Show();
}
