#pragma once

#include "game/campaign/MapManager.h"
#include "game/campaign/MapNodeItem.h"
#include "tests/game/battle/Fixtures.h"

// A player in the hub who is about to open the map.
class MapTest : public FightTest {
 protected:
  using FightTest::FightTest;

  static Ref<MapManager> Map() { return World::FindFirst<MapManager>(); }
  static MapNodeItem& Node(const std::string& id) { return *Map()->FindMapNode(id); }
  static std::string Selected() { return Map()->SelectedNode() ? Map()->SelectedNode()->NodeId() : ""; }
  static std::string ShownMap() { return Map()->CurrentMap()->ProtoID; }
  static bool IsOnMap() { return IsAtRest() && Map() && Map()->CurrentMap() && !Map()->IsLoading(); }

  void WaitForMap() {
    ASSERT_TRUE(Until(&IsOnMap));
    Pass(0.6f);  // until the drawer and the chapters have opened
    ASSERT_TRUE(Settle());
  }
  void OpenMap() {
    TapOnRoom("CampaignRoom");
    WaitForMap();
  }
  void FollowLink(const std::string& query) {
    App().GetURLHandler().HandleURL("vorsk://focuson?" + query);
    Pass(0.3f);
    WaitForMap();
  }
};
