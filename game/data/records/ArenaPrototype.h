#pragma once

#include "game/data/records/Prototype.h"

class LocalizationManager;
class ProtoDBManager;

// A place to fight in.
class ArenaPrototype : public Prototype {
 public:
  TextId WorldName;
  TextId RegionName;
  AssetId SceneAsset;
  AssetId MusicTrackAsset;
  Within<0, 1, float> MusicVolumePercent;
  AssetId DioramaPrefab;  // stands on the map
  AssetId DioramaPvPPrefab;
  AssetId CameraTourAnimation;
  AssetId ScreenshotAsset;

  // The place of a scripted battle; null if it is unknown.
  static std::shared_ptr<const ArenaPrototype> OfBattle(const ProtoDBManager& records,
                                                        std::string_view battleId);
  // "World: Region"
  static std::string GetFullArenaName(const LocalizationManager& loc, const ArenaPrototype& arena);

  static void Describe(Type<ArenaPrototype>& type);
};
