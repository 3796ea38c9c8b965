#include "game/hub/screen/FTUEInputReceiver.h"

#include "engine/objects/World.h"
#include "game/common/App.h"
#include "game/common/Managed.h"
#include "game/hub/screen/SkyholmUIController.h"
#include "game/tutorial/FTUEManager.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/kit/highlights/UIHighlightController.h"

static const Managed<FTUEInputReceiver> managed({.update = &FTUEInputReceiver::OnUpdate,
                                                 .tearDown = &FTUEInputReceiver::Teardown});

void FTUEInputReceiver::OnUpdate() {
  const bool isShowing = App().GetFTUEManager().IsFTUEShowing();
  if (isShowing == std::exchange(_active, isShowing)) return;
  InputDispatcher& dispatcher = App().GetUIManager().GetInputDispatcher();
  isShowing ? dispatcher.RegisterReceiver(this) : dispatcher.UnregisterReceiver(this);
}

void FTUEInputReceiver::Teardown() {
  if (std::exchange(_active, false)) App().GetUIManager().GetInputDispatcher().UnregisterReceiver(this);
}

void FTUEInputReceiver::OnProcessInput(InputType input) {
  if (input != InputType::BackKey) return;
  if (SkyholmUIController::ShowingAndroidQuitDialog()) return SkyholmUIController::CancelQuitDialog();
  // After the tap, the next screen opens. It would hide the question, which would still wait at home.
  const auto pointer = World::FindFirst<UIHighlightController>();
  if (pointer && !pointer->IsTapped()) SkyholmUIController::ShowQuitDialog();
}
