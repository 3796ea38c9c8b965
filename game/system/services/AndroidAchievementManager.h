#pragma once

#include "engine/services/GamesPlatform.h"
#include "game/cellar/DataLoader.h"
#include "game/cellar/Listening.h"
#include "json/Enum.h"

class OstrelApp;

// The game's achievements on the games platform. Each is earned by winning the battle that it names, while
// the player is signed in.
class AndroidAchievementManager final : public Tracked {
 public:
  JSON_MEMBER_ENUM(AchievementType, BattleComplete);

  struct AchievementData {
    std::string ID;
    std::string GooglePlayGamesID;  // the platform's
    std::string Name, Description;  // text ids
    AchievementType Type = AchievementType::BattleComplete;
    std::string Value;  // the battle
    int32_t Points = 0;
    std::optional<GamesPlatform::Achievement> AchievementRef;  // once the platform has told of it
  };

  void Setup(OstrelApp& app);
  void Teardown();
  void ReloadData(const DataLoader& load);

  void GetAchievementsFromServer(Action<> callback);  // at once while signed out
  void ShowAchievementUI();
  const std::vector<AchievementData>& AchievementDataList() const { return _achievementDataList; }
  const AchievementData* GetAchievementData(AchievementType type, std::string_view value) const;

 private:
  void OnFileLoaded(const DataFile& file);
  void OnBattleFinished(const std::string& battle);  // that was won
  void OnAchievementsLoaded(const std::vector<GamesPlatform::Achievement>& achievements);

  Listening _heard;
  std::vector<AchievementData> _achievementDataList;
};
