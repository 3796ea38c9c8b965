#pragma once

#include "engine/base/Log.h"
#include "engine/content/FileSet.h"
#include "game/combat/sim/CombatAITuningDataManager.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "game/profile/CharacterInstance.h"

// The game's data, as far as battles need it.
class BattleContent : public Tracked {
 public:
  // The folder has each data file under the name by which the game asks for it, with any ending, as JSON text
  // or compiled. Without a folder it is the game's own. Throws for what cannot be played as it is written.
  explicit BattleContent(const std::string& folder = "");

  // A battle's record that has no mistakes; throws for any other.
  Json::Value ReadBattle(const std::string& path) const;

  const DesignData& Design() const { return _design; }
  const CombatAITuningDataManager& AITuning() const { return _aiTuning; }
  // About moves that can be played all the same.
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
