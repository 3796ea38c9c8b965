#pragma once

#include "game/ui/framework/InputDispatcher.h"

// While the tutorial points at something, the back key can only quit the game.
class FTUEInputReceiver final : public Tracked, public IInputReceiver {
 public:
  void Teardown();
  void OnUpdate();

  int32_t InputReceiverPriority() const override {
    return static_cast<int32_t>(InputProcessorPriority::FTUE);
  }
  void OnProcessInput(InputType input) override;

 private:
  bool _active = false;
};
