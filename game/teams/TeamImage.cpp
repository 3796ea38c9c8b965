#include "game/profile/Profile.h"
#include "game/profile/SuperteamManager.h"

std::string Profile::GetSuperTeamImageByIndex(int32_t index) {
  const ::SuperteamManager::Team team = SuperteamManager().GetSuperteamInstanceByIndex(index);
  return team ? team->IconSprite : "";
}
