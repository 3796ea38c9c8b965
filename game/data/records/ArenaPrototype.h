#pragma once

#include "game/data/records/Prototype.h"

class LocalizationManager;

// A place to fight in.
class ArenaPrototype : public Prototype {
 public:
  TextId WorldName;
  TextId RegionName;
  AssetId SceneAsset;
  AssetId MusicTrackAsset;
  float MusicVolumePercent = 0;
  AssetId DioramaPrefab;  // stands on the map
  AssetId DioramaPvPPrefab;
  AssetId CameraTourAnimation;
  AssetId ScreenshotAsset;

  // "World: Region"
  static std::string GetFullArenaName(const LocalizationManager& loc, const ArenaPrototype& arena);

  static void Describe(Type<ArenaPrototype>& type);
};
