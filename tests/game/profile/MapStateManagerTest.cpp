#include "game/profile/MapStateManager.h"

#include "game/campaign/CampaignManager.h"
#include "game/data/records/ProtoDBManager.h"
#include "tests/game/data/Fixtures.h"

namespace {

// start - left  - guard - boss
//       \ right /
constexpr const char* world = R"({
  "Map": {
    "one": {"RootNode": "start", "BossNode": "boss",
      "Nodes": {"start": {"Battles": ["s", "s2"]}, "left": {"Battles": ["l"]},
                "right": {"Battles": ["r"], "Hidden": true, "Type": "PvP"},
                "guard": {"Battles": ["g"], "MiniBoss": true}, "boss": {"Battles": ["b"]}},
      "Dependencies": {"start": {}, "left": {"Dependencies": ["start"]}, "right": {"Dependencies": ["start"]},
                       "guard": {"Dependencies": ["left", "right"], "BattlesRequired": 3},
                       "boss": {"Dependencies": ["guard", "right"], "AllRequired": true}}},
    "one_hard": {"BossNode": "boss", "Nodes": {"boss": {"Battles": ["hb"]}}},
    "two": {"BossNode": "boss", "Nodes": {"boss": {"Battles": ["b2"]}}}, "two_hard": {}},
  "Mapset": {"first": {"NormalMapId": "one", "HardMapId": "one_hard"},
             "second": {"NormalMapId": "two", "HardMapId": "two_hard"}},
  "Campaign": {"story": {"AllMapsUnlocked": true, "Maps": [{"MapID": "first"}, {"MapID": "second"}]}}})";

class MapStateTest : public WorldTest {
 protected:
  MapStateTest() {
    protoDB.Open(Json::Parser::Parse(world));
    map = *protoDB.GetPrototype<MapPrototype>("one");
    story = protoDB.GetPrototype<CampaignPrototype>("story");
  }
  void Won(const std::string& battles) {
    state.Load(
        Json::Parser::Parse(R"({"MapState": {)" + battles + R"(}, "BattleRating": {)" + battles + "}}"));
  }
  // One letter for each node: Available, Locked, Complete or Fully complete.
  std::string States(decltype(&MapStateManager::GetNodeState) ask = &MapStateManager::GetNodeState) const {
    std::string letters;
    for (const auto& [id, node] : map.Nodes) letters += Json::NameOf((state.*ask)(map, id)).front();
    return letters;
  }
  std::string Visible() const {
    std::string ids;
    for (const std::string& id : state.GetVisibleNodesInCheckpoint(map)) ids += id + " ";
    return ids;
  }

  ProtoDBManager protoDB;
  MapPrototype map;
  std::shared_ptr<const CampaignPrototype> story;
  MapStateManager state{protoDB};
};

TEST_F(MapStateTest, NodesOpenOneAfterAnother) {
  const struct {
    const char *won, *states, *focus;
    float progress;
  } cases[] = {{"", "ALLLL", "start", 0},
               {R"("s": 1)", "CAALL", "left", 0.2f},
               {R"("s": 1, "l": 4, "s2": 0)", "CFALL", "right", 0.4f},
               {R"("s": 1, "l": 4, "elsewhere": 1)", "CFAAL", "guard", 0.4f},
               {R"("s": 1, "l": 1, "s2": 1, "g": 1)", "FFAFL", "right", 0.8f},
               {R"("s": 1, "l": 1, "s2": 1, "g": 1, "r": 1, "b": 1)", "FFFFF", "boss", 1}};
  for (const auto& one : cases) {
    SCOPED_TRACE(one.won);
    Won(one.won);
    EXPECT_EQ(States(), one.states);
    EXPECT_EQ(state.GetLastAvailableNode(*story, map), one.focus);
    EXPECT_FLOAT_EQ(state.GetProgressForMap(map), one.progress);
  }
  EXPECT_EQ(state.GetNodeState(map, "nowhere"), MapNodeState::Locked);
  EXPECT_TRUE(state.IsNodeFullyComplete(map, "nowhere"));
  state.ForceUnlockAll = true;
  EXPECT_EQ(States(), "AAAAA");
  EXPECT_EQ(States(&MapStateManager::GetPreviousNodeState), "FFAFL");
}

TEST_F(MapStateTest, AMiniBossHidesWhatLiesBehindIt) {
  EXPECT_EQ(Visible(), "left guard guard start ");
  EXPECT_TRUE(state.IsNodeVisible(map, "left"));
  EXPECT_FALSE(state.IsNodeVisible(map, "guard"));
  Won(R"("g": 1)");
  EXPECT_EQ(Visible(), "left guard boss guard boss boss start ");
}

TEST_F(MapStateTest, OnlyTheLatestStepIsNews) {
  const auto news = [this] {
    MapStateManager::Table changed;
    std::string battles;
    state.HasMapStateChanged(changed);
    for (const auto& [battle, count] : changed) battles += battle + std::to_string(count);
    return battles;
  };
  Won(R"("s": 1)");
  EXPECT_EQ(news(), "s1");
  Won(R"("s": 1)");
  EXPECT_EQ(news(), "");
  Won(R"("s": 1, "l": 1)");
  Won(R"("s": 1, "l": 1)");
  state.Load({});
  EXPECT_EQ(news(), "l1") << "until the map has shown it";
  Won(R"("s": 3, "l": 1)");
  EXPECT_EQ(news(), "s3");
  EXPECT_EQ(state.GetPreviousRatingForFirstBattleOnNode(map, "start"), 1);
  state.MarkMapStateRead();
  EXPECT_EQ(news(), "");
  EXPECT_EQ(state.GetPreviousRatingForFirstBattleOnNode(map, "start"), 3);
  Won(R"("s": 3)");
  EXPECT_FALSE(state.IsBattleComplete("l")) << "an event's progress is taken back";

  state.LoadPveNodeData(Json::Parser::Parse(R"(["s", "l"])"));
  EXPECT_FALSE(state.IsRewardCollected(map, "start")) << "the last battle counts";
  EXPECT_TRUE(state.IsRewardCollected(map, "left"));
  EXPECT_FALSE(state.WasRewardCollected(map, "left"));
}

TEST_F(MapStateTest, AVictoryLeadsOn) {
  EXPECT_EQ(MapStateManager::GetNextBattle(map, "s2"), "l");
  EXPECT_EQ(MapStateManager::GetNextBattle(map, "b"), "");
  Won(R"("g": 1, "b": 1, "hb": 1, "b2": 1)");
  for (const auto& [chapter, battle, ends, unlocks] : {std::tuple{0, "g", false, false},
                                                       {0, "b", true, true},
                                                       {0, "hb", true, false},
                                                       {1, "b2", true, false},
                                                       {2, "b2", false, false}}) {
    EXPECT_EQ(state.IsEndOfChapter(*story, chapter, battle), ends) << battle;
    EXPECT_EQ(state.IsNewChapterUnlocked(*story, chapter, battle), unlocks) << battle;
  }
  Won(R"("b": 2)");
  EXPECT_FALSE(state.IsNewChapterUnlocked(*story, 0, "b")) << "it was open before";

  CampaignManager campaigns;
  EXPECT_EQ(MapStateManager::GetNextChapterMapId(campaigns, *story, 0, true), "two_hard");
  EXPECT_EQ(MapStateManager::GetNextChapterMapId(campaigns, *story, 0, false), "two");
  EXPECT_EQ(MapStateManager::GetNextChapterMapId(campaigns, *story, 1, false), "");
}

}  // namespace
