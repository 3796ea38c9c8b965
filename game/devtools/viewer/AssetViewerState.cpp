#include "game/devtools/viewer/AssetViewerState.h"

#include "game/common/OstrelApp.h"
#include "game/devtools/DeveloperTool.h"
#include "game/devtools/viewer/AssetViewerController.h"
#include "game/ui/framework/UIManager.h"

namespace {

struct AssetViewer final : DeveloperTool {
  void Start(OstrelApp& app) override { app.SwitchToState(AssetViewerState::StateKey); }
};

const Json::Registered<AssetViewerState> registered;
const Json::Registered<AssetViewer> registeredTool;

}  // namespace

void AssetViewerState::OnStateEntered(const std::any&) {
  UIManager& ui = App().GetUIManager();
  ui.DismissAllFromLayer(UILayerEnums::ZozErevTopBarLayer);
  ui.DismissAllFromLayer(UILayerEnums::ZozErevBottomBarLayer);
  ui.QueueReplaceLayer(UILayerEnums::DefaultScreenLayer, AssetViewerController::UIKey);
}

void AssetViewerState::OnStateExited() {
  App().GetUIManager().DismissAllFromLayer(UILayerEnums::DefaultScreenLayer);
}
