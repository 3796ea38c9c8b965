#include "game/bot/programs/BotProgram.h"

namespace {

// Plays every battle of the story without going home in between. After each chapter, it plays the heroic map.
struct QAFullCampaignTest final : BotProgram {
  void Program(SmokeTool& bot) override {
    bot.WaitForSkyholmLoad();
    bot.DebugUnlockCharacters();
    bot.DebugMaxOutCharacters();
    bot.DebugLevelUpSkills();
    bot.GoToCampaignMap();
    bot.GoToSuperTeamScreen();
    for (int chapter = 1; chapter <= chapters; ++chapter) {
      for (int battle = 1; battle <= battlesOfMap; ++battle) Play(bot, battle, company);
      GoToMap(bot, "HeroicButton");
      for (int battle = 1; battle <= battlesOfMap; ++battle)
        Play(bot, battle, TeamForHeroic(chapter, battle));
      if (chapter < chapters) GoToMap(bot, "NextChapterButton");
    }
  }

 private:
  using Team = std::vector<std::string>;

  static constexpr int chapters = 3, battlesOfMap = 8;
  // No strikers and no plate, so nearly all battles allow them.
  const Team company = {"odrun", "garrick", "maelis", "thessaly"};

  Team TeamForHeroic(int chapter, int battle) const {
    if (chapter == 2 && battle == 8) return {"odrun", "ivorin", "maelis", "thessaly"};
    if (chapter == 3 && battle == 6) return {"odrun", "garrick", "ivorin", "runa"};
    return company;
  }

  static void Play(SmokeTool& bot, int battle, const Team& team) {
    bot.DebugGrantCurrency();
    bot.BuildSuperteamForIDs(team, 0);
    bot.GoToBattle();
    bot.WaitForBattleToLoad();
    bot.SetBattleAutoMode(true);
    bot.WaitForBattleToEnd();
    bot.WaitForSeconds(5);  // the screen for a new level follows the rewards
    if (battle < battlesOfMap) bot.TriggerButton("NextButton", "SuperTeamSmokeState", 0);
  }

  static void GoToMap(SmokeTool& bot, const char* button) {
    bot.TriggerButton(button, "CampaignMapSmokeState", 0);
    bot.WaitForSeconds(5);
    bot.GoToSuperTeamScreen();
  }
};
const Json::Registered<QAFullCampaignTest> registered;

}  // namespace
