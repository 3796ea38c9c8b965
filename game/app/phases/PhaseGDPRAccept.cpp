#include "game/app/phases/PhaseGDPRAccept.h"

#include "game/analytics/TrackingManager.h"
#include "game/common/OstrelApp.h"
#include "game/profile/Profile.h"
#include "game/system/account/GDPRAcceptPopupController.h"

static const Json::Registered<PhaseGDPRAccept> registered;

void PhaseGDPRAccept::Setup(BaseApp& hostApp) {
  Profile& profile = static_cast<OstrelApp&>(hostApp).GetProfile();
  accepted = profile.ProfileData().ToSAcceptanceTs != 0 || !profile.IsGDPRAccont();
  GDPRAcceptPopupController::onAccepted = &PhaseGDPRAccept::OnGDPRAccepted;
  if (!accepted) GDPRAcceptPopupController::Show();
}

void PhaseGDPRAccept::OnGDPRAccepted() {
  TrackingManager::Current().TrackGDPRToSAccepted(Profile::GetCountry());
  accepted = true;
}
