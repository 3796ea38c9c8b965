#include "game/tutorial/FTUEInputReceiver.h"

#include "engine/objects/World.h"
#include "game/common/Managed.h"
#include "game/hub/SkyholmUIController.h"
#include "game/tutorial/FTUEManager.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/tendrils/PopupManager.h"
#include "game/ui/kit/widgets/UIHighlightController.h"

static const Managed<FTUEInputReceiver> managed({.setUp = &FTUEInputReceiver::Setup,
                                                 .update = &FTUEInputReceiver::OnUpdate,
                                                 .tearDown = &FTUEInputReceiver::Teardown});

// Then the back key is the pop-up's.
static bool WaitsForPopup(const OstrelApp& app) {
  return app.GetPopupManager().IsDisplayingPopup() && !SkyholmUIController::ShowingAndroidQuitDialog() &&
         World::FindAll<UIHighlightController>().empty();
}

void FTUEInputReceiver::OnUpdate() {
  if (!_app) return;
  const bool isShowing = _app->GetFTUEManager().IsFTUEShowing() && !WaitsForPopup(*_app);
  if (isShowing == std::exchange(_active, isShowing)) return;
  InputDispatcher& dispatcher = _app->GetUIManager().GetInputDispatcher();
  isShowing ? dispatcher.RegisterReceiver(this) : dispatcher.UnregisterReceiver(this);
}

void FTUEInputReceiver::Teardown() {
  if (_app && std::exchange(_active, false))
    _app->GetUIManager().GetInputDispatcher().UnregisterReceiver(this);
  _app = nullptr;
}

void FTUEInputReceiver::OnProcessInput(InputType input) {
  if (input != InputType::BackKey || !_app) return;
  SkyholmUIController::ShowingAndroidQuitDialog() ? SkyholmUIController::CancelQuitDialog()
                                                  : SkyholmUIController::ShowQuitDialog();
}
