#pragma once

#include "json/Type.h"

class SmokeTool;

// A program for the test bot. The bot finds it by the name of its class:
//
//   class ShopSmokeStrategy final : public ISmokeStrategy {
//     void ProgramTool(SmokeTool& bot) override {
//       bot.BeginCommanding(SmokeTool::ExecutionType::SingleShot, SmokeTool::ErrorHandlingMode::Halt);
//       bot.WaitForSkyholmLoad();
//       bot.GoToStore();
//       bot.EndAndExecute();
//     }
//   };
//   const Json::Registered<ShopSmokeStrategy> registered;
class ISmokeStrategy {
 public:
  virtual ~ISmokeStrategy() = default;
  virtual void ProgramTool(SmokeTool& bot) = 0;

  template <class T>
  static void Describe(Json::Type<T>& type) {
    if constexpr (!std::is_same_v<T, ISmokeStrategy>) type.template Base<ISmokeStrategy>();
  }
};
