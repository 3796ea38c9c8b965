#include "game/hub/QuietSkyholmRoom.h"

#include "game/data/tables/UnlockableObjectsData.h"
#include "game/hub/RoomUIController.h"

static const Json::Registered<QuietSkyholmRoom> registered;

void QuietSkyholmRoom::Describe(Type<QuietSkyholmRoom>& type) {
  type.Base<SkyholmRoom>();
}

std::string QuietSkyholmRoom::DescriptionId() const {
  const auto entry = UnlockInfo();
  return entry ? entry->Description : TextId();
}

Routine QuietSkyholmRoom::RoomEnterCoroutine(RoomParams) {
  co_return;
}

void QuietSkyholmRoom::DoClick() {
  RoomUIController::Show(roomName, {}, false);
}
