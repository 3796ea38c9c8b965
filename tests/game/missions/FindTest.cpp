#include "game/battle/BattleButton.h"
#include "game/campaign/MapManager.h"
#include "game/campaign/MapSkyholmRoom.h"
#include "game/cellar/ServerTime.h"
#include "game/data/records/MapPrototype.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "game/missions/FindDataManager.h"
#include "game/missions/find/FindElementHub.h"
#include "game/missions/find/FindFrameHub.h"
#include "game/profile/Profile.h"
#include "game/store/StoreManagerV2.h"
#include "tests/game/battle/Fixtures.h"

namespace {

struct FindTest : FightTest {
  FindTest() : FightTest("rich", R"({"Heroes": 9, "Rank": 3, "HeroLevel": 20, "Won": 9})") {}

  void Open(const FindFrameHubParam& param) {
    param.Show();
    ASSERT_TRUE(Settle());
  }
  static int32_t Cloth() {
    return App().GetProfile().InventoryManager().GearMaterials.GetItemCountForRank("material_cloth", 1);
  }
  static size_t Cards() { return World::FindAll<FindElementHub>().size(); }
  static bool CanFight(const std::string& battle) { return !Screen::Named(battle + "/Fight").empty(); }
};

TEST_F(FindTest, ShardsLeadToTheirBattlesAndBack) {
  Open({.findType = "Shard", .findId = "shard_brannoch", .findAmount = 600, .findCharId = "brannoch"});
  Look("find-shards");
  EXPECT_EQ(App().GetFindDataManager().CurrentProtoIdSearchingFor->Amount, 600);
  const size_t all = Cards();
  Tap("Switch/Hide");
  EXPECT_LT(Cards(), all);
  App().GetEventManager().TriggerEvent(StoreManagerV2::OffersRenewed);
  EXPECT_LT(Cards(), all) << "they stay hidden when the market has new offers";
  Tap("Switch/Show");
  EXPECT_EQ(Cards(), all);
  Tap("battle_1_2_heroic");
  EXPECT_TRUE(Says("Where to find shards")) << "it is closed";
  EXPECT_TRUE(LabelThatSays("Heroic"));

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

// The three battles of a trial open one after the other.
TEST_F(FindTest, OnlyWhatCanBeginIsOffered) {
  Open({.findType = "Material", .findId = "material_cloth", .findAmount = 4});
  EXPECT_TRUE(CanFight("trial_1_1"));
  EXPECT_FALSE(CanFight("trial_1_2"));
  Tap("trial_1_2/Title");
  KeepPicture("find-trials");
  EXPECT_TRUE(LabelThatSays("Tough"));
}

TEST_F(FindTest, AFightFromACardLeadsBackToItAndToItsOwnMap) {
  TapOnRoom("CampaignRoom");
  ASSERT_TRUE(Says("Chapter 2") || Settle());
  GoHome();
  Open({.findType = "Material", .findId = "material_cloth", .findAmount = 4});
  Tap("battle_1_2/Fight");
  Back();
  ASSERT_TRUE(Until([] {
    return CanFight("battle_1_2") && Screen::Obstacle(*Screen::Named("battle_1_2/Fight").front()).empty();
  })) << "the list has kept its place";
  Tap("battle_1_2/Fight");
  Tap("Costbutton");
  AwaitBattle();
  Win();
  Settle();
  Tap("Map");
  ASSERT_TRUE(
      Until([] { return World::FindFirst<MapManager>() && World::FindFirst<MapManager>()->CurrentMap(); }));
  EXPECT_EQ(World::FindFirst<MapManager>()->CurrentMap()->ProtoID, "proto_map_campaign1_chapter1_normal");
}

TEST_F(FindTest, ARefusedAnswerIsAskedForAgain) {
  server.Refuse("GetMapCooldownDataForBattles");
  Open({.findType = "Material", .findId = "material_cloth", .findAmount = 4});
  server.Refuse("");
  EXPECT_TRUE(Until([] { return World::FindFirst<BattleButton>()->Today().has_value(); }));
}

TEST_F(FindTest, TheFairOpensWhileItsCardsAreLookedAt) {
  constexpr int64_t day = 86400, opening = 57600;
  server.RestartAt(ServerTime::Now / day * day + day + opening - 60);
  const auto learnTheTime = [] {
    App().GetProfile().SendProfileTransaction("UserController", "UserInit", {}, {}, WhenRefused::Note());
  };
  learnTheTime();
  ASSERT_TRUE(Settle());
  Open({.findType = "Shard", .findId = "shard_vesh", .findAmount = 30, .findCharId = "vesh"});
  EXPECT_FALSE(CanFight("battle_lanternfair_1"));
  server.RestartAt(ServerTime::Now / day * day + opening + 1);
  learnTheTime();
  EXPECT_TRUE(Until([] { return CanFight("battle_lanternfair_1"); }));
  ASSERT_TRUE(Settle());
  Tap("battle_lanternfair_1/Fight");
  // The tap is lost if the market's new goods arrive in the same moment.
  if (Screen::Named("Costbutton").empty()) Tap("battle_lanternfair_1/Fight");
  EXPECT_TRUE(Until([] { return !Screen::Named("Costbutton").empty(); }));
  GoHome();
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

// Offers come first, then events, then normal maps. Among equals, those that can be fought now come first.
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

struct FirstVictoryTest : HubTest {
  FirstVictoryTest() : HubTest("new", R"({"Won": 2})") {}
};

TEST_F(FirstVictoryTest, AFirstVictoryIsNamedUntilItIsWon) {
  const auto timesNamed = [](const char* battle, const char* shard) {
    auto entry = App().GetFindDataManager().Find(shard, 1, 1);
    return std::ranges::count_if(entry->FindData(), [battle](const UserFindDataEntry::Source& source) {
      const auto place = std::dynamic_pointer_cast<const UserFindBattleData>(source);
      return place && place->battle->ProtoID == battle;
    });
  };
  EXPECT_EQ(timesNamed("battle_1_1", "shard_pell"), 0) << "it has given them";
  EXPECT_EQ(timesNamed("battle_1_8", "shard_ivorin"), 1);
  EXPECT_EQ(timesNamed("battle_3_8", "shard_ysolde"), 1) << "it always gives some";
  FindFrameHubParam{.findType = "Shard", .findId = "shard_ivorin", .findAmount = 10, .findCharId = "ivorin"}
      .Show();
  ASSERT_TRUE(Settle());
  EXPECT_TRUE(LabelThatSays("First victory"));
  Look("find-first-victory");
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

TEST_F(FindTest, WhatTheMarketSellsIsThereAlsoTheNextDay) {
  const auto offers = [] {
    return App().GetFindDataManager().GetStoreOffers("proto_currency_energy", 1).size();
  };
  const size_t before = offers();
  EXPECT_GT(before, 0);
  TurnTheDay();
  Pass(3);
  EXPECT_TRUE(Until([&] { return offers() == before; }));
}

}  // namespace
