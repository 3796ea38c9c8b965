#pragma once

#include "game/cellar/DataLoader.h"
#include "game/data/tables/AIProfileData.h"
#include "game/data/tables/ArenaLadderData.h"
#include "game/data/tables/BattleRefreshCostData.h"
#include "game/data/tables/BattleShardData.h"
#include "game/data/tables/BondData.h"
#include "game/data/tables/CharacterGearData.h"
#include "game/data/tables/CharacterViewData.h"
#include "game/data/tables/FindDataTable.h"
#include "game/data/tables/GearLevelData.h"
#include "game/data/tables/HeroLevelCostData.h"
#include "game/data/tables/HeroStatsData.h"
#include "game/data/tables/PrestigeConfigData.h"
#include "game/data/tables/RollingLeaderboardData.h"
#include "game/data/tables/StatusEffectDetailsData.h"
#include "game/data/tables/UnlockableObjectsData.h"

class BattleSpecialConditionsData;
class MoveData;

// The tables of the game's design. They exist from the start, but stay empty until their files have loaded;
// nothing waits for them. If a file is missing or unreadable, this is logged, and the others still load.
class ProgressionDataManager : public Tracked {
 public:
  ProgressionDataManager();
  ~ProgressionDataManager() override;

  void ReloadData(const DataLoader& load);
  void Teardown();
  bool IsLoading() const { return !_pending.empty(); }
  bool IsLoaded() const { return !IsLoading(); }

  const ::HeroLevelCostData& HeroLevelCostData() const { return _heroLevelCost; }
  const ::PrestigeConfigData& PrestigeConfigData() const { return _prestigeConfig; }
  const ::HeroStatsData& HeroStatsData() const { return _heroStats; }
  const ::GearLevelData& GearLevelData() const { return _gearLevel; }
  const ::CharacterGearData& CharacterGearData() const { return _characterGear; }
  const ::CharacterViewData& CharacterViewData() const { return _characterView; }
  const ::FindDataTable& FindDataTable() const { return _findData; }
  const ::BattleShardData& BattleShardData() const { return _battleShards; }
  const ::BattleRefreshCostData& BattleRefreshCostData() const { return _battleRefreshCosts; }
  const ::ArenaLadderData& ArenaLadderData() const { return _arenaLadder; }
  const ::RollingLeaderboardData& RollingLeaderboardData() const { return _rollingLeaderboard; }
  const ::UnlockableObjectsData& UnlockableObjectsData() const { return _unlockableObjects; }
  const ::StatusEffectDetailsData& StatusEffectDetailsData() const { return _statusEffectDetails; }
  const ::BondData& BondData() const { return _bonds; }
  const ::AIProfileData& AIProfileData() const { return _aiProfiles; }
  const ::MoveData& MoveData() const { return *_moves; }
  const ::BattleSpecialConditionsData& BattleSpecialConditionsData() const {
    return *_battleSpecialConditions;
  }

 private:
  enum class FileForm { Text, Compiled };
  struct TableFile {
    const char* name;
    FileForm form;
    IStaticData& table;
  };
  void OnFileLoaded(const TableFile& table, const DataFile& file);

  ::HeroLevelCostData _heroLevelCost;
  ::PrestigeConfigData _prestigeConfig;
  ::HeroStatsData _heroStats;
  ::GearLevelData _gearLevel;
  ::CharacterGearData _characterGear;
  ::CharacterViewData _characterView;
  ::FindDataTable _findData;
  ::BattleShardData _battleShards;
  ::BattleRefreshCostData _battleRefreshCosts;
  ::ArenaLadderData _arenaLadder;
  ::RollingLeaderboardData _rollingLeaderboard;
  ::UnlockableObjectsData _unlockableObjects;
  ::StatusEffectDetailsData _statusEffectDetails;
  ::BondData _bonds;
  ::AIProfileData _aiProfiles;
  // These two use types from the floor above.
  const std::unique_ptr<::BattleSpecialConditionsData> _battleSpecialConditions;
  const std::unique_ptr<::MoveData> _moves;

  const std::vector<TableFile> _tables = TableFiles();  // in loading order
  std::vector<TableFile> TableFiles();
  std::unordered_set<const TableFile*> _pending;
  double _startTime = 0;
};
