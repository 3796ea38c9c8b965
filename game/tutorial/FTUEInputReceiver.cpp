#include "game/tutorial/FTUEInputReceiver.h"

#include "game/common/Managed.h"
#include "game/hub/SkyholmUIController.h"
#include "game/tutorial/FTUEManager.h"
#include "game/ui/framework/UIManager.h"

static const Managed<FTUEInputReceiver> managed({.setUp = &FTUEInputReceiver::Setup,
                                                 .update = &FTUEInputReceiver::OnUpdate,
                                                 .tearDown = &FTUEInputReceiver::Teardown});

void FTUEInputReceiver::OnUpdate() {
  if (!_app) return;
  const bool isShowing = _app->GetFTUEManager().IsFTUEShowing();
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
