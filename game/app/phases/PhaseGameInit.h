#pragma once

#include "game/shell/BaseApp.h"

// The first phase of every boot. The application pushes it itself.
class PhaseGameInit final : public Phase {
 public:
  void Setup(BaseApp&) override {}
  void Teardown(BaseApp&) override {}
  PhaseResponse Update(BaseApp&) override { return PhaseResponse::Finished; }
};
