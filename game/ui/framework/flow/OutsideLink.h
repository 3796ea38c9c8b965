#pragma once

#include "json/Standard.h"

// A link that the game has not written itself: from the platform, a push message, a letter, a text. Of the
// "ui://" commands it may only show a screen that says so, without flags or a layer. A screen that any data
// can open and the back key can leave says so by one static object in its .cpp:
//
//   static const OutsideLink::Screen linked(StoreHub::UIKey);
class OutsideLink {
 public:
  struct Screen {
    explicit Screen(std::string_view uiKey);
  };

  // To the router, or, with a warning, nowhere. While the game starts or changes its scene, the last one
  // waits; so it does where nobody takes it, as in a battle.
  static void Open(const std::string& url);
  // When the player comes back to the game, or arrives in the hub, where a link gets its last try.
  static void OpenWaiting(bool isLastTry = false);
};
