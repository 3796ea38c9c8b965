#include "game/app/phases/PhaseGameInit.h"

void PhaseGameInit::Setup(BaseApp&) {
  // later: OstrelApp::WaitForInfoServiceInfoBeforeShowingFPS
}
