#pragma once

#include "game/combat/rules/StatusModifiers.h"
#include "game/combat/sim/CombatAITuningDataManager.h"
#include "game/combat/sim/HeadlessBattle.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "tests/game/data/Fixtures.h"

// A small world for battles. Heroes have the moves that Move gives them, or else a plain "strike".
class BattleTest : public DataTest {
 protected:
  BattleTest() { events.Setup(nullptr); }

  // Adds a hero. The stats replace defaults such as "StrBase": 10 and "StaBase": 100.
  void Hero(const std::string& id, const std::string& stats = "", const std::string& record = "");
  // Adds a move with one ability. The members change what is otherwise a plain blow.
  void Move(const std::string& hero, const std::string& id, const std::string& move = "",
            const std::string& ability = "");
  void Load();       // call this after the last Hero or Move
  void LoadWorld();  // uses the game's own heroes instead

  // If a hero is named more than once, the others get ids like "wolf2".
  std::shared_ptr<BattleInstance> Battle(const std::vector<std::string>& attackers,
                                         const std::vector<std::vector<std::string>>& waves,
                                         const std::string& members = "");
  // Starts a battle. Everybody is in the arena, and nobody has moved yet.
  void Begin(const std::vector<std::string>& attackers, const std::vector<std::string>& defenders,
             const std::string& members = "");
  void Begin(std::shared_ptr<BattleInstance> battle);
  // Plays this many turns, and returns who acted in them.
  std::string Turns(int count);
  // Uses a move outside of any turn. Returns what it did; null if nothing.
  std::shared_ptr<MoveHistory> Use(const std::string& actor, const std::string& move,
                                   const std::string& target,
                                   MoveExecutionType event = MoveExecutionType::Selected);
  // From now on, every roll in the battle gives this number.
  void Rig(int32_t roll);
  CombatantList Everybody() const;
  CombatantInstance& operator[](const std::string& id) { return *model->GetCombatantInstance(id); }
  std::shared_ptr<CharacterModifier> Apply(const std::string& id, const std::string& modifier,
                                           const std::string& lifecycle = R"({"Type": "Lifecycle"})");

  EventManager events;
  GlobalConfigManager config;
  ProtoDBManager protoDB;
  ProgressionDataManager progression;
  CombatAITuningDataManager aiTuning;
  DesignData design{protoDB, progression, config};

  std::shared_ptr<BattleInstance> battle;
  std::unique_ptr<BattleModel> model;
  std::unique_ptr<HeadlessBattle> fight;
  MoveHistoryList used;  // all results of Use so far

 private:
  Json::Value _characters = Json::Value::Object();
  Json::Value _stats = Json::Value::Object();
  Json::Value _moves = Json::Value::Array();
  std::unordered_set<std::string> _armed;
};
