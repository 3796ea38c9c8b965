#include "game/app/phases/PhaseAfterUserInit.h"
#include "game/common/OstrelApp.h"
#include "game/render/scenery/MeshCombiner.h"

namespace {

// Merges the static meshes of the scene, a few in each frame.
class PhaseMeshCombine final : public Phase {
 public:
  void Setup(BaseApp& hostApp) override {
    Tell(hostApp, "Combining Meshes...");
    _scene = NextScene(hostApp);
    _combining = MeshCombiner::Combine(
        MeshCombiner::OnlyStaticMeshes | MeshCombiner::DestroyOldMeshes | MeshCombiner::CombineNearObjects,
        "StaticGeo");
  }
  void Teardown(BaseApp&) override { _combining = {}; }
  PhaseResponse Update(BaseApp& hostApp) override {
    if (!NextScene(hostApp).empty() && NextScene(hostApp) != _scene) {
      hostApp.PopToPhase<PhaseAfterUserInit>();  // another transition has replaced this one
      return PhaseResponse::Normal;
    }
    if (!_combining.Step()) {
      Tell(hostApp, "Meshes Combined");
      return PhaseResponse::Finished;
    }
    if (const std::optional<float> progress = _combining.Yielded())
      Tell(hostApp, "Combining Meshes... " + std::to_string(FloorToInt(*progress * 100)) + "%");
    return PhaseResponse::Normal;
  }

 private:
  static const std::string& NextScene(const BaseApp& hostApp) {
    return static_cast<const OstrelApp&>(hostApp).GetNextTransition().value().NextSceneID;
  }
  static void Tell(BaseApp& hostApp, const std::string& status) {
    hostApp.GetEventManager().QueueEvent(OstrelApp::phaseStatusUpdateName, status);
  }

  std::string _scene;  // as requested; if it does not exist, another one is open
  Routine _combining;
};
const Json::Registered<PhaseMeshCombine> registered;

}  // namespace
