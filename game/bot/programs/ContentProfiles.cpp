// Programs that measure what it costs to draw characters, their moves and arenas, for the bot's report. All
// but one use the stage of the choreography tool.
#include "game/bot/programs/BotProgram.h"
#include "game/devtools/measure/Instruments.h"
#include "game/devtools/measure/Profiling.h"

namespace {

using Names = std::vector<std::string>;

const Names people = {"ashka", "brannoch", "garrick", "ivorin",   "maelis", "odrun",
                      "pell",  "runa",     "selwyn",  "thessaly", "vesh",   "ysolde"},
            enemies = {"bramble", "burr",  "gloam", "hushwing", "husk",   "korrag",
                       "mire",    "quill", "reeve", "skirl",    "tallow", "writ"},
            arenas = {"ArenaTournament", "ArenaTerrace",  "ArenaSquare",       "ArenaHedge",
                      "ArenaLocks",      "ArenaLanterns", "ArenaCountingHouse"},
            encounters = {"Encounter1", "Left", "Right"};

void GoToStage(SmokeTool& bot) {
  bot.WaitForSkyholmLoad();
  bot.GoToChoreographyTool();
}

void ProfileFigure(SmokeTool& bot, const std::string& figure, bool legendary) {
  bot.LoadCharacter(figure, legendary);
  bot.ProfileCharacter();
}

void ProfileMoves(SmokeTool& bot) {
  for (int move = 0; move < 4; ++move) bot.ProfileMove(move);
}

void ProfileHero(SmokeTool& bot, const std::string& hero) {
  ProfileFigure(bot, hero, false);
  ProfileFigure(bot, hero, true);
  ProfileMoves(bot);
}

void ProfileArena(SmokeTool& bot, const std::string& arena, const std::string& encounter) {
  bot.LoadScene(arena, encounter);
  bot.ProfileEnvironment(Profiling::GetEnvironmentLayers());
}

// What was added in one month.
struct Month {
  Names characters, environments;
};
const Month january = {{"ashka", "brannoch", "selwyn"}, {"ArenaTournament"}},
            february = {{"garrick", "maelis", "pell"}, {"ArenaTerrace", "ArenaSquare", "ArenaHedge"}},
            march = {{"odrun", "thessaly", "ivorin"}, {"ArenaLocks", "ArenaLanterns"}},
            may = {{"vesh", "runa", "ysolde"}, {"ArenaCountingHouse"}};

struct MonthlyContentProfileSmokeStrategy : BotProgram {
  explicit MonthlyContentProfileSmokeStrategy(const Month& month) : month(month) {}

  void Program(SmokeTool& bot) override {
    GoToStage(bot);
    bot.LoadScene(arenas.front(), encounters.front());
    if (!month.environments.empty()) bot.LoadScene(month.environments.back(), encounters.front());
    for (const std::string& hero : month.characters) ProfileHero(bot, hero);
    for (const std::string& arena : month.environments) ProfileArena(bot, arena, encounters.front());
  }

  const Month& month;
};

struct Jan2017ContentProfileSmokeStrategy final : MonthlyContentProfileSmokeStrategy {
  Jan2017ContentProfileSmokeStrategy() : MonthlyContentProfileSmokeStrategy(january) {}
};
struct Feb2017ContentProfileSmokeStrategy final : MonthlyContentProfileSmokeStrategy {
  Feb2017ContentProfileSmokeStrategy() : MonthlyContentProfileSmokeStrategy(february) {}
};
struct Mar2017ContentProfileSmokeStrategy final : MonthlyContentProfileSmokeStrategy {
  Mar2017ContentProfileSmokeStrategy() : MonthlyContentProfileSmokeStrategy(march) {}
};
struct May2017ContentProfileSmokeStrategy final : MonthlyContentProfileSmokeStrategy {
  May2017ContentProfileSmokeStrategy() : MonthlyContentProfileSmokeStrategy(may) {}
};

// All arenas, with all their layouts.
struct EnvironmentEncounterProfileSmokeStrategy final : BotProgram {
  void Program(SmokeTool& bot) override {
    GoToStage(bot);
    for (const std::string& encounter : encounters) {
      for (const std::string& arena : arenas) ProfileArena(bot, arena, encounter);
    }
  }
};

// All characters, with all their moves.
struct ChoreographyProfileSmokeStrategy final : BotProgram {
  void Program(SmokeTool& bot) override {
    GoToStage(bot);
    for (const std::string& hero : people) ProfileHero(bot, hero);
    for (const std::string& enemy : enemies) {
      ProfileFigure(bot, enemy, false);
      ProfileMoves(bot);
    }
  }
};

// Real battles, and how much they demand of the device.
struct GameSceneProfileSmokeStrategy final : BotProgram {
  void Program(SmokeTool& bot) override {
    bot.WaitForSkyholmLoad();
    bot.DebugUnlockCharacters();
    bot.AddProfilingInstrument(std::make_unique<BatteryInstrument>());
    bot.AddProfilingInstrument(std::make_unique<OverdrawInstrument>());
    bot.ProfileEnvironment(Profiling::GetEnvironmentLayers());
    for (int battle = 0; battle < battles; ++battle) {
      if (battle == battlesOfBeginners) bot.DebugMaxOutCharacters();
      bot.DebugGrantCurrency();
      bot.GoToCampaignMap();
      bot.GoToSuperTeamScreen();
      bot.BuildRandomSuperteam();
      bot.GoToBattle();
      bot.WaitForBattleToLoad();
      bot.SetBattleAutoMode(false);
      bot.ProfileEnvironment(Profiling::GetEnvironmentLayers());
      bot.ProfileHardware();
      bot.SetBattleAutoMode(true);
      bot.WaitForBattleToEnd();
      bot.GoHome();
    }
  }

  static constexpr int battles = 80, battlesOfBeginners = 6;
};

const Json::Registered<Jan2017ContentProfileSmokeStrategy> inJanuary;
const Json::Registered<Feb2017ContentProfileSmokeStrategy> inFebruary;
const Json::Registered<Mar2017ContentProfileSmokeStrategy> inMarch;
const Json::Registered<May2017ContentProfileSmokeStrategy> inMay;
const Json::Registered<EnvironmentEncounterProfileSmokeStrategy> environments;
const Json::Registered<ChoreographyProfileSmokeStrategy> choreographies;
const Json::Registered<GameSceneProfileSmokeStrategy> gameScenes;

}  // namespace
