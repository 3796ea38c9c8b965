#include "game/battle/results/WaysOut.h"

#include "game/app/OstrelApp.h"
#include "game/hub/RoomUIController.h"
#include "game/hub/SkyholmState.h"
#include "game/profile/Profile.h"

bool WaysOut::AreOpen() {
  return OstrelApp::Instance()->GetProfile().ProfileData().HasSeen("FTUEEnd");
}

void WaysOut::ToHub() {
  OstrelApp::Instance()->SwitchToState(std::string(SkyholmState::StateKey));
}

void WaysOut::ToRoom(const std::string& roomName, RoomParams roomParams, bool unlockNewChapter) {
  const auto room = std::make_shared<RoomUIController::RoomUIParam>(roomName, std::move(roomParams));
  OstrelApp::Instance()->SwitchToState(
      std::string(SkyholmState::StateKey),
      std::make_shared<SkyholmStateParams>(RoomUIController::UIKey, room, unlockNewChapter));
}

// later: HeroLibraryHub in place of the room's own screen, with a HeroesSkyholmRoomParams as bare JSON
void WaysOut::ToHeroes(const std::string& cutscene, bool unlockNewChapter) {
  constexpr const char* heroesRoom = "HeroesRoom";
  const auto params = std::make_shared<BaseSkyholmRoomParams>();
  params->cutscene = cutscene;
  if (SkyholmState::Current()) return RoomUIController::Show(heroesRoom, params, true);
  ToRoom(heroesRoom, params, unlockNewChapter);
}
