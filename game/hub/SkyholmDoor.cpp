#include "game/hub/SkyholmDoor.h"

#include "game/hub/SkyholmUIController.h"

namespace {

struct Door {
  std::string_view name;
  const char* title;  // later: goes, with SayNotYet, once every feature has its door
  bool takesLinks = false;
  SkyholmDoor::Opener open = nullptr;
};

constinit Door doors[] = {
    {"loginbonuses", "hub_login_bonuses", true},
    {"options", "hub_options", true},
    {"heroes", "tf_heroesButton", true},
    {"superteam", "tf_teamsButton", true},
    {"store", "tf_storeButton", true},
    {"campaign", "room_campaign_name", true},
    {"missions", "tf_missionsButton", true},
    {"events", "hub_events_button", true},
    {"arena", "hub_tournament", true},
    {"alliance", "tf_allianceButton"},
    {"allianceMissions", "tf_allianceButton"},
    {"inbox", "tf_socialButton"},
    {"chat", "hub_chat_button"},
};

Door& DoorOf(std::string_view name) {
  Door* door = std::ranges::find(doors, name, &Door::name);
  if (door == std::end(doors)) throw std::logic_error("The hub has no door " + std::string(name));
  return *door;
}

}  // namespace

SkyholmDoor::SkyholmDoor(std::string_view name, Opener open) {
  DoorOf(name).open = open;
}

void SkyholmDoor::Open(std::string_view name, const URLHandler::Arguments& query) {
  const Door& door = DoorOf(name);
  door.open ? door.open(query) : SkyholmUIController::SayNotYet(door.title);
}

bool SkyholmDoor::IsThere(std::string_view name) {
  return DoorOf(name).open != nullptr;
}

bool SkyholmDoor::TakesLinks(std::string_view name) {
  return std::ranges::any_of(doors, [&](const Door& door) { return door.name == name && door.takesLinks; });
}
