#include "game/cellar/LocalizationManager.h"
#include "game/combat/rules/MoveData.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "json/Writer.h"
#include "tests/game/data/Fixtures.h"

namespace {

class TablesTest : public DataTest {
 protected:
  template <class Table>
  static void Fill(Table& table, const char* text) {
    table.ReloadData(Json::Parser::Parse(text));
  }
};

TEST_F(TablesTest, TablesLoadIndependentlyAndInPlace) {
  ProgressionDataManager manager;
  const HeroStatsData& stats = manager.HeroStatsData();
  files["HeroStats"] = R"({"vesper": [{"StrBase": 3}]})";
  files["GearLevel"] = "[[1, 2, 3]";
  files["CharacterGear"] = "[]";
  files.AddCompiled("BattleShardData", R"({"battle_1": "shard_vesper"})");
  manager.ReloadData(files.Loader());
  EXPECT_TRUE(manager.IsLoaded());
  const auto row = stats.GetHeroStats("vesper", 0);
  EXPECT_EQ(row->StrBase, 3);
  EXPECT_EQ(manager.BattleShardData().GetShardForBattle("battle_1"), "shard_vesper");
  EXPECT_EQ(std::ranges::count(problems,
                               "Unable to load data from source file CharacterGear: an object is expected"),
            1);
  EXPECT_EQ(problems.size(), 15u) << "two of the seventeen are sound";

  files["HeroStats"] = R"({"vesper": []})";
  manager.ReloadData(files.Loader());
  EXPECT_EQ(row->StrBase, 3) << "what was handed out stays";
  EXPECT_THROW(stats.GetHeroStats("vesper", 0), std::out_of_range);
  manager.Teardown();
  EXPECT_FALSE(stats.HasDataForHeroProtoID("vesper"));
}

TEST_F(TablesTest, FilesThatComeAfterATeardownAreNotTaken) {
  files["HeroStats"] = R"({"vesper": []})";
  std::vector<std::function<void()>> answers;
  const DataLoader slow = [&](const std::string& name, Action<const DataFile&> loaded) {
    answers.push_back([this, name, loaded] { files.Loader()(name, loaded); });
  };
  ProgressionDataManager manager;
  manager.ReloadData(slow);
  EXPECT_TRUE(manager.IsLoading());
  manager.Teardown();
  for (const auto& answer : answers) answer();
  EXPECT_TRUE(manager.IsLoaded());
  EXPECT_FALSE(manager.HeroStatsData().HasDataForHeroProtoID("vesper"));
  EXPECT_TRUE(problems.empty());
}

TEST_F(TablesTest, BaseStatsAreCountedInFloats) {
  HeroStatsData table;
  Fill(table, R"({"vesper": [{"StaBase": 20, "StaMod": 2, "HpMod": 5, "AtkModBase": 1.5, "RankUpItem": "s"},
                             {"RankUpItem": "s2"}],
                  "Vesper": [{"RankUpItem": "s3"}, {}]})");
  const auto vesper = table.GetHeroStats("vesper", 0);
  EXPECT_EQ(vesper->GetBaseStat(HeroStat::HP, 10, 1.5f), 300);
  EXPECT_EQ(vesper->GetBaseStat(HeroStat::AtkMod, 10, 1.5f), 1.5f) << "prestige does not touch it";
  EXPECT_EQ(vesper->GetBaseStat(HeroStat::None, 10, 1), 0);
  EXPECT_TRUE(problems.empty());
  EXPECT_EQ(vesper->GetBaseStat(HeroStat::Turn, 10, 1), 0);
  EXPECT_EQ(problems, std::vector<std::string>{"Invalid lookup stat Turn"});
  EXPECT_THROW(table.GetHeroStats("vesper", 2), std::out_of_range);
  EXPECT_THROW(table.GetMaxRank("nobody"), std::out_of_range);
  EXPECT_EQ(table.GetCharacterProtoIdsFromShardProtoId("s"), std::vector<std::string>{"vesper"});
  EXPECT_TRUE(table.GetCharacterProtoIdsFromShardProtoId("s2").empty())
      << "there is no way up from the last rank";

  PrestigeConfigData prestige;
  Fill(prestige, R"({"maxPrestigeBonus": 10, "prestigeCost": [{"prestigeCostId": "first"}]})");
  EXPECT_EQ(prestige.PrestigeMultiplier(), 0.099999994f);
  EXPECT_EQ(prestige.GetPrestigeCostData(0)->CostID, "first");
  EXPECT_FALSE(prestige.GetPrestigeCostData(1));
}

TEST_F(TablesTest, LevelsCountFromOne) {
  HeroLevelCostData levels;
  Fill(levels, R"({"PlayerLevel": [[5, 60, 120, 10, 20, 0, 50], [7, 61]], "HeroLevel": [[0, 10]]})");
  EXPECT_EQ(levels.GetPlayerLevelData(1)->PlayerXPtoLevel, 50);
  EXPECT_EQ(levels.GetPlayerLevelData(2)->PvEEnergySoft, 61);
  EXPECT_EQ(levels.GetPlayerLevelData(2)->PvPEnergyHard, 0);
  for (const int32_t outside : {0, 3, -5}) EXPECT_FALSE(levels.GetPlayerLevelData(outside)) << outside;

  GearLevelData gear;
  Fill(gear, "[[1, 1, 0], [10, 2, 500]]");
  EXPECT_EQ(gear.GetUpgradeCost(2), 500);
  EXPECT_EQ(gear.GetUpgradeCost(3), 0);
  EXPECT_EQ(gear.GetCharacterLevelReq(2), 10);
  EXPECT_THROW(gear.GetCharacterLevelReq(0), std::out_of_range);
}

TEST_F(TablesTest, SkinsAreTheLastLooksOfTheirKind) {
  CharacterViewData table;
  Fill(table, R"({"vesper": [{"ModelPrefabAsset": "a", "CutsceneScale": 0}, {"ModelPrefabAsset": "b"},
                             {"ModelPrefabAsset": "c", "Legendary": true, "CutsceneScale": -2.0}], "odd": 5})");
  EXPECT_EQ(table.GetViewData("vesper", 0)->CutsceneScale(), 1);
  EXPECT_EQ(table.GetViewData("vesper", 2)->CutsceneScale(), -2);
  for (const int32_t rank : {-1, 3}) EXPECT_FALSE(table.GetViewData("vesper", rank));
  EXPECT_FALSE(table.GetViewData("odd", 0));
  EXPECT_EQ(table.GetViewDataUsingSkin("vesper", CharacterViewData::HEROIC_SKIN)->ModelPrefabAsset, "b");
  EXPECT_EQ(table.GetViewDataUsingSkin("vesper", CharacterViewData::LEGENDARY_SKIN)->ModelPrefabAsset, "c");
}

TEST_F(TablesTest, RefreshesCostTheLastPriceBeyondTheList) {
  BattleRefreshCostData table;
  ProtoDBManager protoDB;
  protoDB.Open(Json::Parser::Parse(R"({"Currency": {"gem": {"typeName": "Tempus"}}})"));
  Fill(table,
       R"({"b": [{"CurrencyId": "gem", "CurrencyValue": 10}, {"CurrencyId": "gem", "CurrencyValue": 20}],
                  "none": [], "odd": [{"CurrencyId": "acorn", "CurrencyValue": 1}]})");
  for (const auto& [attempt, price] : {std::pair(1, 10), {2, 20}, {7, 20}}) {
    EXPECT_EQ(table.GetRefreshCost(protoDB, "b", attempt)[Currency::Tempus], price);
  }
  EXPECT_TRUE(problems.empty());
  for (const auto& [battle, attempt] : {std::pair("b", 0), {"none", 1}, {"B", 1}, {"odd", 1}}) {
    EXPECT_TRUE(table.GetRefreshCost(protoDB, battle, attempt).IsFree()) << battle;
  }
  EXPECT_EQ(problems.size(), 4u);
}

TEST_F(TablesTest, TheLadderEndsWhereTheFirstLeagueIsOutOfReach) {
  ArenaLadderData ladder;
  Fill(ladder, R"([{"TrophyRequirement": 10}, {"TrophyRequirement": 100},
                   {"TrophyRequirement": 300, "PlayerLimit": 50}, {"TrophyRequirement": 200}])");
  const struct {
    int32_t points, rank, league;
  } cases[] = {{5, 1, -1}, {99, 1, 0}, {150, 1, 1}, {400, 51, 1}, {400, 50, 3}, {250, 1, 1}};
  for (const auto& [points, rank, league] : cases) {
    const auto entry = ladder.GetLadderEntry(points, rank);
    EXPECT_EQ(entry ? entry->Rank : -1, league) << points << " at " << rank;
  }
}

TEST_F(TablesTest, StatusEffectsAreFoundByKindAndSign) {
  StatusEffectDetailsData table;
  Fill(table, R"({"StatModifierSpeedNegative": {"Icon": "slow"}, "StunModifier": {"Icon": "stun"}})");
  EXPECT_EQ(table.GetStatusEffectDetails("StatModifier", "Speed", -3)->Icon, "slow");
  EXPECT_EQ(table.GetStatusEffectDetails("StunModifier", "", 0)->Icon, "stun");
  EXPECT_EQ(table.GetStatusEffectDetails("StatModifier", "Speed", 3)->Icon, "combathud_statusicon_NotFound");
}

TEST_F(TablesTest, BondsAndTheirMoves) {
  BondData bonds;
  Fill(bonds,
       R"([{"BondID": "dawn", "Synergies": ["Sky", "Storm"], "Levels": [{"MoveID": "m1"}, {"MoveID": "m2"}]},
                  {"BondID": "dusk", "Synergies": ["Night"], "Levels": [{"MoveID": "m1"}, {"MoveID": "m3"}]}])");
  EXPECT_EQ(bonds.GetBondsForSynergies({"Storm", "Sky"}), std::vector<std::string>{"dawn"});
  EXPECT_TRUE(bonds.GetBondsForSynergies({}).empty());
  MoveData moves;
  Fill(moves, R"([{"Id": "m1", "Name": "one"}, {"Id": "m3", "Name": "three"}])");
  const LocalizationManager loc;
  EXPECT_EQ(bonds.GetMoveNameList(moves, loc), (std::vector<std::string>{"[one]", "[three]"}));
  const auto places = bonds.GetMoveNameToIndexDict(moves, loc);
  EXPECT_EQ(places.at("[one]"), 1) << "the first bond that has it";
  EXPECT_EQ(places.at("[three]"), 2);
}

TEST_F(TablesTest, WhereToFindHandsOutCopies) {
  FindDataTable table;
  Fill(table, R"({"shard": [{}, {"BattleDataList": [{"ProtoID": "b", "Percentage": 0.5}],
                                 "StoreOfferProtoIDs": [{"LoottableID": "o"}]}], "empty": []})");
  EXPECT_EQ(table.MemberNames(), std::vector<std::string>{"shard"});
  auto entry = table.GetFindDataEntry("shard", 1);
  ASSERT_TRUE(entry);
  EXPECT_EQ(entry->BattleDataList.at(0).Percentage, 0.5f);
  entry->BattleDataList.clear();
  EXPECT_EQ(
      Json::Writer::Write(FindDataTable::FindDataEntry::ConvertToJSON(*entry), false),
      R"({"BattleDataList":[],"StoreOfferProtoIDs":[{"LoottableID":"o","Percentage":0}],"MissionProtoIDs":[]})");
  entry->StoreOfferIDs.clear();
  EXPECT_EQ(table.GetFindDataEntry("shard", 1)->StoreOfferIDs.size(), 1u);
  for (const int32_t rank : {-1, 2}) EXPECT_FALSE(table.GetFindDataEntry("shard", rank));
}

}  // namespace
