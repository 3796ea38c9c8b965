#include "game/combat/sim/CombatAITuningDataManager.h"
#include "game/data/config/ChatConfigManager.h"
#include "game/data/config/ColorManager.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "game/profile/BattleSpecialConditionsData.h"
#include "tools/check/DataSource.h"

namespace {

// `keys` says what the table's keys must be the ids of.
template <class Table>
typename Table::Shape ReadTable(ContentReading& content, const char* name, const char* keys = nullptr) {
  const Json::Value table = content.Open(name);
  if (keys) content.Each(table, [&](const Json::Value&) { content.Names(keys, content.Key()); });
  return content.Read<typename Table::Shape>(table);
}

// A new level must never take anything away from the player, and must begin where the last one ends.
void CheckLevels(ContentReading& content, const LevelCosts& costs) {
  const auto rises = [&](auto member) { return std::ranges::is_sorted(costs.PlayerLevel, {}, member); };
  content.Expect(rises(&PlayerLevel::MaxHeroLevel) && rises(&PlayerLevel::PvEEnergySoft) &&
                     rises(&PlayerLevel::PvEEnergyHard) && rises(&PlayerLevel::PvPEnergySoft) &&
                     rises(&PlayerLevel::PvPEnergyHard),
                 "PlayerLevel: a new level takes something away");
  for (size_t i = 1; i < costs.PlayerLevel.size(); ++i) {
    const PlayerLevel &last = costs.PlayerLevel[i - 1], &next = costs.PlayerLevel[i];
    content.Expect(
        next.PlayerTotalXP == last.PlayerTotalXP + last.PlayerXPtoLevel && last.PlayerXPtoLevel > 0,
        "PlayerLevel: level " + std::to_string(i + 1) + " does not begin where the last one ends");
  }
  for (size_t i = 1; i < costs.HeroLevel.size(); ++i) {
    const HeroLevel &last = costs.HeroLevel[i - 1], &next = costs.HeroLevel[i];
    content.Expect(next.HeroTotalXP == last.HeroTotalXP + last.HeroXPtoLevel && last.HeroXPtoLevel > 0,
                   "HeroLevel: level " + std::to_string(i + 1) + " does not begin where the last one ends");
  }
}

void CheckProgression(ContentReading& content) {
  CheckLevels(content, ReadTable<HeroLevelCostData>(content, "HeroLevelCost"));
  ReadTable<PrestigeConfigData>(content, "PrestigeConfig");
  ReadTable<HeroStatsData>(content, "HeroStats", "Character");
  content.Expect(std::ranges::is_sorted(ReadTable<GearLevelData>(content, "GearLevel"), {},
                                        [](const GearLevel& step) {
                                          return std::tuple<int32_t, int32_t>(step.LevelReq,
                                                                              step.UpgradeCost);
                                        }),
                 "each level asks for no less than the last one");
  ReadTable<CharacterGearData>(content, "CharacterGear", "Character");
  ReadTable<CharacterViewData>(content, "CharacterView", "Character");
  ReadTable<FindDataTable>(content, "FindTableData");
  ReadTable<BattleShardData>(content, "BattleShardData", "ScriptedBattle");
  ReadTable<BattleSpecialConditionsData>(content, "BattleSpecialConditions",
                                         "ScriptedBattle or PvPEventData");
  ReadTable<StatusEffectDetailsData>(content, "StatusEffectDetails");
  ReadTable<BondData>(content, "Bonds");

  for (const auto& [battle, prices] :
       ReadTable<BattleRefreshCostData>(content, "BattleRefreshCosts", "ScriptedBattle")) {
    content.Expect(!prices.empty(), battle + " has no price");
  }
  content.Expect(!content.Table("RollingLeaderboard").IsEmpty(), "nobody says how long trophies count");
  for (const auto& board : ReadTable<RollingLeaderboardData>(content, "RollingLeaderboard"))
    content.Expect(board.StartDate < board.EndDate, board.Key + " ends before it begins");
  const std::vector<ArenaLadderEntry> leagues = ReadTable<ArenaLadderData>(content, "ArenaLadder");
  content.Expect(std::ranges::is_sorted(leagues, {}, &ArenaLadderEntry::TrophyRequirement),
                 "the leagues go from the lowest up");
}

void CheckTables(ContentReading& content) {
  CheckProgression(content);
  content.Read<std::vector<ColorConfig>>(content.Open("Colors"));
  content.Read<ChatSettings>(content.Open("ChatConfig"));
  content.Read<CombatAITuning>(content.Open("CombatAITuning"));
}

const Check check(&CheckTables);

const NameList levels("player level", [](const ContentReading& content) {
  NameList::List names;
  for (int32_t level = 1; level <= content.Table("HeroLevelCost")["PlayerLevel"].Size(); ++level)
    names.push_back(std::to_string(level));
  return names;
});

const DataSource sources[] = {
    {"UnlockableObject",
     "UnlockableObjects",
     "=>",
     {ValidateRecord<UnlockableObjectEntry>(""),
      {"UnlockLevel", false,
       [](ContentReading& content, const Json::Value& level) {
         if (level.AsInt() > 0) content.Names("player level", level.Text());
       }}}},
    {"CharacterIndex",
     "CharacterIndex",
     "",
     {ValidateDataSourceReference("Character", "OwnableCharacters"), {"*", Nullable}}},
    {"AIProfile",
     "CharacterAIProfiles",
     "*=>",
     {ValidateNumber("=>", {0}),
      {"", false,
       [](ContentReading& content, const Json::Value& weights) {
         content.Expect(
             weights.Size() == 13,
             "13 numbers are expected: a weight for each kind of move, and how often it aims well");
         int64_t sum = -weights[weights.Size() - 1].AsLong();
         for (const Json::Value weight : weights.Elements()) sum += weight.AsLong();
         content.Expect(sum > 0, "it does not want to do anything");
       }}}},
};

// The game and the server find only the first one of a name.
const Check names([](ContentReading& content) {
  const std::tuple<const char*, Json::Value, const char*> lists[] = {
      {"content/data/StoreOffers.json", content.Table("StoreOffers"), "id"},
      {"content/data/Bonds.json", content.Table("Bonds"), "BondID"},
      {"content/data/AndroidAchievements.json", content.Table("AndroidAchievements"), "AchievementID"},
      {"content/server/SpecialOffers.json", content.File("server/SpecialOffers.json"), "Id"},
      {"content/server/AllianceMissions.json", content.File("server/AllianceMissions.json")["Missions"],
       "ID"}};
  for (const auto& [file, list, key] : lists) {
    content.Blame(file);
    std::set<std::string> known;
    for (const Json::Value item : list.Elements()) {
      const std::string name = item[key].Text();
      content.Expect(known.insert(name).second, "there are two \"" + name + "\"");
    }
  }
});

}  // namespace
