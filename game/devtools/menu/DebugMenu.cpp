#include "engine/input/Input.h"
#include "game/common/OstrelApp.h"
#include "game/devtools/DeveloperTool.h"
#include "game/devtools/LastingTool.h"
#include "game/devtools/menu/DebugScreenController.h"
#include "game/ui/framework/UIManager.h"

namespace {

// Directly below the menu, so that the menu covers the handle.
constexpr int32_t handleLayer = static_cast<int32_t>(UILayerEnums::DebugLayer) - 1;

// The button at the edge of the screen that opens the menu, in every scene.
class DebugMenuHandle final : public UIElement {
 public:
  static constexpr const char* UIKey = "debugMenuHandle";
  static void Describe(Type<DebugMenuHandle>& type) {
    type.Base<UIElement>();
    type.Operation("OnClick", &DebugMenuHandle::OnClick);
  }

  void OnClick() { DebugScreenController::Show(); }
};

// Shows the handle again after a change of scene has removed it.
class DebugMenuKeeper final : public Component {
 public:
  static void Describe(Type<DebugMenuKeeper>& type) { type.Base<Component>(); }

  void OnFrame() override {
    const Ref<OstrelApp> app = OstrelApp::Instance();
    if (!app || app->IsRestarting() || !app->HasGottenThroughLoad()) return;
    UIManager& ui = app->GetUIManager();
    if (ui.IsLayerEmpty(handleLayer)) ui.AppendToLayer(handleLayer, DebugMenuHandle::UIKey);
    if (Input::WentDown(Key::F1)) DebugScreenController::Show();
  }
};

class DebugMenu final : public DeveloperTool {
  void Start(OstrelApp&) override {
    LastingTool::Get<DebugMenuKeeper>();
    DebugScreenController::Show();
  }
};

const Json::Registered<DebugMenuHandle> handle;
const Json::Registered<DebugMenuKeeper> keeper;
const Json::Registered<DebugMenu> menu;

}  // namespace
