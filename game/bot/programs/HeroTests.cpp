// Programs that take pictures of every hero, for somebody to check.
#include "game/bot/programs/BotProgram.h"

namespace {

constexpr const char* company[] = {"ashka", "brannoch", "garrick", "ivorin", "maelis",   "odrun",
                                   "pell",  "runa",     "selwyn",  "vesh",   "thessaly", "ysolde"};
constexpr const char* trained[] = {"ashka", "garrick", "odrun", "pell", "thessaly"};

void LookAtEverybody(SmokeTool& bot) {
  for (const char* hero : company) {
    bot.GoToHeroesScreen();
    bot.GoToHeroProfileForId(hero);
    bot.ProfileCharacter();
    bot.SaveScreenshot();
    bot.GoHome();
  }
}

// Shows all heroes as they join, and again with everything improved.
struct QAFullHeroModelsTest final : BotProgram {
  void Program(SmokeTool& bot) override {
    bot.WaitForSkyholmLoad();
    bot.DebugUnlockCharacters();
    LookAtEverybody(bot);
    bot.DebugMaxOutCharacters();
    LookAtEverybody(bot);
  }
};

struct InitialTeamProfileScreenTest final : BotProgram {
  void Program(SmokeTool& bot) override {
    bot.WaitForSkyholmLoad();
    bot.DebugUnlockCharacters();
    bot.GoToHeroesScreen();
    bot.SaveScreenshot();
    bot.GoHome();
    for (const char* hero : {"brannoch", "selwyn", "ashka"}) {
      bot.GoToHeroesScreen();
      bot.GoToHeroProfileForId(hero);
      bot.SaveScreenshot();
      bot.ProfileCharacter();
      bot.GoHome();
    }
  }
};

// Raises five heroes from their first star to their last.
struct QAFullHeroRankUpTest final : BotProgram {
  void Program(SmokeTool& bot) override {
    bot.WaitForSkyholmLoad();
    bot.DebugUnlockCharacters();
    bot.DebugGrantShards();
    bot.GoToHeroesScreen();
    for (const char* hero : trained) {
      bot.GoToHeroProfileForId(hero);
      bot.DebugGrantCurrency();
      for (int step = 0; step < 5; ++step) {
        bot.TriggerButton("Button", 0);
        if (step == lastOfHero) bot.TriggerButton("CloseButton", 0);
        if (step == firstOfLegend) bot.WaitForSeconds(5);
        bot.TriggerButton("CloseButton", 0);
        if (step == lastOfHero) bot.TriggerButton("BecomeALegendButton", 0);
      }
      bot.TriggerButton("BackButton", "YearbookSmokeState", 0);
    }
    bot.GoHome();
  }

  static constexpr int lastOfHero = 3, firstOfLegend = 4;
};

// Teaches the same five heroes everything. A skill that is complete has no button any more, so the last
// button belongs to the next one.
struct QAFullAbilityLevelUpTest final : BotProgram {
  void Program(SmokeTool& bot) override {
    bot.WaitForSkyholmLoad();
    bot.DebugUnlockCharacters();
    bot.DebugMaxOutCharacters();
    bot.GoToHeroesScreen();
    for (const char* hero : trained) {
      bot.GoToHeroProfileForId(hero);
      bot.TriggerButton("heroability1", 0);
      bot.DebugGrantCurrency();
      for (int i = 0; i < 6; ++i) bot.DebugGiveMaterials();
      for (int move = 0; move < 4; ++move) {
        bot.TriggerButton("LevelUpButton", 0);
        for (int level = 0; level < 4; ++level) bot.TriggerButton("UpgradeButton", 0);
        bot.TriggerButton("Button", 0);
        for (int star = 0; star < 2; ++star) bot.TriggerButton("LegendaryButton", 0);
      }
      bot.TriggerButton("BackButton", 0);
      bot.TriggerButton("BackButton", "YearbookSmokeState", 0);
    }
    bot.GoHome();
  }
};

// Shows three heroes wherever a new player sees them, as they join and again with everything improved.
struct QAInitialHeroTest final : BotProgram {
  void Program(SmokeTool& bot) override {
    bot.WaitForSkyholmLoad();
    bot.DebugUnlockCharacters();
    MeetThem(bot);
    bot.DebugMaxOutCharacters();
    MeetThem(bot);
  }

 private:
  const Team initial = {"brannoch", "selwyn", "ashka"};

  void MeetThem(SmokeTool& bot) const {
    bot.GoToHeroesScreen();
    for (const std::string& hero : initial) {
      bot.GoToHeroProfileForId(hero);
      bot.WaitForSeconds(5);
      bot.SaveScreenshot();
      bot.TriggerButton("BackButton", "YearbookSmokeState", 0);
    }
    bot.GoHome();
    bot.GoToCampaignMap();
    bot.GoToSuperTeamScreen();
    bot.BuildSuperteamForIDs(initial, 0);
    bot.TriggerButton("team2", 0);
    bot.TriggerButton("team1", "SuperTeamSmokeState", 0);
    bot.SaveScreenshot();
    bot.GoToBattle();
    bot.WaitForBattleToLoad();
    bot.WaitForBeamIn(5);
    bot.WaitForSeconds(2);
    bot.SaveScreenshot();
    LeaveBattle(bot);
  }

  static void LeaveBattle(SmokeTool& bot) {
    bot.TriggerButton("Pause Button", 0);
    bot.TriggerButton("Button", 0);  // makes the team retreat
    bot.TriggerButton("HomeButton", "SkyholmSmokeState", 0);
    bot.ForceSmokeState("WaitForSkyholmLoadSmokeState");
    bot.WaitForSkyholmLoad();
  }
};

const Json::Registered<QAFullHeroModelsTest> models;
const Json::Registered<InitialTeamProfileScreenTest> initialTeam;
const Json::Registered<QAFullHeroRankUpTest> rankUp;
const Json::Registered<QAFullAbilityLevelUpTest> abilities;
const Json::Registered<QAInitialHeroTest> initialHeroes;

}  // namespace
