#include "game/data/records/ArenaPrototype.h"

#include "game/cellar/LocalizationManager.h"

static const Json::Registered<ArenaPrototype> registered;

void ArenaPrototype::Describe(Type<ArenaPrototype>& type) {
  type.Base<Prototype>();
  JSON_FIELDS(ArenaPrototype, WorldName, RegionName, SceneAsset, MusicTrackAsset, MusicVolumePercent,
              DioramaPrefab, DioramaPvPPrefab, CameraTourAnimation, ScreenshotAsset);
}

std::string ArenaPrototype::GetFullArenaName(const LocalizationManager& loc, const ArenaPrototype& arena) {
  return loc.T(arena.WorldName) + ": " + loc.T(arena.RegionName);
}
