#pragma once

#include "game/cellar/LocalizationManager.h"
#include "game/common/FrameworkUIHelpers.h"

class OstrelApp;

// What the screens of the store have in common.
namespace StoreScreens {

OstrelApp& App();
std::string T(const std::string& id, const LocalizationManager::Values& values = {});

}  // namespace StoreScreens
