#pragma once

#include "game/common/App.h"

class ScrollView;

// What the screens of the inbox have in common.
namespace InboxScreens {

// How far a list has been scrolled from its beginning, so that it can be restored later.
float ScrollPosition(ScrollView& view);
void SetScrollPosition(ScrollView& view, float position);

}  // namespace InboxScreens
