#pragma once

#include "game/common/App.h"

class ScrollView;

// What the inbox's screens have in common.
namespace InboxScreens {

// How far a list has been scrolled from its beginning, so that it can be found again as it was left.
float ScrollPosition(ScrollView& view);
void SetScrollPosition(ScrollView& view, float position);

}  // namespace InboxScreens
