#pragma once

#include "game/shell/BaseApp.h"

// Never finishes: while it is on top, the boot waits.
class PhaseStall final : public Phase {
 public:
  void Setup(BaseApp&) override {}
  void Teardown(BaseApp&) override {}
  PhaseResponse Update(BaseApp&) override { return PhaseResponse::Normal; }
};
