#pragma once

#include "game/combat/rules/StatusModifiers.h"
#include "game/combat/sim/CombatAITuningDataManager.h"
#include "game/combat/sim/HeadlessBattle.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "tests/game/data/Fixtures.h"

// A small world to fight in. A hero has the moves that are named after it, "strike" if there are none.
class BattleTest : public DataTest {
 protected:
  BattleTest() { events.Setup(nullptr); }

  // Members of its row in the table of stats, besides "StrBase": 10, "StaBase": 100 and the like.
  void Hero(const std::string& id, const std::string& stats = "", const std::string& record = "");
  // Members of the move and of its one ability, besides those of a plain blow.
  void Move(const std::string& hero, const std::string& id, const std::string& move = "",
            const std::string& ability = "");
  void Load();       // after the last of them
  void LoadWorld();  // the game's own heroes, in place of these

  // Whoever is named more than once gets ids like "wolf2".
  std::shared_ptr<BattleInstance> Battle(const std::vector<std::string>& attackers,
                                         const std::vector<std::vector<std::string>>& waves,
                                         const std::string& members = "");
  // Everybody stands in the arena, nobody has moved.
  void Begin(const std::vector<std::string>& attackers, const std::vector<std::string>& defenders,
             const std::string& members = "");
  void Begin(std::shared_ptr<BattleInstance> battle);
  // Who acts in the next turns.
  std::string Turns(int count);
  // One move outside of any turn. What it did; null if nothing.
  std::shared_ptr<MoveHistory> Use(const std::string& actor, const std::string& move,
                                   const std::string& target,
                                   MoveExecutionType event = MoveExecutionType::Selected);
  // From now on every roll of the battle is this number.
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
  MoveHistoryList used;  // what Use has done so far

 private:
  Json::Value _characters = Json::Value::Object();
  Json::Value _stats = Json::Value::Object();
  Json::Value _moves = Json::Value::Array();
  std::unordered_set<std::string> _armed;
};
