#include "game/hub/SkyholmRoomManager.h"

#include "game/cellar/Files.h"
#include "game/common/Managed.h"
#include "game/data/config/ConfigFile.h"
#include "game/profile/CharacterManager.h"

static const Managed<SkyholmRoomManager> rooms({.loadData = &SkyholmRoomManager::ReloadData,
                                                .isLoaded = &SkyholmRoomManager::IsLoaded,
                                                .tearDown = &SkyholmRoomManager::Teardown});

SkyholmRoomManager& OstrelApp::GetSkyholmRoomManager() const {
  return rooms.Of(*this);
}

void SkyholmRoomManager::ReloadData(const DataLoader& load) {
  load(Files::skyholmRoomsFile, {this, &SkyholmRoomManager::OnFileLoaded});
}

void SkyholmRoomManager::OnFileLoaded(const DataFile& file) {
  const Json::Value rooms = ReadDataFile(file, "Unable to load skyholm rooms file: ");
  if (rooms.IsNull()) return;
  _roomData.clear();
  for (const auto& [name, room] : rooms.Members()) {
    std::vector<std::string>& heroes = _roomData[std::string(name)];
    for (const Json::Value hero : room["heroes"].Elements()) heroes.push_back(hero.Text());
  }
  _isLoaded = true;
}

SkyholmRoomManager::Characters SkyholmRoomManager::GetCharacterInstancesForRoom(std::string_view roomName,
                                                                                size_t maxCount,
                                                                                Characters owned) const {
  Characters chosen;
  const auto room = _roomData.find(roomName);
  if (room == _roomData.end()) return chosen;
  for (const std::string& protoId : room->second) {
    const auto character = CharacterManager::GetCharacterByProtoId(protoId, owned);
    if (!character || chosen.size() == maxCount) continue;
    chosen.push_back(character);
    std::erase(owned, character);
  }
  return chosen;
}
