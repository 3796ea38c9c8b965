#include "game/campaign/MapSkyholmRoom.h"
#include "game/cellar/ServerTime.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "game/missions/FindDataManager.h"
#include "game/missions/find/FindElementHub.h"
#include "game/missions/find/FindFrameHub.h"
#include "game/profile/Profile.h"
#include "tests/game/hub/Fixtures.h"

namespace {

struct FindTest : HubTest {
  FindTest() : HubTest("rich", R"({"Heroes": 9, "Rank": 3, "Won": 9})") {}

  void Open(const FindFrameHubParam& param) {
    FindFrameHub::Show(param);
    ASSERT_TRUE(Settle());
  }
  static int32_t Cloth() {
    return App().GetProfile().InventoryManager().GearMaterials.GetItemCountForRank("material_cloth", 1);
  }
  static size_t Cards() { return World::FindAll<FindElementHub>().size(); }
};

TEST_F(FindTest, ShardsLeadToTheirBattlesAndBack) {
  Open({.findType = "Shard", .findId = "shard_brannoch", .findAmount = 600, .findCharId = "brannoch"});
  Look("find-shards");
  EXPECT_EQ(App().GetFindDataManager().CurrentProtoIdSearchingFor->Amount, 600);
  const size_t all = Cards();
  Tap("Switch/Hide");
  EXPECT_LT(Cards(), all);
  Tap("Switch/Show");
  EXPECT_EQ(Cards(), all);
  Tap("battle_1_2_heroic");
  EXPECT_TRUE(Says("Where to find shards")) << "it is closed";

  Tap("battle_1_2/Title");
  ASSERT_TRUE(Until(IsInRoom));
  EXPECT_EQ(Hub()->GetActiveRoom()->roomName, MapSkyholmRoom::RoomName);
  EXPECT_TRUE(Says("Borrowed hats"));
  Back();
  EXPECT_TRUE(Says("Where to find shards"));
  Tap("battle_1_2/Fight");
  EXPECT_TRUE(Says("better guarded") || Settle());
  Back();
  EXPECT_TRUE(Says("Where to find shards"));
  EXPECT_EQ(GoHome(), 1);
  EXPECT_FALSE(App().GetFindDataManager().CurrentProtoIdSearchingFor) << "who is home looks for nothing";
}

TEST_F(FindTest, ABattleIsSweptFromItsCard) {
  Cross({.open = [&] { Open({.findType = "Material", .findId = "material_cloth", .findAmount = 4}); },
         .button = "battle_2_1/Sweep",
         .action = "AutoResolveBattle",
         .done = [&] { KeepPicture("find-swept"); }});
  Open({.findType = "Shard", .findId = "shard_ysolde", .findAmount = 10, .findCharId = "ysolde"});
  Look("find-stranger");
  Tap("Side/Story");
  EXPECT_TRUE(Says("Dame Ysolde"));
  Back();
  Open({.findType = "Material", .findId = "material_cloth", .findRank = 7, .findAmount = 4});
  Look("find-nowhere");
}

// Offers, then events, then normal maps, then what can be fought.
TEST_F(FindTest, TheMostUsefulPlacesComeFirst) {
  const auto standing = [](const UserFindDataEntry::Source& source) {
    const auto battle = std::dynamic_pointer_cast<const UserFindBattleData>(source);
    return battle ? std::tuple(1, !battle->IsLiveEvent(), battle->mode, !battle->isNodeAvailable,
                               battle->isCampaignMapLocked)
                  : std::tuple(0, false, 0, false, false);
  };
  for (const std::string& item : App().GetProgressionDataManager().FindDataTable().MemberNames()) {
    auto entry = App().GetFindDataManager().Find(item, 1, 1);
    if (entry) {
      EXPECT_TRUE(std::ranges::is_sorted(entry->FindData(), {}, standing)) << item;
    }
  }
  EXPECT_FALSE(App().GetFindDataManager().Find("nothing", 1, 1));
  EXPECT_EQ(App().GetFindDataManager().CurrentProtoIdSearchingFor->ProtoId, "nothing");
}

TEST_F(FindTest, TheMarketSellsWhatIsMissing) {
  Open({.findType = "Shard", .findId = "shard_brannoch", .findAmount = 600, .findCharId = "brannoch"});
  Tap("offer_bruisers/Go");
  EXPECT_FALSE(Screen::Named("offer_bruisers/Buy").empty());
  Back();
  EXPECT_TRUE(Says("Where to find shards"));
  Back();

  const auto open = [&] {
    Open({.findType = "Material",
          .findId = "material_cloth",
          .findAmount = 900,
          .findMissingAmount = 7,
          .showGameItemBuyButton = true});
    EXPECT_TRUE(Says("Buy 7"));
    KeepPicture("find-buy");
    Tap("Material/Buy");
  };
  const int32_t before = Cloth();
  Cross({.open = open, .button = "Frame/Ok", .action = "ProceedInlinePurchase", .done = [&] {
           EXPECT_EQ(Cloth(), before + 7);
           EXPECT_FALSE(Says("Where to find materials"));
         }});
}

TEST_F(FindTest, TheMarketIsAskedAgainForWhatItSellsTheNextDay) {
  Open({.findType = "Shard", .findId = "shard_brannoch", .findAmount = 600, .findCharId = "brannoch"});
  server.RestartAt(ServerTime::Now + 86400);
  App().GetProfile().SendProfileTransaction("UserController", "UserInit", {}, {},
                                            WhenRefused::Note());  // its answer sets the clock
  ASSERT_TRUE(Settle());
  CoverAndComeBack();
  ASSERT_TRUE(Settle());
  EXPECT_EQ(server.Answered("GetOffers"), 1);
}

}  // namespace
