#include "game/heroes/HeroLibraryUIController.h"

#include "game/app/OstrelApp.h"
#include "game/profile/Profile.h"

IProfile& HeroLibraryUIController::CurrentProfileInspecting() const {
  return _inspected ? *_inspected : _app->GetProfile();
}

bool HeroLibraryUIController::IsMyProfileInspecting() const {
  return &CurrentProfileInspecting() == &_app->GetProfile();
}
