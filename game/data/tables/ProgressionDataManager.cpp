#include "game/data/tables/ProgressionDataManager.h"

#include "engine/base/Clock.h"
#include "game/cellar/Files.h"
#include "game/cellar/LoggingManager.h"
#include "game/combat/rules/MoveData.h"
#include "game/profile/BattleSpecialConditionsData.h"
#include "json/Compiler.h"
#include "json/Parser.h"
#include "json/Text.h"

ProgressionDataManager::ProgressionDataManager()
    : _battleSpecialConditions(std::make_unique<::BattleSpecialConditionsData>()),
      _moves(std::make_unique<::MoveData>(&_statusEffectDetails)) {}

ProgressionDataManager::~ProgressionDataManager() = default;

std::vector<ProgressionDataManager::TableFile> ProgressionDataManager::TableFiles() {
  return {
      {Files::heroLevelCost, FileForm::Text, _heroLevelCost},
      {Files::prestigeConfig, FileForm::Text, _prestigeConfig},
      {Files::heroStatsFile, FileForm::Text, _heroStats},
      {Files::aiProfileFile, FileForm::Text, _aiProfiles},
      {Files::gearLevelFile, FileForm::Text, _gearLevel},
      {Files::characterGearFile, FileForm::Text, _characterGear},
      {Files::characterViewfile, FileForm::Text, _characterView},
      {Files::findDataTableFile, FileForm::Compiled, _findData},
      {Files::battleShardDataFile, FileForm::Compiled, _battleShards},
      {Files::battleRefreshCostDataFile, FileForm::Text, _battleRefreshCosts},
      {Files::pvpLadderDataFile, FileForm::Text, _arenaLadder},
      {Files::rollingLeaderboardDataFile, FileForm::Text, _rollingLeaderboard},
      {Files::battleSpecialConditionsDataFile, FileForm::Text, *_battleSpecialConditions},
      {Files::unlockableObjectsDataFile, FileForm::Text, _unlockableObjects},
      {Files::statusEffectDetailsFile, FileForm::Text, _statusEffectDetails},
      {Files::moveDataFile, FileForm::Compiled, *_moves},
      {Files::bondFile, FileForm::Compiled, _bonds},
  };
}

void ProgressionDataManager::ReloadData(const DataLoader& load) {
  _startTime = Clock::SinceStart();
  for (const TableFile& table : _tables) _pending.insert(&table);
  for (const TableFile& table : _tables) {
    load(table.name, {this, [this, &table](const DataFile& file) { OnFileLoaded(table, file); }});
  }
}

void ProgressionDataManager::OnFileLoaded(const TableFile& table, const DataFile& file) {
  if (!_pending.erase(&table)) return;  // torn down in the meantime, or requested twice
  try {
    table.table.ReloadData(table.form == FileForm::Text ? Json::Parser::Parse(file.Contents().Text())
                                                        : Json::Compiler::Parse(file.Contents().Bytes()));
  } catch (const std::exception& exception) {
    LoggingManager::LogError("Unable to load data from source file " + std::string(table.name) + ": " +
                             exception.what());
  }
  const std::string seconds = Json::FormatFloat(static_cast<float>(Clock::SinceStart() - _startTime));
  LoggingManager::Log("ProgressionDataLoader: " + file.name + " loaded in " + seconds);
  if (_pending.empty()) LoggingManager::Log("ProgressionDataLoader Load in " + seconds);
}

void ProgressionDataManager::Teardown() {
  _pending.clear();
  for (const TableFile& table : _tables) table.table.Teardown();
}
