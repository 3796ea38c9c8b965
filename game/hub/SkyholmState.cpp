#include "game/hub/SkyholmState.h"

#include "game/app/OstrelApp.h"
#include "game/app/services/MusicManager.h"
#include "game/common/Files.h"

namespace {

constexpr const char* hubMusic = "backgroundMusicAssetSkyholm";

}  // namespace

std::string SkyholmState::SceneID() const {
  return Files::launchScene;
}

void SkyholmState::OnStateEntered(const std::any&) {
  // later: the scene's CombatCamera
  App().SetDeviceCanSleep(true);
  // later: the floaters on layer 10, and SkyholmUIController on layer 80
  MusicManager& music = App().GetMusicManager();
  if (music.HasMusicTrack(hubMusic)) music.PlayMusic(music.GetMusicTrack(hubMusic), true, 3, true);
  // later: the rooms with their labels, the link "vorsk://skyholm", the return sequence
}

void SkyholmState::OnStateExited() {
  // later: the rooms, the floaters and the link go
  App().SetDeviceCanSleep(false);
}
