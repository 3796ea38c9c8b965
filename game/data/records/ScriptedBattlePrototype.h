#pragma once

#include "game/data/records/Prototype.h"

class ArenaPrototype;
class LootTablePrototype;
class PvPBattlePrototype;

// The name of a data file that the CutsceneManager plays.
struct CutsceneId : std::string {
  static std::string_view What() { return "cutscene"; }
};

// The name of a data file that the TextScrollManager shows.
struct TextScrollId : std::string {
  static std::string_view What() { return "text scroll"; }
};

// A defender, and its place in the scene.
struct EncounterCharacterSlotMapping {
  std::string CharacterID;  // one of the battle's EncounterCharacters
  int32_t SlotID = 0;
  static void Describe(Type<EncounterCharacterSlotMapping>& type);
};

// One wave of enemies.
struct EncounterData {
  std::vector<EncounterCharacterSlotMapping> Defenders;
  std::vector<std::string> DefenderStatusEffects;
  AtLeast<1> MaxEnemies;
  AssetId IntroCameraPrefab;
  TextId BossAnnouncement;
  CutsceneId Cutscene;
  static void Describe(Type<EncounterData>& type);
};

// The design of a battle: its place, opponents, price and rewards.
class ScriptedBattlePrototype : public Prototype {
 public:
  TextId Name;
  Lower<Id<ArenaPrototype>> Arena;
  std::string Room;
  Lower<CostId> Cost;
  Lower<CostId> AutoResolveCost;
  AtLeast<0> XP;  // for the player
  AtLeast<0> RecommendedPowerScore;
  AtLeast<0> DailyMaximum;
  AtLeast<-1> RefreshMaximum;  // -1: no limit
  Id<LootTablePrototype> FirstRewardTable;
  Id<LootTablePrototype> SubsequentRewardTable;

  std::vector<EncounterData> Encounters;  // in the order of the waves
  std::vector<Json::Value> EncounterCharacters;

  TextScrollId TextScroll;  // shown before the battle
  CutsceneId EndCutscene;
  CutsceneId ReturnToMapCutscene;
  Id<PvPBattlePrototype> PvPBattle;
  Id<ScriptedBattlePrototype> ReplacementBattleId;  // reported instead of this one

  const std::vector<std::string>& DefendingSuperteamHeroes() const { return _defendingSuperteam.Heroes; }
  Json::Value GetHeroDataById(std::string_view heroId) const;  // null if it does not fight here

  static void Describe(Type<ScriptedBattlePrototype>& type);

 private:
  struct DefendingSuperteam {
    std::vector<std::string> Heroes;
    static void Describe(Type<DefendingSuperteam>& type);
  } _defendingSuperteam;
};
