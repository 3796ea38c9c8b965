#pragma once

#include <chrono>

#include "engine/base/Tracked.h"

class ISmokeStrategy;
class SmokeTool;

// Lets the test bot play one of its programs in the running game, as soon as there is an application. The run
// fails if the bot reports a failure, or if a single command takes too long.
class BotRun {
 public:
  struct End {
    bool succeeded;
    std::string reason;  // why it failed, and at which command; after a success, which commands failed
  };

  explicit BotRun(const std::string& program);
  ~BotRun();

  std::optional<End> Update();  // call this every frame; empty until the run is over

 private:
  using Wall = std::chrono::steady_clock;

  void Begin();

  std::unique_ptr<ISmokeStrategy> _strategy;
  Ref<SmokeTool> _bot;
  int32_t _stepsDone = 0;
  Wall::time_point _patience;
};
