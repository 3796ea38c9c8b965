#pragma once

#include "game/cellar/LocalizationManager.h"

class OstrelApp;
class ScrollView;

// What the inbox's screens have in common.
namespace InboxScreens {

OstrelApp& App();
std::string T(const std::string& id, const LocalizationManager::Values& values = {});

// How far a list has been scrolled from its beginning, so that it can be found again as it was left.
float ScrollPosition(ScrollView& view);
void SetScrollPosition(ScrollView& view, float position);

}  // namespace InboxScreens
