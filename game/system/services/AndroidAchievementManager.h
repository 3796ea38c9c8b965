#pragma once

#include "engine/services/GamesPlatform.h"
#include "game/cellar/DataLoader.h"
#include "game/cellar/Listening.h"
#include "json/Enum.h"

class OstrelApp;

// The game's achievements on the games platform. The player earns each by winning a certain battle while
// signed in.
class AndroidAchievementManager final : public Tracked {
 public:
  JSON_MEMBER_ENUM(AchievementType, BattleComplete);

  struct AchievementData {
    std::string ID;
    std::string GooglePlayGamesID;  // its id on the platform
    std::string Name, Description;  // text ids
    AchievementType Type = AchievementType::BattleComplete;
    std::string Value;  // the battle's id
    int32_t Points = 0;
    std::optional<GamesPlatform::Achievement> AchievementRef;  // once the platform has sent it
  };

  void Setup(OstrelApp& app);
  void Teardown();
  void ReloadData(const DataLoader& load);

  void GetAchievementsFromServer(Action<> callback);  // calls back at once if the player is signed out
  void ShowAchievementUI();
  const std::vector<AchievementData>& AchievementDataList() const { return _achievementDataList; }
  const AchievementData* GetAchievementData(AchievementType type, std::string_view value) const;

 private:
  void OnFileLoaded(const DataFile& file);
  void OnBattleFinished(const std::string& battle);  // a battle that the player won
  void OnAchievementsLoaded(const std::vector<GamesPlatform::Achievement>& achievements);

  Listening _heard;
  std::vector<AchievementData> _achievementDataList;
};
