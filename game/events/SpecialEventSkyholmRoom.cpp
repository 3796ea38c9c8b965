#include "game/cellar/LoggingManager.h"
#include "game/hub/SkyholmRoom.h"

namespace {

// A room of the hub that is only announced: it shows its name, but cannot be opened yet.
class SpecialEventSkyholmRoom final : public SkyholmRoom {
 public:
  static void Describe(Type<SpecialEventSkyholmRoom>& type) { type.Base<SkyholmRoom>(); }

  int32_t PlayerLevelRequirement() override { return ROOM_NOT_YET_IMPLEMENTED; }
  std::optional<std::vector<Currency>> CostRequirement() override { return std::vector<Currency>(); }

 protected:
  Routine RoomEnterCoroutine(RoomParams) override { co_await NextFrame(); }
  void DoClick() override { LoggingManager::Log("OnClick: Special events room is not active yet"); }
};
const Json::Registered<SpecialEventSkyholmRoom> registered;

}  // namespace
