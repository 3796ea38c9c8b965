#include "game/cellar/EventManager.h"
#include "game/data/records/EventSchedulePrototype.h"
#include "game/data/records/GearPrototype.h"
#include "game/data/records/MapPrototype.h"
#include "game/data/records/MissionPrototype.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/records/PvPEventDataPrototype.h"
#include "game/data/records/PvPLadderPrototype.h"
#include "game/data/records/ScriptedBattlePrototype.h"
#include "game/data/records/ScriptedBattleRewardsPrototype.h"
#include "game/profile/ProfileData.h"
#include "tests/game/data/Fixtures.h"

namespace {

class RecordsTest : public DataTest {
 protected:
  template <class T>
  std::shared_ptr<const T> Read(const std::string& database, std::string_view id = "x") {
    files.AddCompiled("ProtoDB", database);
    protoDB.Load(files.Loader(), "ProtoDB", nullptr);
    return protoDB.GetPrototype<T>(id);
  }
  ProtoDBManager protoDB;
};

TEST_F(RecordsTest, ChaptersKnowTheirMaps) {
  const auto campaign = Read<CampaignPrototype>(R"({
    "Campaign": {"x": {"Type": "liveevent", "Maps": [{"MapID": "Set_1"}, {"MapID": "map_2"}, {"MapID": "set_3"}]}},
    "Mapset": {"set_1": {"NormalMapId": "Map_1", "HardMapId": "map_1_hard"}, "set_3": {"NormalMapId": "map_2"}},
    "Map": {"map_1_hard": {"Nodes": {"a": {}, "b": {"Battles": ["battle_7"]}}}}})");
  EXPECT_EQ(campaign->Type, CampaignType::Normal) << "names are exact";
  const CampaignMap& first = campaign->Maps.at(0);
  EXPECT_EQ(first.NormalMapID(), "map_1");
  EXPECT_EQ(first.GetMapID(CampaignMap::HardMode), "map_1_hard");
  EXPECT_EQ(first.GetModeForMapID("map_1_hard"), 1);
  EXPECT_EQ(first.GetMapIDForBattle(protoDB, "battle_7"), "map_1_hard");
  EXPECT_EQ(first.GetMapIDForBattle(protoDB, "battle_8"), "");
  const CampaignMap& second = campaign->Maps.at(1);
  EXPECT_EQ(second.NormalMapID(), "map_2") << "a chapter may name its only map";
  EXPECT_EQ(second.GetModeForMapID(""), -1);
  EXPECT_EQ(campaign->GetCampaignMapForMapID("map_2"), &second) << "the first that fits";
  EXPECT_EQ(campaign->GetCampaignMapForMapSetID("set_1"), &first);
  EXPECT_EQ(campaign->GetCampaignMapForMapSetID("Set_1"), nullptr);
}

TEST_F(RecordsTest, EachKindOfEventNeedsItsRoom) {
  EventManager events;
  ProfileData player(events);
  player.Load(Json::Parser::Parse(R"({"UnlockedRooms": ["LiveEventsRoom", "LegendaryEventsRoom"]})"));
  using enum CampaignSubType;
  for (const CampaignSubType kind : {None, CharacterEvent, PvP, LegendaryEvent}) {
    EXPECT_EQ(CampaignPrototype::IsCampaignEventRoomUnlocked(player, kind), kind != CharacterEvent);
  }
}

TEST_F(RecordsTest, TheTreeOfAMapEndsEvenInACircle) {
  const auto map = Read<MapPrototype>(R"({"Map": {"x": {"RootNode": "a", "Nodes": {"a": {"Position": [3.5]}},
    "Dependencies": {"a": {"Dependencies": ["d"]}, "b": {"Dependencies": ["a"]}, "c": {"Dependencies": ["a"]},
                     "d": {"Dependencies": ["b", "c"]}, "lost": {"Dependencies": ["nowhere"]}, "open": {}}}}})");
  EXPECT_EQ(map->Nodes.at("a").Position, Vec2(3.5f, 0));
  const auto tree = MapTreeNode::CreateFromMap(*map);
  ASSERT_EQ(tree->childNodes.size(), 2u);
  for (const auto& child : tree->childNodes) {
    ASSERT_EQ(child->childNodes.size(), 1u);
    EXPECT_EQ(child->childNodes[0]->nodeId, "d");
    EXPECT_TRUE(child->childNodes[0]->childNodes.empty()) << "the way back to the root is left out";
  }

  const auto joined = Read<MapPrototype>(R"({"Map": {"x": {"RootNode": "a", "Dependencies": {
    "b": {"Dependencies": ["a"]}, "c": {"Dependencies": ["a", "b"]}, "d": {"Dependencies": ["c"]}}}}})");
  EXPECT_EQ(MapTreeNode::CreateFromMap(*joined)->childNodes.at(1)->childNodes.size(), 1u)
      << "a node with two ways to it has its children once";
}

TEST_F(RecordsTest, ANodeShowsTheArenaOfItsFirstBattle) {
  const auto map = Read<MapPrototype>(R"({
    "Map": {"x": {"Nodes": {"a": {"Battles": ["one", "two"]}, "b": {}, "c": {"Battles": ["two"]}}}},
    "ScriptedBattle": {"one": {"Arena": "DOCK"}, "two": {"Arena": "nowhere"}},
    "Arena": {"dock": {"DioramaPrefab": "crane", "DioramaPvPPrefab": "flag"}}})");
  EXPECT_EQ(map->Nodes.at("a").GetDioramaPrefabName(protoDB, false), "crane");
  EXPECT_EQ(map->Nodes.at("a").GetDioramaPrefabName(protoDB, true), "flag");
  EXPECT_EQ(map->Nodes.at("b").GetDioramaPrefabName(protoDB, false), "");
  EXPECT_EQ(map->Nodes.at("c").GetDioramaPrefabName(protoDB, false), "");
  EXPECT_EQ(MapPrototype::GetAllBattleIds(*map), (std::vector<std::string>{"one", "two", "two"}));
}

TEST_F(RecordsTest, NestedPartsOfRecords) {
  const auto battle = Read<ScriptedBattlePrototype>(R"({
    "ScriptedBattle": {"x": {"Room": "Dock", "Cost": "PvE", "EncounterCharacters": [{"ID": "a", "Rank": 2}],
      "DefendingSuperteam": {"Heroes": ["a"]},
      "Encounters": [{"Defenders": [{"CharacterID": "a", "SlotID": 5}]}, {"MaxEnemies": 3}]}},
    "ScriptedBattleRewards": {"x": {"RewardType2": "Shard", "RewardId2": "s", "RewardAmount2": 5}},
    "Gear": {"x": {"RankData": [{"Recipe": [{"ID": "ore", "Type": "Material", "Amount": 4}],
                                 "Stats": {"Speed": 2, "Strength": 5, "strength": 6, "Luck": 7}}]}},
    "Mission": {"x": {"duration": -1, "rewardsSummaryProtoID": "SUM", "completedMissionProtoID": "Other"}},
    "PvPLadder": {"x": [{"TrophyRequirement": 0}, {"TrophyRequirement": 9}], "odd": {}}})");
  EXPECT_EQ(battle->Cost, "pve");
  EXPECT_EQ(battle->Room, "Dock");
  EXPECT_EQ(battle->GetHeroDataById("a")["Rank"].AsInt(), 2);
  EXPECT_TRUE(battle->GetHeroDataById("A").IsNull());
  EXPECT_EQ(battle->DefendingSuperteamHeroes().size(), 1u);
  EXPECT_EQ(battle->Encounters.at(0).Defenders.at(0).SlotID, 5);
  EXPECT_EQ(battle->Encounters.at(1).MaxEnemies, 3);

  const auto rewards = protoDB.GetPrototype<ScriptedBattleRewardsPrototype>("x");
  EXPECT_EQ(rewards->RewardTypes, (std::array<std::string, 4>{"", "Shard"}));
  EXPECT_EQ(rewards->RewardAmounts, (std::array<int64_t, 4>{0, 5}));

  const GearRankData& rank = protoDB.GetPrototype<GearPrototype>("x")->GetGearRankData(1);
  EXPECT_EQ(rank.Stats, (GearRankData::Bonuses{{HeroStat::Speed, 2.f}, {HeroStat::Strength, 5.f}}));
  EXPECT_EQ(rank.RecipeList.at(0).Amount, 4);

  const auto mission = protoDB.GetPrototype<MissionPrototype>("x");
  EXPECT_EQ(mission->Duration, -1);
  EXPECT_EQ(mission->RewardsSummaryProtoID, "sum");
  EXPECT_EQ(mission->CompletedMissionProtoID, "Other");

  EXPECT_EQ(protoDB.GetPrototype<PvPLadderPrototype>("x")->ArenaLadderData.LadderEntries().size(), 2u);
  EXPECT_TRUE(protoDB.GetPrototype<PvPLadderPrototype>("odd")->ArenaLadderData.LadderEntries().empty());
}

TEST_F(RecordsTest, TournamentsHaveKnownOrOwnKinds) {
  const std::pair<std::string, std::string> kinds[] = {
      {"Blitz", "Blitz"}, {"blitz", "blitz"}, {"Custom", ""}};
  for (const auto& [written, shown] : kinds) {
    const auto event =
        Read<PvPEventDataPrototype>(R"({"PvPEventData": {"x": {"arenaType": ")" + written + "\"}}}");
    EXPECT_EQ(event->ArenaTypeAsString(), shown);
    EXPECT_EQ(event->arenaType == PvPEventDataPrototype::ArenaType::Blitz, written == "Blitz");
  }
  EXPECT_THROW(Read<PvPEventDataPrototype>(R"({"PvPEventData": {"x": {}}})"), std::invalid_argument);
}

using Lasts = AtLeast<1, int64_t>;

// An hour off, then two hours on.
InflatedTimingSequence Hours(int32_t repeat, int64_t window) {
  auto sequence = std::make_shared<EventTimingSequencePrototype>();
  sequence->Intervals = {{false, Lasts(3600)}, {true, Lasts(7200)}};
  return {sequence, repeat, window};
}

TEST_F(RecordsTest, SequencesRepeatUntilTheWindowEnds) {
  const InflatedTimingSequence twice = Hours(1, 100000);
  EXPECT_EQ(twice.FullSequenceDuration(), 21600);
  EXPECT_EQ(twice.IntervalCount(), 4);
  EXPECT_FALSE(twice.LastIntervalCutByTimeWindow());
  EXPECT_EQ(twice.FirstActiveEventRelativeStartTime(), 3600);
  EXPECT_EQ(twice.LastActiveEventRelativeEndTime(), 21599);
  EXPECT_EQ(twice.TryGetStateAt(3599), false);
  EXPECT_EQ(twice.TryGetStateAt(3600), true);
  EXPECT_EQ(twice.TryGetStateAt(21600), std::nullopt);

  const struct {
    int64_t from;
    bool include;
    std::optional<int64_t> next;
  } active[] = {
      {0, true, 3600}, {3600, true, 3600}, {3600, false, 14400}, {-500, true, 3600}, {21600, true, {}}};
  for (const auto& [from, include, next] : active) {
    EXPECT_EQ(twice.TryGetTimeOfNextState(from, true, include), next) << from;
  }
  EXPECT_EQ(twice.TryGetTimeOfPreviousState(5000, false, true), 3600);
  EXPECT_EQ(twice.TryGetTimeOfPreviousState(5000, true, true), 5000);
  EXPECT_EQ(twice.TryGetTimeOfNextStateSwitch(5000), 10800);
  EXPECT_EQ(twice.TryGetNextInterval(0, false)->startTime, 3600);
  EXPECT_FALSE(twice.TryGetNextInterval(20000, false));

  const InflatedTimingSequence cut = Hours(5, 15000);
  EXPECT_EQ(cut.IntervalCount(), 4);
  const auto last = cut.TryGetIntervalAt(14500);
  EXPECT_EQ(last->interval, (InflatedTimingSequence::Interval{true, Lasts(600)}));
  EXPECT_EQ(last->index, 3);
  EXPECT_EQ(last->startTime, 14400);
  EXPECT_EQ(cut.GetInterval(3)->Duration, 600);
  EXPECT_FALSE(cut.GetInterval(4));
  EXPECT_EQ(Hours(-1, 15000).FullSequenceDuration(), 15000);

  auto instant = std::make_shared<EventTimingSequencePrototype>();
  instant->Intervals = {{false, Lasts(10)}, {true, Lasts(0)}};
  EXPECT_FALSE(InflatedTimingSequence(instant, 0, 100).TryGetTimeOfNextState(0, true, true))
      << "it is over by then";
}

TEST_F(RecordsTest, SchedulesOpenAndCloseAnEvent) {
  const char* database = R"({
    "EventTimingSequence": {"s": {"Sequence": [{"Duration": 100, "State": true}, {"Duration": 50}]},
                            "off": {"Sequence": [{"Duration": 100}]}},
    "Campaign": {"c": {"Maps": [{"MapID": "m"}]}},
    "EventSchedule": {"x": {"TimeWindowStart": 864000, "TimeWindowSize": 1000, "SequenceID": "s", "SequenceRepeat": 1,
                            "CampaignId": "c", "MapId": "m"},
                      "endless": {"TimeWindowStart": 221845391990, "TimeWindowSize": 100, "VisibleAt": 5,
                                  "SequenceID": "off", "SequenceRepeat": -1},
                      "lost": {"TimeWindowStart": 10, "SequenceID": "gone", "VisibleAt": 900}}})";
  const auto event = Read<EventSchedulePrototype>(database);
  EXPECT_TRUE(event->ContainsMap("m"));
  EXPECT_FALSE(event->ContainsMap("n"));
  EXPECT_TRUE(event->IsActiveAt(864000));
  EXPECT_FALSE(event->IsActiveAt(865000));
  EXPECT_EQ(event->SequenceEndTime(), 864300);
  EXPECT_EQ(event->LastActiveEventEndTime(), 864250);
  EXPECT_TRUE(event->GetSequenceStateAt(864150));
  EXPECT_FALSE(event->GetSequenceStateAt(864100));
  EXPECT_EQ(event->TryGetTimeOfNextState(0, true, true), 864000);
  EXPECT_EQ(event->VisibleAt(2), 864000 - 2 * 86400);
  EXPECT_EQ(event->VisibleAt(-3), 864000);

  const auto endless = protoDB.GetPrototype<EventSchedulePrototype>("endless");
  EXPECT_EQ(endless->TimeWindowEnd(), EventSchedulePrototype::EndOfTime);
  EXPECT_EQ(endless->VisibleAt(2), 5);
  EXPECT_FALSE(endless->IsSequenceActiveWithUpcomingActiveEventsAt(endless->TimeWindowStart))
      << "it is never on";

  const auto lost = protoDB.GetPrototype<EventSchedulePrototype>("lost");
  EXPECT_EQ(lost->VisibleAt(0), 10) << "never after it opens";
  EXPECT_EQ(lost->SequenceEndTime(), 10);
  EXPECT_FALSE(lost->CampaignMap());
  EXPECT_FALSE(lost->IsSequenceActiveAt(10));
}

}  // namespace
