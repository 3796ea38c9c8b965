#pragma once

#include "game/cellar/LocalizationManager.h"

class IProfile;
class OstrelApp;

// For what only lives inside the application: screens, rooms and their controllers.
OstrelApp& App();
// A text by its id, in the player's language.
std::string T(const std::string& id, const LocalizationManager::Values& values = {});
std::string DurationText(int64_t seconds);  // "2d 3h"
// Whose heroes the screens show: the player's, or those of somebody who is looked at.
IProfile& ShownProfile();  // heroes/HeroLibraryUIController.cpp
