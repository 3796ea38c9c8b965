#include "game/app/phases/PhaseGDPRAccept.h"

static const Json::Registered<PhaseGDPRAccept> registered;

void PhaseGDPRAccept::Setup(BaseApp&) {
  // later: GDPRAcceptPopupController::Show instead, while ProfileData::ToSAcceptanceTs is 0 and
  // Profile::IsGDPRAccont
  accepted = true;
}

void PhaseGDPRAccept::OnGDPRAccepted() {
  // later: TrackingManager::TrackGDPRToSAccepted
  accepted = true;
}
