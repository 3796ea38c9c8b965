// Tests a map node that players conquer from each other. No map has one yet, so this replaces another node.
#include "game/arena/MapNodePvPOverlay.h"
#include "game/assets/AssetManager.h"
#include "game/cellar/ServerTime.h"
#include "tests/game/campaign/Fixtures.h"

namespace {

struct ConquestTest : MapTest {
  ConquestTest() : MapTest("rich", R"({"Won": 3})") {}

  Ref<MapNodePvPOverlay> MakeNode() {
    const AssetHandle<Template> node = App().GetAssetManager().LoadAssetAsync<Template>("MapNodePvP");
    if (!Until([&] { return node.Asset() != nullptr; })) throw std::runtime_error("There is no such node");
    const Ref<Object> copy = Object::Copy(node.Asset()->Root(), Node("node4").Owner().Parent().Get());
    copy->Get<MapNodeItem>()->Setup(Map()->CurrentMap(), "node4", *Map());
    Node("node4").Owner().SetActive(false);
    return copy->Get<MapNodePvPOverlay>();
  }
  void Hold(const std::string& members) {
    const std::string place = R"("CampaignId": ")" + Map()->CurrentCampaign()->ProtoID + R"(", "MapId": ")" +
                              ShownMap() + R"(", "NodeId": "node4", "Band": "matchmaking_arena", )";
    App().GetProfile().PvPNodeManager().Load(
        Json::Parser::Parse(R"({"ConquestStates": [{)" + place + members + "}]}"));
  }
};

TEST_F(ConquestTest, ANodeShowsWhoHoldsIt) {
  OpenMap();
  const Ref<MapNodePvPOverlay> node = MakeNode();
  const std::string now = std::to_string(ServerTime::Now), longAgo = std::to_string(ServerTime::Now - 7200);
  const struct {
    std::string state;
    std::set<std::string> shown;
  } cases[] = {
      {R"("CountdownActive": true, "NodeHarvestTime": 3600, "LastUpdated": )" + now, {"Flag"}},
      {R"("Paused": true, "NodeHarvestTime": 3600, "LastUpdated": )" + now,
       {"Diorama", "Swords", "MapNodeEmbers"}},
      {R"("CountdownActive": true, "GraceTimeLeft": 60, "NodeHarvestTime": 3600, "LastUpdated": )" + now,
       {"Diorama", "Shield", "MapNodeProtected"}},
      {R"("Abandoned": true, "LastModified": )" + now, {"Diorama"}},
      {R"("CountdownActive": true, "NodeHarvestTime": 3600, "LastUpdated": )" + longAgo,
       {"Diorama", "MapNodeHarvest"}},
  };
  const auto shown = [&] {
    std::set<std::string> names;
    for (const char* name : {"Flag", "Swords", "Shield", "Diorama"}) {
      if (const Ref<Object> part = node->Owner().FindChild(name); part && part->ActiveSelf())
        names.insert(name);
    }
    for (const char* name : {"MapNodeEmbers", "MapNodeProtected", "MapNodeHarvest"}) {
      if (!Screen::Named(name).empty()) names.insert(name);
    }
    return names;
  };
  for (const auto& [state, wanted] : cases) {
    Hold(state);
    node->Refresh();
    Pass(4);  // until the last effect has faded
    EXPECT_EQ(shown(), wanted) << state;
    KeepPicture("map-conquest-" + *wanted.rbegin());
  }
  App().GetProfile().PvPNodeManager().Load({});
  App().GetEventManager().TriggerEvent(PvPNodeManager::HarvestNodeEventName, Json::Value());
  Pass(0.5f);
  EXPECT_FALSE(Screen::Named("MapNodeComplete").empty());
}

}  // namespace
