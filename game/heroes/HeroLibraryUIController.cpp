#include "game/heroes/HeroLibraryUIController.h"

#include "game/app/Managed.h"
#include "game/profile/Profile.h"

static const Managed<HeroLibraryUIController> managed({.madeAnew = true,
                                                       .setUp = &HeroLibraryUIController::Setup,
                                                       .tearDown = &HeroLibraryUIController::Teardown});

HeroLibraryUIController& OstrelApp::GetHeroLibraryUIController() const {
  return managed.Of(*this);
}

IProfile& HeroLibraryUIController::CurrentProfileInspecting() const {
  return _inspected ? *_inspected : _app->GetProfile();
}

bool HeroLibraryUIController::IsMyProfileInspecting() const {
  return &CurrentProfileInspecting() == &_app->GetProfile();
}
