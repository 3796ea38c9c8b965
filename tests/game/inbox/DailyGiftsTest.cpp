#include "engine/base/Clock.h"
#include "engine/drawing/ParticleSystem.h"
#include "engine/drawing/WidgetBatch.h"
#include "game/battle/results/PlayerLevelUpPopupHub.h"
#include "game/cellar/ServerTime.h"
#include "game/inbox/gifts/DailySpinUIController.h"
#include "game/inbox/gifts/HarvestManager.h"
#include "game/inbox/gifts/LoginBonusIcon.h"
#include "game/inbox/gifts/LoginBonusesContentHub.h"
#include "game/profile/LoginRewardManager.h"
#include "game/profile/Profile.h"
#include "game/ui/kit/icons/ItemRewardIconHub.h"
#include "tests/game/hub/Fixtures.h"

namespace {

constexpr int64_t day = 86400;

class DailyGiftsTest : public HubTest {
 protected:
  using HubTest::HubTest;

  static Profile& Player() { return App().GetProfile(); }
  // The player comes back after this many days.
  void Return(int64_t days) {
    server.RestartAt(ServerTime::Now + days * day);
    App().Relaunch();
    Step(0.02f);
    ASSERT_TRUE(Until(IsBooted));
    ASSERT_TRUE(Settle());
  }
};

TEST_F(DailyGiftsTest, WhoComesBackIsGivenTheDaysBonusOnce) {
  EXPECT_FALSE(Reads("Welcome home")) << "nothing on the first day";
  Return(1);
  ASSERT_TRUE(Says("Welcome home"));
  Back();
  EXPECT_TRUE(Reads("Welcome home")) << "the gift is not left behind";
  Look("login");
  const Ref<Object> today = Screen::Named("Day1").at(0);
  const auto starsShineInFront = [&today] {
    const Object& stars = today->GetInTree<ParticleSystem>()->Owner();
    return *Renderer::placeAmongWidgets(stars, *Screen::Root().GetInTree<Camera>()).queue >
           today->FindChild("Today")->Get<Widget>()->Batch()->material.Queue();
  };
  EXPECT_TRUE(Until(starsShineInFront)) << "of the card";  // the first call makes room for them
  const int64_t gold = Player().GetCurrency("HeroPoints");
  Tap("Day1");
  EXPECT_EQ(Player().GetCurrency("HeroPoints"), gold + 300);
  Pass(3);
  Look("login-taken");
  Tap("Close");
  EXPECT_TRUE(Until(IsInHub));
  Tap("Inbox");
  Tap("Tabs/Bonuses");
  const Ref<ItemRewardIconHub> book = Screen::Named("Day25").at(0)->GetInTree<ItemRewardIconHub>();
  EXPECT_EQ(Screen::Obstacle(book->Owner()), "") << "a finger that rests on it reads what it is";
  Tap("Day2");
  EXPECT_EQ(server.Answered("CollectDailyLoginBonus"), 1);
  const auto roughly =
      Json::Parser::Parse(R"({"Reward": "xpitem_page", "Type": "XPItem", "Amount": "10-20"})");
  Screen::Named("Day2").at(0)->GetInTree<LoginBonusIcon>()->Setup(
      2, LoginBonusIcon::State::Later, LoginRewardManager::LoginRewardModel(roughly), {});
  EXPECT_TRUE(Reads("10-20"));
}

TEST_F(DailyGiftsTest, TheBonusWaitsForTheCelebrationOfALevel) {
  App().SwitchToState("StallState");
  ASSERT_TRUE(Until([] { return !Hub(); }));
  server.RestartAt(ServerTime::Now + day);
  // The answer sets the clock.
  Player().SendProfileTransaction("UserController", "UserInit", {}, {}, WhenRefused::Note());
  ASSERT_TRUE(Until([] { return LoginBonusesContentHub::HasGift(); }));
  Player().LevelUp = true;
  App().SwitchToState("SkyholmState");
  ASSERT_TRUE(Until([] { return World::FindFirst<PlayerLevelUpPopupHub>() != nullptr; }));
  Pass(5);
  Back();
  EXPECT_TRUE(Says("Welcome home"));
}

TEST_F(DailyGiftsTest, ABonusThatIsRefusedDoesNotLockThePlayerIn) {
  Return(1);
  ASSERT_TRUE(Says("Welcome home"));
  server.Refuse("CollectDailyLoginBonus");
  Tap("Day1");
  EXPECT_TRUE(Says("That did not work"));
  GoHome();
}

TEST_F(DailyGiftsTest, TheMonthIsStillThereForWhoLooksElsewhereWhileAGiftIsTaken) {
  Return(1);
  ASSERT_TRUE(Says("Welcome home"));
  server.Refuse("CollectDailyLoginBonus");
  Tap("Day1");
  GoHome();
  server.Refuse("");
  Tap("Inbox");
  Tap("Tabs/Bonuses");
  Tap("Day1");
  Tap("Tabs/Mail");
  Tap("Tabs/Bonuses");
  EXPECT_FALSE(Screen::Named("Day2").empty());
}

TEST_F(DailyGiftsTest, TheWheelStopsWhereTheServerSays) {
  const auto wheel = []() -> DailySpinUIController& { return App().GetDailySpinUIController(); };
  const auto sign = [] { return Hub()->GetRoom("DailySpinRoom")->Owner().FindChild("Free")->ActiveSelf(); };
  EXPECT_TRUE(wheel().FreeSpinAvailable() && sign());
  Cross({.open = [&] { TapOnRoom("DailySpinRoom"); },
         .button = "Free",
         .action = "SpinRewards",
         .done =
             [&] {
               ASSERT_TRUE(Until([] { return !Screen::Named("Take").empty(); }));
               Settle();
               Look("spin-prize");
               const Object& hand = *Screen::Named("Wheel/Hand").at(0);
               const float stop = static_cast<float>(wheel().GetCollectedSector()) * 30 - 1090;
               EXPECT_NEAR(std::remainder(ToEuler(hand.LocalRotation()).z - stop, 360), 0, 0.1);
               EXPECT_FALSE(wheel().FreeSpinAvailable());
               Tap("Take");
               EXPECT_TRUE(Reads("next free turn"));
               EXPECT_FALSE(sign());
               const Object& prize = Screen::Named("Prize0").at(0)->GetInTree<ItemRewardIconHub>()->Owner();
               EXPECT_TRUE(Until([&] { return prize.FindChild("Body")->Get<Widget>()->Alpha() < 0.8f; }));
               Look("spin");
             }});
}

TEST_F(DailyGiftsTest, ALinkDoesNotHideWhatTheWheelGives) {
  TapOnRoom("DailySpinRoom");
  Input::Tap(Reach("Free"));
  ASSERT_TRUE(Until([] { return !App().GetDailySpinUIController().GetCollectedReward().ID.empty(); }));
  Input::AddLink("vorsk://skyholm?room=store");
  EXPECT_TRUE(Says("Yours!"));
  GoHome();
}

struct PaidTurnTest : DailyGiftsTest {
  PaidTurnTest() : DailyGiftsTest("rich", R"({"Currencies": {"Tempus": 5000}})") {}
};

// The price is paid in skystones, which are also among the prizes.
TEST_F(PaidTurnTest, WhatIsWonIsGivenBesideThePrice) {
  TapOnRoom("DailySpinRoom");
  Tap("Free");
  const auto hasWonSkystones = [] {
    return App().GetDailySpinUIController().GetCollectedReward().ID == "proto_currency_tempus";
  };
  int32_t turns = 0;
  do Tap("Frame/SpinButton");
  while (!hasWonSkystones() && ++turns < 100);
  EXPECT_TRUE(hasWonSkystones());
  Tap("Take");
}

TEST_F(DailyGiftsTest, TheWellIsDrawnFromWhenThereIsEnough) {
  const int64_t gold = Player().GetCurrency("HeroPoints");
  TapOnRoom("DailyDripRoom");
  EXPECT_TRUE(Says("The well"));
  Look("well-empty");
  GoHome();
  EXPECT_EQ(server.Answered("CollectDailyDrip"), 0);
  Tap("ToRight/Arrow");
  Pass(2);
  EXPECT_EQ(Screen::Obstacle(Hub()->GetRoom("DailySpinRoom")->Owner()), "")
      << "its sign hangs before the wheel";
  Return(1);
  Tap("Day1");
  GoHome();
  Look("well-full");
  server.Refuse("CollectDailyDrip");
  TapWhatSays("Full to the brim");
  GoHome();
  server.Refuse("");
  Pass(3);  // until the tap's own effect is over
  EXPECT_TRUE(Screen::Named("Effects").at(0)->GetInTree<ParticleSystem>())
      << "it is still full, and sparkles";
  const int64_t before = Player().GetCurrency("HeroPoints");
  EXPECT_GT(before, gold);
  TapWhatSays("Full to the brim");
  EXPECT_TRUE(Until([&] { return Player().GetCurrency("HeroPoints") == before + 400; }));
  Pass(0.5f);
  KeepPicture("well-drawn");
}

TEST_F(DailyGiftsTest, AHarvestHasItsCooldown) {
  HarvestManager& harvest = Player().HarvestManager();
  EXPECT_TRUE(harvest.IsHarvestAvailable());
  harvest.DoHarvest();
  EXPECT_TRUE(Says("Harvest"));
  EXPECT_FALSE(harvest.IsHarvestAvailable());
  EXPECT_LE(harvest.GetSecondsLeftOnCooldown(), 302);
}

}  // namespace
