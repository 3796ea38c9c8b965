#include "game/battle/results/WaysOut.h"

#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/heroes/HeroLibraryUIController.h"
#include "game/heroes/library/HeroLibraryHub.h"
#include "game/heroes/room/HeroesSkyholmRoom.h"
#include "game/hub/RoomUIController.h"
#include "game/hub/SkyholmState.h"
#include "game/profile/Profile.h"
#include "game/tutorial/FTUEManager.h"

bool WaysOut::AreOpen() {
  return App().GetFTUEManager().IsFTUEComplete();
}

void WaysOut::ToHub() {
  App().SwitchToState(std::string(SkyholmState::StateKey));
}

void WaysOut::ToRoom(const std::string& roomName, RoomParams roomParams, bool unlockNewChapter) {
  const auto room = std::make_shared<RoomUIController::RoomUIParam>(roomName, std::move(roomParams));
  App().SwitchToState(std::string(SkyholmState::StateKey),
                      std::make_shared<SkyholmStateParams>(RoomUIController::UIKey, room, unlockNewChapter));
}

void WaysOut::ToHeroes(const std::string& cutscene, bool unlockNewChapter) {
  if (SkyholmState::Current()) return HeroLibraryHub::Show();
  OstrelApp& app = *OstrelApp::Instance();
  app.GetHeroLibraryUIController().SetProfileToInspect(nullptr);
  HeroesSkyholmRoomParams params;
  params.cutscene = cutscene;
  app.SwitchToState(
      std::string(SkyholmState::StateKey),
      std::make_shared<SkyholmStateParams>(HeroLibraryHub::UIKey, params.ToJsonObject(), unlockNewChapter));
}
