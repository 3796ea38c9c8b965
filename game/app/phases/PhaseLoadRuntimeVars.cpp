#include "game/common/OstrelApp.h"
#include "game/data/config/RuntimeVarsManager.h"

namespace {

// Requests the runtime variables, but does not wait for them.
class PhaseLoadRuntimeVars final : public Phase {
 public:
  void Setup(BaseApp& hostApp) override { static_cast<OstrelApp&>(hostApp).GetRuntimeVarsManager().Reload(); }
  void Teardown(BaseApp&) override {}
  PhaseResponse Update(BaseApp&) override { return PhaseResponse::Finished; }
};
const Json::Registered<PhaseLoadRuntimeVars> registered;

}  // namespace
