#include "game/app/OstrelApp.h"

namespace {

// Merges the static meshes of the scene, a few in each frame.
class PhaseMeshCombine final : public Phase {
 public:
  void Setup(BaseApp& hostApp) override {
    hostApp.GetEventManager().QueueEvent(OstrelApp::phaseStatusUpdateName, "Combining Meshes...");
    // later: MeshCombiner::Combine, a step a frame, with its progress as a status; only then it has finished
  }
  void Teardown(BaseApp&) override {}
  PhaseResponse Update(BaseApp&) override { return PhaseResponse::Finished; }
};
const Json::Registered<PhaseMeshCombine> registered;

}  // namespace
