#pragma once

#include "game/data/tables/IStaticData.h"

// A room of the hub that the player unlocks at a certain level.
struct UnlockableObjectEntry {
  RoomId ObjectId;
  AtLeast<-1> UnlockLevel;  // -1: the room is still to come
  TextId Name;
  SpriteId Icon;  // without it, no card announces the room
  TextId Description;
  AssetId VfxName;
  CostId Cost;
  static void Describe(Type<UnlockableObjectEntry>& type);
};

class UnlockableObjectsData : public StaticTable<std::vector<UnlockableObjectEntry>> {
 public:
  const std::vector<UnlockableObjectEntry>& getUnlockableObjects() const { return Rows(); }
  std::shared_ptr<const UnlockableObjectEntry> GetUnlockInfo(std::string_view objectId) const;  // or null
};
