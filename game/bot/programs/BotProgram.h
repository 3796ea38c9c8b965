#pragma once

#include "game/bot/ISmokeStrategy.h"
#include "game/bot/SmokeTool.h"

// A program that continues to its end, even if a command fails.
struct BotProgram : ISmokeStrategy {
  using Team = std::vector<std::string>;

  void ProgramTool(SmokeTool& bot) override {
    bot.BeginCommanding(SmokeTool::ExecutionType::SingleShot, SmokeTool::ErrorHandlingMode::Continue);
    Program(bot);
    bot.EndAndExecute();
  }
  virtual void Program(SmokeTool& bot) = 0;

 protected:
  // Unlocks all heroes and improves them as far as possible.
  static void GatherCompany(SmokeTool& bot) {
    bot.DebugUnlockCharacters();
    bot.DebugMaxOutCharacters();
    bot.DebugLevelUpSkills();
  }
  // `room` is the name of the room's object in the hub.
  static void EnterRoom(SmokeTool& bot, const char* type, const char* room, const char* nextState) {
    bot.TriggerObject(type, room, 0, "OnClick", nextState);
  }
};

// A program that repeats forever.
struct EndlessProgram : ISmokeStrategy {
  void ProgramTool(SmokeTool& bot) override {
    bot.BeginCommanding(SmokeTool::ExecutionType::Continuous, SmokeTool::ErrorHandlingMode::Continue);
    Program(bot);
    bot.EndAndExecute();
  }
  virtual void Program(SmokeTool& bot) = 0;
};
