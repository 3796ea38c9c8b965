#include "game/campaign/CampaignManager.h"
#include "game/campaign/EventSeenTracking.h"
#include "game/campaign/MapSkyholmRoom.h"
#include "game/missions/events/EventCardHubV2.h"
#include "game/missions/events/EventSelectionMenuUIController.h"
#include "tests/game/hub/Fixtures.h"

namespace {

constexpr int64_t evening = 1781114400;  // a Wednesday, 18:00 UTC

class LiveEventsTest : public HubTest {
 protected:
  explicit LiveEventsTest(int64_t time = evening)
      : HubTest("rich", R"({"Level": 20, "Heroes": 9, "Rank": 3})") {
    server.RestartAt(time);
    ServeAt(server.Port());
  }
};

TEST_F(LiveEventsTest, ARoomLeadsToItsEventsAndTheyToTheirMaps) {
  Drag({1200, 560}, -1100);
  Tap("Fair");
  Look("events-fair");
  Tap("schedule_lanternfair/Info");
  Look("events-fair-rules", {{1280, 720}});
  Tap("schedule_lanternfair/Go");
  EXPECT_TRUE(Until(IsInRoom));
  Look("events-map");
  Back();
  EXPECT_TRUE(Says("The fair"));
  Back();
  EXPECT_TRUE(Until(IsInHub));
  Drag({1200, 560}, -1100);
  KeepPicture("events-room");
  Drag({100, 560}, 1100);
  Drag({100, 560}, 1100);
  KeepPicture("events-signpost");
}

}  // namespace
