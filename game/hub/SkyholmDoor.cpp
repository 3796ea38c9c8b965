#include "game/hub/SkyholmDoor.h"

#include "engine/drawing/Camera.h"
#include "engine/objects/Object.h"
#include "engine/toolkit/Touch.h"
#include "game/cellar/Fields.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"

namespace {

struct Door {
  SkyholmDoor::Ways ways;
  SkyholmDoor::Room room;
  SkyholmDoor::Opener open;
};

std::map<std::string_view, Door>& Doors() {
  static std::map<std::string_view, Door> doors;
  return doors;
}

struct DoorId : std::string {
  static std::string_view What() { return "door"; }
};

// For a button of the hub.
class SkyholmDoorButton final : public Component {
 public:
  static void Describe(Type<SkyholmDoorButton>& type) {
    type.Base<Component>();
    JSON_FIELDS(SkyholmDoorButton, door);
    type.Operation("Open", &SkyholmDoorButton::Open);
    type.Operation("OnDragOut", &SkyholmDoorButton::OnDragOut);
  }

 private:
  // Does the same as a link if possible, because a link tells the player when a closed room will open.
  void Open() {
    if (!SkyholmDoor::TakesLinks(door)) return SkyholmDoor::Open(door);
    App().GetURLHandler().HandleURL("vorsk://skyholm?room=" + door);
  }
  // A finger may slip on the button. Once it leaves, it moves the view instead.
  void OnDragOut(Ref<Object> dragged) {
    if (const Ref<Camera> view = Camera::Main(); view && dragged == &Owner())
      Touch::Now().dragged = &view->Owner();
  }

  DoorId door;
};

const Json::Registered<SkyholmDoorButton> registered;

}  // namespace

SkyholmDoor::SkyholmDoor(std::string_view name, Ways ways, Room room, Opener open) {
  Doors()[name] = {ways, room, open};
}

void SkyholmDoor::Open(std::string_view name, const URLHandler::Arguments& query) {
  const auto door = Doors().find(name);
  if (door == Doors().end()) throw std::logic_error("The hub has no door " + std::string(name));
  door->second.open(query);
}

bool SkyholmDoor::TakesLinks(std::string_view name) {
  const auto door = Doors().find(name);
  return door != Doors().end() && door->second.ways == AlsoByLink;
}

std::string SkyholmDoor::RoomBehind(std::string_view name, const URLHandler::Arguments& query) {
  const auto door = Doors().find(name);
  return door != Doors().end() && door->second.room ? door->second.room(query) : "";
}

std::vector<std::string> SkyholmDoor::Names() {
  std::vector<std::string> names;
  for (const auto& [name, door] : Doors()) names.emplace_back(name);
  return names;
}
