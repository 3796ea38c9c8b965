#pragma once

#include "engine/base/Log.h"
#include "engine/content/FileSet.h"
#include "game/combat/sim/CombatAITuningDataManager.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "game/profile/CharacterInstance.h"

// The part of the game's data that battles need.
class BattleContent : public Tracked {
 public:
  // The folder has the data files under the names that the game uses, with any extension, as JSON text or
  // compiled. Without a folder, this reads the game's own data. Throws if the data is not playable.
  explicit BattleContent(const std::string& folder = "");

  // Reads the record of a battle. Throws if it has a mistake.
  Json::Value ReadBattle(const std::string& path) const;

  const DesignData& Design() const { return _design; }
  const CombatAITuningDataManager& AITuning() const { return _aiTuning; }
  // Problems with moves that can be played nevertheless.
  const std::string& Complaints() const { return _complaints; }

 private:
  struct File {
    std::string path;
    Json::Value root;
  };

  std::optional<File> Find(std::string_view name) const;
  File Need(const char* name) const;
  void Deliver(const std::string& name, const Action<const DataFile&>& loaded) const;
  void Hear(const std::string& text, const std::string&, LogKind kind);

  std::string _folder;
  ProtoDBManager _protoDB;
  ProgressionDataManager _progression;
  GlobalConfigManager _config;
  CombatAITuningDataManager _aiTuning;
  DesignData _design{_protoDB, _progression, _config};
  std::string _problem;
  std::string _complaints;
};
