#pragma once

#include <chrono>

#include "engine/base/Tracked.h"

class ISmokeStrategy;
class SmokeTool;

// Has the test bot play one of its programs in the running game, as soon as there is an application. It has
// failed when it says so, and when it stands at one command for too long.
class BotRun {
 public:
  struct End {
    bool succeeded;
    std::string reason;  // of a failure, with the command at which it stood; or what has failed on the way
  };

  explicit BotRun(const std::string& program);
  ~BotRun();

  std::optional<End> Update();  // every frame; nothing while it goes on

 private:
  using Wall = std::chrono::steady_clock;

  void Begin();

  std::unique_ptr<ISmokeStrategy> _strategy;
  Ref<SmokeTool> _bot;
  int32_t _stepsDone = 0;
  Wall::time_point _patience;
};
