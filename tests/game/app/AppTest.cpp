#include "tests/game/app/AppTest.h"

namespace {

// The last phase in the lists of tests. It never finishes.
class LastTestPhase final : public Phase {
 public:
  void Setup(BaseApp&) override {}
  void Teardown(BaseApp&) override {}
  PhaseResponse Update(BaseApp&) override { return PhaseResponse::Normal; }
};
const Json::Registered<LastTestPhase> registered;

}  // namespace
