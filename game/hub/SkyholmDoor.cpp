#include "game/hub/SkyholmDoor.h"

namespace {

struct Door {
  std::string_view name;
  bool takesLinks = false;
  SkyholmDoor::Opener open = nullptr;
};

constinit Door doors[] = {
    {"loginbonuses", true}, {"options", true},  {"heroes", true}, {"superteam", true}, {"store", true},
    {"campaign", true},     {"missions", true}, {"events", true}, {"arena", true},     {"alliance"},
    {"allianceMissions"},   {"inbox"},          {"chat"},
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
  DoorOf(name).open(query);
}

bool SkyholmDoor::TakesLinks(std::string_view name) {
  return std::ranges::any_of(doors, [&](const Door& door) { return door.name == name && door.takesLinks; });
}
