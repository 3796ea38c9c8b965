#pragma once

#include "game/cellar/URLHandler.h"

// Connects a feature to the hub's buttons and to links: one static object in the feature's .cpp file.
//
//   static const SkyholmDoor door("store", SkyholmDoor::AlsoByLink,
//                                 [](const URLHandler::Arguments& query) { StoreHub::Show(...); });
//
// A link "vorsk://skyholm?room=store&tab=..." passes its query to the function. Buttons can pass arguments in
// the same form. A button in the hub's layout needs only the name of the door:
//
//   ":SkyholmDoorButton.door": "store"
//
// If the feature is in a room that may still be locked, pass that room before the function. Players who come
// by a link are then told when it opens.
class SkyholmDoor {
 public:
  using Opener = void (*)(const URLHandler::Arguments& query);
  using Room = const char* (*)(const URLHandler::Arguments& query);
  enum Ways { ByButton, AlsoByLink };

  SkyholmDoor(std::string_view name, Ways ways, Opener open) : SkyholmDoor(name, ways, nullptr, open) {}
  SkyholmDoor(std::string_view name, Ways ways, Room room, Opener open);

  static void Open(std::string_view name, const URLHandler::Arguments& query = {});  // throws if unknown
  static bool TakesLinks(std::string_view name);
  static std::string RoomBehind(std::string_view name, const URLHandler::Arguments& query);  // "" if none
  static std::vector<std::string> Names();
};
