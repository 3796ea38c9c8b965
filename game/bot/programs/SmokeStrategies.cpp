// Programs that go through the features of the game. The endless ones are for long tests on a device.
#include "game/bot/programs/BotProgram.h"
#include "game/devtools/measure/Instruments.h"
#include "game/devtools/measure/Profiling.h"

namespace {

void FightBattle(SmokeTool& bot, bool profilesArena = false) {
  bot.GoToCampaignMap();
  bot.GoToSuperTeamScreen();
  bot.BuildRandomSuperteam();
  bot.GoToBattle();
  bot.WaitForBattleToLoad();
  if (profilesArena) bot.ProfileEnvironment(Profiling::GetEnvironmentLayers());
  bot.SetBattleAutoMode(true);
  bot.WaitForBattleToEnd();
  bot.GoHome();
}

void LookAtHero(SmokeTool& bot) {
  bot.GoToHeroesScreen();
  bot.GoToHeroProfile();
  bot.GoHome();
}

void BrowseStore(SmokeTool& bot) {
  bot.GoToStore();
  for (int i = 0; i < 4; ++i) bot.GoToRandomStoreTab();
  bot.GoHome();
}

// Plays what a very active player does in an evening, more than nine out of ten others.
void PlayAnEvening(SmokeTool& bot) {
  bot.WaitForSkyholmLoad();
  bot.DebugGrantCurrency();
  for (int i = 0; i < 2; ++i) {
    bot.GoToMissionsScreen();
    bot.GoHome();
  }
  for (int i = 0; i < 7; ++i) {
    FightBattle(bot);
    bot.DebugGrantCurrency();
  }
  for (int i = 0; i < 7; ++i) LookAtHero(bot);
  BrowseStore(bot);
}

struct NinetiethPercentileUserSmokeStrategy final : EndlessProgram {
  void Program(SmokeTool& bot) override { PlayAnEvening(bot); }
};

struct BatteryTestSmokeStrategy final : EndlessProgram {
  void Program(SmokeTool& bot) override { PlayAnEvening(bot); }
};

struct BattleCycleSmokeStrategy final : EndlessProgram {
  void Program(SmokeTool& bot) override {
    bot.WaitForSkyholmLoad();
    bot.DebugGrantCurrency();
    FightBattle(bot);
  }
};

struct BattleScreenshotSmokeStrategy final : EndlessProgram {
  void Program(SmokeTool& bot) override {
    bot.WaitForSkyholmLoad();
    bot.DebugGrantCurrency();
    bot.GoToCampaignMap();
    bot.GoToSuperTeamScreen();
    bot.BuildRandomSuperteam();
    bot.GoToBattle();
    bot.WaitForBattleToLoad();
    bot.WaitForBeamIn(5);
    bot.SaveScreenshot();
    bot.SetBattleAutoMode(true);
    bot.WaitForBeamIn(120);
    bot.SaveScreenshot();
    bot.WaitForBattleToEnd();
    bot.GoHome();
  }
};

struct SkyholmToBattleSmokeStrategy final : BotProgram {
  void Program(SmokeTool& bot) override {
    bot.WaitForSkyholmLoad();
    FightBattle(bot, true);
  }
};

struct SkyholmToBattleToHeroesSmokeStrategy final : EndlessProgram {
  void Program(SmokeTool& bot) override {
    bot.WaitForSkyholmLoad();
    BrowseStore(bot);
    for (int i = 0; i < 4; ++i) LookAtHero(bot);
    bot.GoToCampaignMap();
    bot.GoToSuperTeamScreen();
    bot.BuildRandomSuperteam();
    for (const bool isLast : {false, true}) {
      bot.GoToBattle();
      bot.WaitForBattleToLoad();
      bot.SetBattleAutoMode(true);
      bot.WaitForBattleToEnd();
      isLast ? bot.GoHome() : bot.ReplayBattle();
    }
  }
};

struct SkyholmToHeroProfileSmokeStrategy final : EndlessProgram {
  void Program(SmokeTool& bot) override {
    bot.WaitForSkyholmLoad();
    LookAtHero(bot);
  }
};

// Opens the options and closes them.
struct SettingsUIAutomationSmokeStrategy final : EndlessProgram {
  void Program(SmokeTool& bot) override {
    bot.TriggerButtonAtPath("UIRoot(Clone)/Camera/SkyholmV2UI(Clone)/AnchorTopRight/Sprite");
    bot.TriggerButton("CloseButtonFrame", 0);
  }
};

struct HeroChallengeTestSmokeStrategy final : BotProgram {
  void Program(SmokeTool& bot) override {
    bot.WaitForSkyholmLoad();
    bot.GoToHeroChallenges();
    bot.GoToLiveChallenge("Card-00000");
  }
};

struct UpgradeEventTestSmokeStrategy final : BotProgram {
  void Program(SmokeTool& bot) override {
    bot.WaitForSkyholmLoad();
    bot.GoToUpgradeEvents();
    bot.GoToLiveChallenge("Card-00000");
  }
};

// Measures how much of the picture is drawn.
struct FillrateMeasureTestSmokeStrategy final : BotProgram {
  void Program(SmokeTool& bot) override {
    bot.AddProfilingInstrument(std::make_unique<FillrateInstrument>());
    bot.WaitForSkyholmLoad();
    bot.ProfileHardware();
  }
};

struct PvPTestSmokeStrategy final : BotProgram {
  void Program(SmokeTool& bot) override {
    bot.WaitForSkyholmLoad();
    bot.GoToPvP();
  }
};

// Tests that a failure is reported.
struct FailSmokeTestStrategy final : BotProgram {
  void Program(SmokeTool& bot) override {
    bot.WaitForSkyholmLoad();
    bot.SetBattleAutoMode(true);
  }
};

const Json::Registered<NinetiethPercentileUserSmokeStrategy> evening;
const Json::Registered<BatteryTestSmokeStrategy> battery;
const Json::Registered<BattleCycleSmokeStrategy> battleCycle;
const Json::Registered<BattleScreenshotSmokeStrategy> battleScreenshot;
const Json::Registered<SkyholmToBattleSmokeStrategy> toBattle;
const Json::Registered<SkyholmToBattleToHeroesSmokeStrategy> toBattleToHeroes;
const Json::Registered<SkyholmToHeroProfileSmokeStrategy> toHeroProfile;
const Json::Registered<SettingsUIAutomationSmokeStrategy> settings;
const Json::Registered<HeroChallengeTestSmokeStrategy> heroChallenge;
const Json::Registered<UpgradeEventTestSmokeStrategy> upgradeEvent;
const Json::Registered<FillrateMeasureTestSmokeStrategy> fillrate;
const Json::Registered<PvPTestSmokeStrategy> pvp;
const Json::Registered<FailSmokeTestStrategy> fail;

}  // namespace
