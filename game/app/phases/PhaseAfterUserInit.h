#pragma once

#include "game/shell/BaseApp.h"

// A mark in the phase list: what stands before it runs once, what follows runs again for every scene.
class PhaseAfterUserInit final : public Phase {
 public:
  void Setup(BaseApp&) override {}
  void Teardown(BaseApp&) override {}
  PhaseResponse Update(BaseApp&) override { return PhaseResponse::Finished; }
};
