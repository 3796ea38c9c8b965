#pragma once

#include "game/bot/ISmokeStrategy.h"
#include "game/bot/SmokeTool.h"

// A program that goes on after a failure, to its end.
struct BotProgram : ISmokeStrategy {
  void ProgramTool(SmokeTool& bot) override {
    bot.BeginCommanding(SmokeTool::ExecutionType::SingleShot, SmokeTool::ErrorHandlingMode::Continue);
    Program(bot);
    bot.EndAndExecute();
  }
  virtual void Program(SmokeTool& bot) = 0;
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
