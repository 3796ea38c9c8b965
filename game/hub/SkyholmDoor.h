#pragma once

#include "game/cellar/URLHandler.h"

// How a feature lets the hub's buttons and links lead to it: one static object in its .cpp.
//
//   static const SkyholmDoor door("store", SkyholmDoor::AlsoByLink,
//                                 [](const URLHandler::Arguments& query) { StoreHub::Show(...); });
//
// A link "vorsk://skyholm?room=store&tab=..." hands over its query; a button hands over what it has to say in
// the same form. A button of the hub's layout needs nothing but the door's name:
//
//   ":SkyholmDoorButton.door": "store"
//
// A door into a room that may still be locked names that room before its opener: who comes by a link then
// hears when it opens.
class SkyholmDoor {
 public:
  using Opener = void (*)(const URLHandler::Arguments& query);
  using Room = const char* (*)(const URLHandler::Arguments& query);
  enum Ways { ByButton, AlsoByLink };

  SkyholmDoor(std::string_view name, Ways ways, Opener open) : SkyholmDoor(name, ways, nullptr, open) {}
  SkyholmDoor(std::string_view name, Ways ways, Room room, Opener open);

  static void Open(std::string_view name, const URLHandler::Arguments& query = {});  // throws for no door
  static bool TakesLinks(std::string_view name);
  static std::string RoomBehind(std::string_view name, const URLHandler::Arguments& query);  // "" if none
  static std::vector<std::string> Names();
};
