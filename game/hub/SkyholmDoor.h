#pragma once

#include "game/cellar/URLHandler.h"

// How a feature lets the hub's buttons and links lead to it: one static object in its .cpp.
//
//   static const SkyholmDoor door("store", [](const URLHandler::Arguments& query) { StoreHub::Show(...); });
//
// A link "vorsk://skyholm?room=store&tab=..." hands over its query; a button hands over what it has to say in
// the same form. SkyholmDoor.cpp lists the names.
class SkyholmDoor {
 public:
  using Opener = void (*)(const URLHandler::Arguments& query);

  SkyholmDoor(std::string_view name, Opener open);  // throws for a name that is not listed

  static void Open(std::string_view name, const URLHandler::Arguments& query = {});
  static bool TakesLinks(std::string_view name);
};
