#include "game/data/records/ArenaPrototype.h"

#include "game/cellar/LocalizationManager.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/records/ScriptedBattlePrototype.h"

static const Json::Registered<ArenaPrototype> registered;

void ArenaPrototype::Describe(Type<ArenaPrototype>& type) {
  type.Base<Prototype>();
  JSON_FIELDS(ArenaPrototype, WorldName, RegionName, SceneAsset, MusicTrackAsset, MusicVolumePercent,
              DioramaPrefab, DioramaPvPPrefab, CameraTourAnimation, ScreenshotAsset);
}

std::shared_ptr<const ArenaPrototype> ArenaPrototype::OfBattle(const ProtoDBManager& records,
                                                               std::string_view battleId) {
  const auto battle = records.GetPrototype<ScriptedBattlePrototype>(battleId);
  return battle ? records.GetPrototype<ArenaPrototype>(battle->Arena) : nullptr;
}

std::string ArenaPrototype::GetFullArenaName(const LocalizationManager& loc, const ArenaPrototype& arena) {
  return loc.T(arena.WorldName) + ": " + loc.T(arena.RegionName);
}
