#include "game/combat/rules/MoveData.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/data/records/CharacterPrototype.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/tables/CharacterAttributeIndex.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "tests/game/data/Fixtures.h"

namespace {

// The game's data, as packaged for players.
class WorldDataTest : public DataTest {
 protected:
  WorldDataTest() {
    files.AddWorld();
    protoDB.Load(files.Loader(), "ProtoDB", nullptr, true);
    progression.ReloadData(files.Loader());
    index.Setup(files.Loader());
  }

  ProtoDBManager protoDB;
  ProgressionDataManager progression;
  CharacterAttributeIndex index;
};

TEST_F(WorldDataTest, HasRecordsOfEveryKindThatAreFoundByTheirIds) {
  for (const char* category : {"AIAbility",
                               "Achievement",
                               "Arena",
                               "Campaign",
                               "Chapter",
                               "Character",
                               "Combatant",
                               "Currency",
                               "EventSchedule",
                               "EventTimingSequence",
                               "Gear",
                               "LootTable",
                               "Map",
                               "Mapset",
                               "MatchmakingBand",
                               "Material",
                               "Mission",
                               "PvPBattle",
                               "PvPEventData",
                               "PvPLadder",
                               "ScriptedBattle",
                               "ScriptedBattleRewards",
                               "Shard",
                               "Stat",
                               "Synergy",
                               "ThreatNode",
                               "XPItem"}) {
    const std::vector<std::string> ids = protoDB.GetAllProtoIDsForCategory(category);
    EXPECT_FALSE(ids.empty()) << category;
    for (const std::string& id : ids) EXPECT_TRUE(protoDB.GetPrototype<Prototype>(category, id)) << id;
  }
}

TEST_F(WorldDataTest, SaysWhereAShardIsToBeFound) {
  const auto found = progression.FindDataTable().GetFindDataEntry("shard_vesh", 1);
  ASSERT_TRUE(found);
  EXPECT_FALSE(found->BattleDataList.empty());
  const auto chanceIn = [&](std::string_view offer) {
    const auto source =
        std::ranges::find(found->StoreOfferIDs, offer, &FindDataTable::StoreData::LoottableID);
    return source == found->StoreOfferIDs.end() ? 0 : source->Percentage;
  };
  EXPECT_EQ(chanceIn("offer_vesh"), 1);
  EXPECT_NEAR(chanceIn("offer_market"), 1 - 0.6f * 0.6f, 1e-6f) << "two rolls of four in ten";
}

TEST_F(WorldDataTest, EveryHeroIsWhole) {
  EXPECT_EQ(problems, std::vector<std::string>());
  const GlobalConfigManager config;
  ASSERT_GE(index.GetOwnableCharacterProtoIDs().size(), 12u);
  for (const std::string& hero : index.GetOwnableCharacterProtoIDs()) {
    SCOPED_TRACE(hero);
    const auto record = protoDB.GetPrototype<CharacterPrototype>(hero);
    ASSERT_TRUE(record);
    EXPECT_EQ(index.GetCharacterProtoIDByShardID(record->shardProtoId), hero);
    EXPECT_GE(progression.MoveData().GetMoveDataFromSynergyList(record->Synergies).size(), 3u);
    for (int32_t rank = 0; rank <= config.maximumHeroicRank + 1; ++rank) {
      EXPECT_GT(progression.HeroStatsData().GetHeroStats(hero, rank)->GetBaseStat(HeroStat::HP, 1, 1), 0);
      EXPECT_TRUE(progression.CharacterViewData().GetViewData(hero, rank));
    }
  }
}

}  // namespace
