#pragma once

#include "game/data/tables/IStaticData.h"

// A room of the hub that opens at a level of the player.
struct UnlockableObjectEntry {
  RoomId ObjectId;
  AtLeast<1> UnlockLevel;
  TextId Name;
  SpriteId Icon;  // without one there is no card for it when the level is reached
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
