#pragma once

#include "game/cellar/LocalizationManager.h"

class IProfile;
class OstrelApp;

// For code that exists only inside the application: screens, rooms and their controllers.
OstrelApp& App();
// A text by its id, in the player's language.
std::string T(const std::string& id, const LocalizationManager::Values& values = {});
std::string DurationText(int64_t seconds);  // "2d 3h"
// The profile whose heroes the screens show: the player's own, or that of another player who is being viewed.
IProfile& ShownProfile();  // heroes/HeroLibraryUIController.cpp
