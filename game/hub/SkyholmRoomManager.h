#pragma once

#include "game/cellar/DataLoader.h"

class CharacterInstance;

// Defines which heroes stand in which room of the hub.
class SkyholmRoomManager : public Tracked {
 public:
  using Characters = std::vector<std::shared_ptr<CharacterInstance>>;

  void ReloadData(const DataLoader& load);
  void Teardown() { _roomData.clear(); }
  bool IsLoaded() const { return _isLoaded; }

  // The owned heroes that belong in the room, in the order in which they get their places.
  Characters GetCharacterInstancesForRoom(std::string_view roomName, size_t maxCount, Characters owned) const;

 private:
  void OnFileLoaded(const DataFile& file);

  std::map<std::string, std::vector<std::string>, std::less<>> _roomData;
  bool _isLoaded = false;
};
