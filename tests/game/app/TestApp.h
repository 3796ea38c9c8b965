#pragma once

#include "game/shell/BaseApp.h"
#include "game/shell/GameStateManager.h"
#include "tests/engine/Fixtures.h"

// An application without features, which records the calls it gets.
class TestApp final : public BaseApp {
 public:
  std::string_view AppName() const override { return "Test"; }
  void OverrideNextTransition(const TransitionInfo& transition) override { Take("override ", transition); }
  void TriggerTransition(const TransitionInfo& transition) override { Take("trigger ", transition); }
  void FinishTransition() {
    next.OnTransitionComplete();
    SetCurrentSceneID(next.NextSceneID);
  }

  std::string said;
  TransitionInfo next;

 protected:
  void OnRestart() override {
    said += "restart ";
    Teardown();
    Setup();
    ClearPhaseFailure();
  }
  void OnPhaseFailed() override { said += "failed "; }

 private:
  void Take(const std::string& how, const TransitionInfo& transition) {
    said += how + transition.NextSceneID + " ";
    next = transition;
  }
};
