#include "game/data/config/ChatConfigManager.h"
#include "game/data/config/ColorManager.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "game/profile/BattleSpecialConditionsData.h"
#include "tools/check/DataSource.h"

namespace {

// `keys` says what the names of its members are the ids of.
template <class Table>
typename Table::Shape ReadTable(ContentReading& content, const char* name, const char* keys = nullptr) {
  const Json::Value table = content.Open(name);
  if (keys) content.Each(table, [&](const Json::Value&) { content.Names(keys, content.Key()); });
  return content.Read<typename Table::Shape>(table);
}

void CheckProgression(ContentReading& content) {
  ReadTable<HeroLevelCostData>(content, "HeroLevelCost");
  ReadTable<PrestigeConfigData>(content, "PrestigeConfig");
  ReadTable<HeroStatsData>(content, "HeroStats", "Character");
  ReadTable<GearLevelData>(content, "GearLevel");
  ReadTable<CharacterGearData>(content, "CharacterGear", "Character");
  ReadTable<CharacterViewData>(content, "CharacterView", "Character");
  ReadTable<FindDataTable>(content, "FindTableData");
  ReadTable<BattleShardData>(content, "BattleShardData", "ScriptedBattle");
  ReadTable<BattleSpecialConditionsData>(content, "BattleSpecialConditions",
                                         "ScriptedBattle or PvPEventData");
  ReadTable<UnlockableObjectsData>(content, "UnlockableObjects");
  ReadTable<StatusEffectDetailsData>(content, "StatusEffectDetails");
  ReadTable<BondData>(content, "Bonds");

  for (const auto& [battle, prices] :
       ReadTable<BattleRefreshCostData>(content, "BattleRefreshCosts", "ScriptedBattle")) {
    content.Expect(!prices.empty(), battle + " has no price");
  }
  for (const auto& board : ReadTable<RollingLeaderboardData>(content, "RollingLeaderboard")) {
    content.Expect(board.CycleLength > 0, board.Key + " has no cycleLength");
  }
  const std::vector<ArenaLadderEntry> leagues = ReadTable<ArenaLadderData>(content, "ArenaLadder");
  content.Expect(std::ranges::is_sorted(leagues, {}, &ArenaLadderEntry::TrophyRequirement),
                 "the leagues go from the lowest up");
}

void CheckTables(ContentReading& content) {
  CheckProgression(content);
  content.Read<std::vector<ColorConfig>>(content.Open("Colors"));
  content.Read<ChatSettings>(content.Open("ChatConfig"));
}

const Check check(&CheckTables);

const DataSource sources[] = {
    {"CharacterIndex", "CharacterIndex", "", {ValidateDataSourceReference("Character", "OwnableCharacters")}},
    {"SkyholmRoom", "SkyholmRooms", "*", {ValidateDataSourceReference("Character", "heroes")}},
    {"SurvivalMode", "SurvivalModeConf", "", {ValidateDataSourceReference("cost", "resetCosts")}},
};

}  // namespace
