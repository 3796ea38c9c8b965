#pragma once

#include "game/shell/BaseApp.h"

// Marks a place in the phase list: the phases before it run once, those after it run again for every scene.
class PhaseAfterUserInit final : public Phase {
 public:
  void Setup(BaseApp&) override {}
  void Teardown(BaseApp&) override {}
  PhaseResponse Update(BaseApp&) override { return PhaseResponse::Finished; }
};
