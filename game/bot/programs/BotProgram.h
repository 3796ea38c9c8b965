#pragma once

#include "game/bot/ISmokeStrategy.h"
#include "game/bot/SmokeTool.h"

// A program that goes on after a failure, to its end.
struct BotProgram : ISmokeStrategy {
  using Team = std::vector<std::string>;

  void ProgramTool(SmokeTool& bot) override {
    bot.BeginCommanding(SmokeTool::ExecutionType::SingleShot, SmokeTool::ErrorHandlingMode::Continue);
    Program(bot);
    bot.EndAndExecute();
  }
  virtual void Program(SmokeTool& bot) = 0;

 protected:
  // Everybody, at their best.
  static void GatherCompany(SmokeTool& bot) {
    bot.DebugUnlockCharacters();
    bot.DebugMaxOutCharacters();
    bot.DebugLevelUpSkills();
  }
  // By the name that the room has in the hub's scene.
  static void EnterRoom(SmokeTool& bot, const char* type, const char* room, const char* nextState) {
    bot.TriggerObject(type, room, 0, "OnClick", nextState);
  }
};

// One that begins again and again.
struct EndlessProgram : ISmokeStrategy {
  void ProgramTool(SmokeTool& bot) override {
    bot.BeginCommanding(SmokeTool::ExecutionType::Continuous, SmokeTool::ErrorHandlingMode::Continue);
    Program(bot);
    bot.EndAndExecute();
  }
  virtual void Program(SmokeTool& bot) = 0;
};
