#include "tests/game/app/AppTest.h"

namespace {

// Ends the phase lists of tests: the last phase never finishes.
class LastTestPhase final : public Phase {
 public:
  void Setup(BaseApp&) override {}
  void Teardown(BaseApp&) override {}
  PhaseResponse Update(BaseApp&) override { return PhaseResponse::Normal; }
};
const Json::Registered<LastTestPhase> registered;

}  // namespace
