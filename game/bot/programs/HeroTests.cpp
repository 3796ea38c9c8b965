// Programs that look at every hero, for somebody who goes through the pictures afterwards.
#include "game/bot/programs/BotProgram.h"

namespace {

constexpr const char* company[] = {"ashka", "brannoch", "garrick", "ivorin", "maelis",   "odrun",
                                   "pell",  "runa",     "selwyn",  "vesh",   "thessaly", "ysolde"};

void LookAtEverybody(SmokeTool& bot) {
  for (const char* hero : company) {
    bot.GoToHeroesScreen();
    bot.GoToHeroProfileForId(hero);
    bot.ProfileCharacter();
    bot.SaveScreenshot();
    bot.GoHome();
  }
}

// As they join, and at their best.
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

const Json::Registered<QAFullHeroModelsTest> models;
const Json::Registered<InitialTeamProfileScreenTest> initialTeam;

}  // namespace
