#pragma once

#include "json/Standard.h"

// For links that do not come from the game itself, but from the platform, a push message, a letter or a text.
// Their only "ui://" command is to show a screen that allows it, without flags or a layer. If a screen works
// with any data, and the back key can close it, it allows this with one static object in its .cpp file:
//
//   static const OutsideLink::Screen linked(StoreHub::UIKey);
class OutsideLink {
 public:
  struct Screen {
    explicit Screen(std::string_view uiKey);
  };

  // Sends the link to the router, or logs a warning if it is not allowed. The latest link waits while the
  // game starts or changes its scene, and while nothing handles it. If it leads to a place at home, it also
  // waits for the end of a battle.
  static void Open(const std::string& url);
  // For the player's return to the game, or to the hub, where a link gets its last try.
  static void OpenWaiting(bool isLastTry = false);
};
