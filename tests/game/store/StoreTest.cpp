#include "engine/services/Billing.h"
#include "engine/services/Outside.h"
#include "engine/toolkit/Touch.h"
#include "game/cellar/ServerTime.h"
#include "game/profile/Profile.h"
#include "game/store/StoreManagerV2.h"
#include "game/store/parcels/GachaPurchaseController.h"
#include "game/store/payment/PurchaseManager.h"
#include "game/ui/kit/currency/CurrencyButton.h"
#include "game/ui/kit/icons/ItemRewardIconHub.h"
#include "game/ui/kit/icons/SmartUITexture.h"
#include "game/ui/kit/widgets/UITopBarHub.h"
#include "tests/game/hub/Fixtures.h"

namespace {

// A player who can afford a good part of the market.
struct StoreTest : HubTest {
  StoreTest() : HubTest("rich", R"({"Currencies": {"PvP": 1000, "Alliance": 500, "Tempus": 5000}})") {}

  static int64_t Held(const char* currency) { return App().GetProfile().GetCurrency(currency); }
  void OpenTab(const std::string& tab) {
    Tap("Store");
    if (!Screen::Named("Tabs/" + tab + "/Unselected Background").empty())
      Tap("Tabs/" + tab + "/Unselected Background");
  }
};

TEST_F(StoreTest, EveryStallIsFilled) {
  Tap("Store");
  Look("store");
  for (const std::string tab : {"Packs", "Social", "Currency", "Energy"}) {
    Tap("Tabs/" + tab + "/Unselected Background");
    Look("store-" + tab);
  }
  Tap("Tabs/Packs/Unselected Background");
  Tap("PacksStall/More");
  Pass(4);
  EXPECT_TRUE(LabelThatSays("Back")) << "the strip is at its other end";
  EXPECT_EQ(Screen::Obstacle(*Screen::Named("offer_traveller").at(0)), "");
  for (int32_t i = 0; i < 3; ++i) Drag({300, 400}, 600), Pass(1);
  EXPECT_TRUE(LabelThatSays("More")) << "a finger has brought it back";
  EXPECT_EQ(GoHome(), 1);

  Input::AddLink("vorsk://skyholm?room=store&tab=Energy");
  EXPECT_TRUE(Says("A proper breakfast"));
  GoHome();
}

// If the server refuses at first, they are filled a little later.
TEST_F(StoreTest, TheStallsAreFullAlsoAfterMidnight) {
  OpenTab("Energy");
  const auto sold = [] { return Screen::Named("offer_energy/Buy").size(); };
  EXPECT_EQ(sold(), 1);
  server.Refuse("GetOffers");
  TurnTheDay();
  EXPECT_TRUE(Says("Gone"));
  server.Refuse("");
  ComeTo(ServerTime::Now + 10);
  EXPECT_TRUE(Until([&] { return sold() == 1 && !LabelThatSays("Gone"); }));
  Look("store-after-midnight");
  Tap("offer_energy/Buy");
  EXPECT_TRUE(Says("A proper breakfast?"));
  Tap("Purchase/Ok");
  EXPECT_TRUE(Says("Yours!"));
  GoHome();
}

TEST_F(StoreTest, ASlowServerIsNotAskedForTheNewDayAgainAndAgain) {
  ComeTo(Moment::EndOfDay() + 1);
  server.SetSilent(true);
  Pass(25);
  server.SetSilent(false);
  EXPECT_TRUE(Until([&] { return server.Answered("GetOffers") > 0; }) && Settle());
  EXPECT_LE(server.Answered("GetOffers"), 2) << "once more for what has only just ended";
}

TEST_F(StoreTest, AfterALineThatWasLostOverMidnightTheNewDayIsAskedForOnce) {
  TurnTheDay();  // so that the device already has everything that a new day shows
  GoHome();
  const int64_t tomorrow = Moment::EndOfDay() + 1;
  server.Kill();
  App().GetNetworkManager().SetServerTimeDelta(tomorrow - Clock::UtcSeconds());
  ASSERT_TRUE(Says("Try again"));
  for (int32_t i = 0; i < 5; ++i) Pass(6), Settle();
  server.RestartAt(tomorrow + 60);
  TapWhatSays("Try again");
  EXPECT_TRUE(Until([&] { return server.Answered("GetOffers") > 0; }) && Settle());
  EXPECT_EQ(server.Answered("GetOffers"), 1);
}

TEST_F(StoreTest, AParcelThatIsLookedIntoAtMidnightIsStillSold) {
  OpenTab("Packs");
  Tap("offer_brown/Input Dispatcher");
  TurnTheDay();
  EXPECT_TRUE(Until([&] { return !Screen::Named("Offer/Buy").empty() && !LabelThatSays("Gone"); }));
  GoHome();
}

TEST_F(StoreTest, NothingIsShownBeforeTheMarketAnswers) {
  server.SetSilent(true);
  PutAway(180);
  Tap("Store");
  Pass(2);
  KeepPicture("store-waiting");
  EXPECT_TRUE(Screen::Named("Changing").empty());
  EXPECT_TRUE(Screen::Named("More").empty());
  server.SetSilent(false);
  GoHome();
  EXPECT_EQ(server.Answered("UserInit"), 1) << "a restart after the market would hide what was bought";

  server.Refuse("GetOffers");
  Tap("Store");
  EXPECT_TRUE(Says("The market does not answer."));
  Look("store-refused");
  Tap("Buttons/Cancel");
  EXPECT_TRUE(Until(IsInHub)) << "who does not ask again has left";
  server.Refuse("");
}

TEST_F(StoreTest, AThingIsBoughtForGold) {
  Cross({.open =
             [&] {
               OpenTab("Special");
               Tap("offer_lantern/Buy");
             },
         .button = "Frame/Ok",
         .action = "PurchaseProduct",
         .refused =
             [&] { EXPECT_TRUE(Says("Something got in the way. You have paid nothing; please try again.")); },
         .done =
             [&] {
               EXPECT_TRUE(Says("Yours!"));
               EXPECT_NE(std::ranges::count(Outside::Reports(), "item_acquired", &Outside::Report::name), 0);
               Look("store-bought");
               Tap("CollectButton");
               EXPECT_TRUE(Screen::Named("offer_lantern").empty()) << "there was only one";
             }});
}

// --- parcels

TEST_F(StoreTest, AParcelIsLookedIntoBoughtAndUnwrapped) {
  OpenTab("Packs");
  Tap("offer_market/Input Dispatcher");
  Look("store-inside");
  Tap("About");
  EXPECT_TRUE(Says("How parcels are packed"));
  Look("store-packing");
  Tap("PackReward/Ok");

  const int64_t before = Held("Tempus");
  Tap("Offer/Buy");
  EXPECT_TRUE(Until([] { return !Screen::Named("Unwrap/BackButton").empty(); }));
  Pass(1);
  Look("store-unwrapped");
  EXPECT_EQ(Held("Tempus"), before - 60);
  Tap("Unwrap/Again");
  Pass(2.2f);
  KeepPicture("store-unwrapping");
  EXPECT_TRUE(Until([] { return !Screen::Named("Unwrap/BackButton").empty(); }));
  EXPECT_EQ(Held("Tempus"), before - 120);
  Tap("Unwrap/BackButton");
  EXPECT_TRUE(Reads("Wrapped in paper")) << "back where it was bought";
  Tap("Offer/Buy");
  Input::AddLink("vorsk://skyholm?room=store");
  EXPECT_TRUE(Says("Yours!")) << "a link must not hide what was in the parcel";
  GoHome();

  App().SwitchToState("EmptyState");  // a payment is confirmed on the way into a battle
  App().GetGachaPurchaseController().OpenGachaUI({}, "offer_market");
  EXPECT_TRUE(Says("Yours!"));
  EXPECT_FALSE(App().GetGachaPurchaseController().gachaOpened) << "the next parcel would stay closed";
}

TEST_F(StoreTest, AParcelShakesInTheNightUntilItOpens) {
  const auto sees = [](const char* what) { return !Screen::Named(what).empty(); };
  OpenTab("Packs");
  Tap("offer_market/Input Dispatcher");
  Tap("Offer/Buy");
  EXPECT_TRUE(sees("Market/Night") && !sees("Skyholm/Sun"));
  ASSERT_TRUE(sees("Unwrap/Parcel/Picture"));
  const Ref<Object> parcel = Screen::Named("Unwrap/Parcel").at(0);
  EXPECT_EQ(parcel->GetInTree<SmartUITexture>()->textureName, "store_parcel");
  Graphics::SetSize(720, 1280);
  Pass(0.1f);
  const Vec2 barrel(Camera::Main()->WorldToScreen(Screen::Named("Market/Barrel").at(0)->Position()));
  EXPECT_LT(glm::distance(Screen::PixelOf(*parcel), barrel), 3) << "it floats";
  const Quat before = parcel->LocalRotation();
  EXPECT_TRUE(Until([&] { return parcel->LocalRotation() != before; }));
  EXPECT_TRUE(Until([&] { return parcel->Get<Widget>()->Alpha() == 0; }));
  EXPECT_FALSE(sees("Unwrap/BackButton")) << "the first card comes out of it";
  EXPECT_TRUE(Until([&] { return sees("Unwrap/BackButton"); }));
  GoHome();
  EXPECT_TRUE(!sees("Market/Night") && sees("Skyholm/Sun"));
}

TEST_F(StoreTest, WithoutAnotherOneTheWayBackStandsInTheMiddle) {
  OpenTab("Packs");
  Tap("offer_traveller/Input Dispatcher");
  Tap("Offer/Buy");
  Tap("Frame/Ok");
  EXPECT_TRUE(Until([] { return !Screen::Named("Unwrap/BackButton").empty(); }));
  Pass(1);
  EXPECT_TRUE(Screen::Named("Unwrap/Again").empty());
  EXPECT_EQ(Screen::Named("Unwrap/BackButton").at(0)->LocalPosition().x, 0);
  Look("store-only-one");
  Tap("Unwrap/BackButton");
  GoHome();
}

TEST_F(StoreTest, OnlyAStripThatGoesOnHasAButtonForMore) {
  OpenTab("Packs");
  for (const int32_t width : {2000, 1280, 2000}) {
    Graphics::SetSize(width, 720);
    Pass(0.5f);
    EXPECT_EQ(Screen::Named("PacksStall/More").empty(), width == 2000);
  }
}

TEST_F(StoreTest, NobodyBuysWithoutASightOfWhatMayBeInside) {
  OpenTab("Packs");
  server.Refuse("GetPackLookInById");
  Tap("offer_market/Input Dispatcher");
  EXPECT_TRUE(Says("Nothing has been changed. Please try again in a moment."));
  server.Refuse("");
  Tap("Buttons/Ok");
  EXPECT_TRUE(Reads("2 draws"));
  GoHome();
}

TEST_F(StoreTest, AParcelThatIsRefusedLeavesEverythingUsable) {
  Cross({.open =
             [&] {
               OpenTab("Packs");
               Tap("offer_bruisers/Input Dispatcher");
             },
         .button = "Offer/Buy",
         .action = "PurchaseProduct",
         .refused = [&] { EXPECT_TRUE(Says("That did not work")); },
         .done = [&] { EXPECT_TRUE(Until([] { return !Screen::Named("Unwrap/BackButton").empty(); })); }});
}

TEST_F(StoreTest, TheChangingStallIsRenewedForAPrice) {
  Cross({.open =
             [&] {
               OpenTab("Social");
               Tap("Changing/Refresh");
             },
         .button = "Frame/Ok",
         .action = "RefreshOffers",
         .refused = [&] { EXPECT_TRUE(Says("The market does not answer.")); },
         .done = [&] { EXPECT_EQ(Held("Tempus"), 4990); }});
}

TEST_F(StoreTest, WhoseStallChangesBehindTheQuestionPaysNothing) {
  OpenTab("Social");
  Tap("Changing/Refresh");
  HearThatItIs(App().GetStoreManagerV2().NextDraw() + 5);
  Tap("Frame/Ok");
  EXPECT_EQ(server.Answered("RefreshOffers"), 0);
  GoHome();
}

TEST_F(StoreTest, TheChangingStallTellsWhatItSells) {
  OpenTab("Social");
  const std::string about =
      Screen::Named("offer_stall_1").at(0)->GetInTree<ItemRewardIconHub>()->ItemDescription;
  Drag(Reach("offer_stall_1/Buy"), 60);
  EXPECT_FALSE(Reads(about)) << "a swipe beside the shelf that scrolls";
  Tap("offer_stall_1/Buy");
  EXPECT_TRUE(Says(about));
  Look("store-stall-question");
}

TEST_F(StoreTest, WhoBuysAParcelFromTheShelfReadsWhatMayBeInside) {
  OpenTab("Packs");
  for (const std::string parcel : {"proto_loottable_store_premiumhc_001", "offer_traveller"}) {
    Tap(parcel + "/Buy");
    EXPECT_TRUE(Reads("shards of the company"));
    Look("store-question-" + parcel);
    Back();
  }
}

struct NewcomersStoreTest : HubTest {};

TEST_F(NewcomersStoreTest, TheFirstParcelIsAGift) {
  const int64_t before = App().GetProfile().GetCurrency(Currency::Tempus);
  Tap("Store");
  EXPECT_TRUE(Says("Free"));
  Tap("proto_loottable_store_premiumhc_001/Input Dispatcher");
  Look("store-three-shelves");
  Tap("Offer/Buy");
  EXPECT_TRUE(Until([] { return !Screen::Named("Unwrap/BackButton").empty(); }));
  Pass(1);
  Look("store-gift");
  EXPECT_EQ(App().GetProfile().GetCurrency(Currency::Tempus), before);
  Tap("Unwrap/BackButton");
  EXPECT_FALSE(LabelThatSays("Free")) << "the next one has its price";
  GoHome();
}

// --- for customers

TEST_F(StoreTest, WhoHasBoughtIsOfferedMoreInTheHub) {
  EXPECT_TRUE(Screen::Named("SpecialOffer").empty());
  OpenTab("Special");
  Tap("offer_lantern/Buy");
  Tap("Frame/Ok");
  Tap("CollectButton");
  Tap("Bar/BackButton");
  EXPECT_TRUE(Says("Just for you"));
  Look("store-special");
  Tap("offer_regular_stones/Buy");
  Tap("Purchase/Ok");
  Tap("CollectButton");
  Pass(1.5f);
  EXPECT_TRUE(Screen::Named("offer_regular_stones").empty()) << "there was only one";
  Back();
  Tap("SpecialOffer");
  EXPECT_TRUE(Says("Just for you"));
  GoHome();
  Look("hub-special");
  Drag({1200, 560}, -1100);
  KeepPicture("hub-special-right");
  const Ref<Object> plate = LabelThatSays("The hall of legends")->Owner().Parent()->FindChild("Tap");
  EXPECT_EQ(Screen::Obstacle(*plate), "");
  server.RestartAt(ServerTime::Now + 3600);
  CloseAndStartAgain();
  EXPECT_TRUE(Until(IsInHub));
  EXPECT_FALSE(LabelThatSays("Just for you")) << "it comes by itself once";

  Tap("SpecialOffer");
  Tap("offer_regular_parcel/Input Dispatcher");
  ComeTo(App().GetStoreManagerV2().GetActiveSpecialOffers().at(0).expireTimestamp);
  EXPECT_TRUE(Says("Gone"));
  EXPECT_TRUE(Screen::Named("Offer/Buy/CurrencyButton").empty());
}

// --- what the player lacks

struct PoorStoreTest : HubTest {
  PoorStoreTest() : HubTest("rich", R"({"Currencies": {"Energy": 10, "Tempus": 100}})") {}
};

TEST_F(PoorStoreTest, MissingEnergyIsBoughtAtOnce) {
  const Currency missing{Currency::Energy, 40};
  CurrencyButton::PromptFor(missing);
  Settle();
  Look("store-missing");
  Push(PadButton::A);
  EXPECT_EQ(Touch::Selected(), Screen::Named("Purchase/Cancel").at(0)) << "whoever goes on pressing A pays";
  const int64_t before = App().GetProfile().GetCurrency(Currency::Energy);
  Tap("Frame/Ok");
  EXPECT_TRUE(Until([&] { return App().GetProfile().GetCurrency(Currency::Energy) == 40; })) << before;
  CurrencyButton::PromptFor({Currency::Energy, 5000});
  Tap("Frame/Ok");
  Tap("Frame/Buttons/Ok");
  EXPECT_TRUE(Says("A heavy purse")) << "who has no stones is led to them";
  GoHome();
}

TEST_F(PoorStoreTest, ACounterLeadsToWhereItsCurrencyIsSold) {
  const Ref<Object> counter = Hud()->topBarHub->TryGetCurrencyTransform(Currency::Energy);
  ASSERT_TRUE(counter);
  Screen::TapOn(*counter);
  Settle();
  EXPECT_TRUE(Says("A proper breakfast"));
  GoHome();
}

TEST_F(PoorStoreTest, WhatABattleTookIsGivenBackInTheHub) {
  App().GetProfile().SendProfileTransaction(
      "BattleController", "StartPvEBattle",
      Json::Parser::Parse(
          R"({"scriptedBattleID": "battle_1_1", "superteamIndex": 0, "Cost": {"Energy": 6}})"),
      [](const Json::Value&) {}, [](const Json::Value&) {});
  Settle();
  const int64_t before = App().GetProfile().GetCurrency(Currency::Energy);
  App().GetProfile().GetSkyholmInfo();
  EXPECT_TRUE(Says("The battle that was not"));
  Look("store-refund");
  Tap("Frame/Collect");
  EXPECT_EQ(App().GetProfile().GetCurrency(Currency::Energy), before + 6);
  GoHome();
}

// --- payments in which no real money moves

struct PaymentTest : StoreTest {
  static std::vector<std::string> Consumed() {
    std::vector<std::string> calls;
    for (const std::string& call : Outside::Calls()) {
      if (call.starts_with("Billing.ConsumeProduct")) calls.push_back(call);
    }
    return calls;
  }
  void AskForStones() {
    OpenTab("Currency");
    Tap("offer_stones_pouch/Buy");
    Tap("Purchase/Ok");
    EXPECT_TRUE(Reads("none will be taken"));
  }
  void SetUp() override {
    Outside::ForgetCalls();
    StoreTest::SetUp();
  }
  void TearDown() override {
    Billing::SetMood(Billing::Mood::Well);
    StoreTest::TearDown();
  }
};

TEST_F(PaymentTest, StonesArePaidForOrNot) {
  AskForStones();
  Look("store-payment");
  Tap("Confirmation/Cancel");
  EXPECT_TRUE(Says("You have changed your mind. Nothing was paid."));
  EXPECT_EQ(server.Answered("ValidatePurchase"), 0);
  GoHome();
  AskForStones();
  Tap("Confirmation/Ok");
  EXPECT_TRUE(Says("Yours!"));
  EXPECT_EQ(Held("Tempus"), 5040);
  EXPECT_EQ(Consumed().size(), 1);
  EXPECT_EQ(std::ranges::count(Outside::Reports(), "Engagement.StorePurchase", &Outside::Report::call), 1);
  GoHome();
  OpenTab("Currency");
  EXPECT_TRUE(Screen::Named("offer_stones_pouch").empty()) << "one a week";
  GoHome();

  Billing::SetMood(Billing::Mood::Forbidden);
  OpenTab("Currency");
  Tap("offer_stones_chest/Buy");
  Tap("Purchase/Ok");
  EXPECT_TRUE(Says("This device does not allow purchases."));
  GoHome();
}

TEST_F(PaymentTest, AListOfProductsThatDoesNotReadEndsItsRequest) {
  Billing::SetMood(Billing::Mood::Silent);
  bool isOver = false;
  PurchaseManager& purchases = App().GetPurchaseManager();
  purchases.RequestProductData(
      purchases.GetProducts(), [&] { isOver = true; }, false);
  App().GetEventManager().TriggerEvent(PurchaseManager::productListReceivedEvent, "[{");
  EXPECT_TRUE(isOver);
}

// After the payment, the server does not deliver the goods, and the game is closed.
TEST_F(PaymentTest, WhatWasPaidArrivesOnceWithTheNextStart) {
  AskForStones();
  server.Refuse("ValidatePurchase");
  Tap("Confirmation/Ok");
  EXPECT_TRUE(Says("Not here yet"));
  EXPECT_EQ(Consumed().size(), 0) << "a fault that will pass keeps the purchase";
  server.Refuse("");
  App().Relaunch();
  EXPECT_TRUE(Until([] { return !IsBooted(); }) && Until(IsInHub));
  EXPECT_TRUE(Says("This has been waiting for you"));
  EXPECT_EQ(Held("Tempus"), 5040);
  EXPECT_EQ(Consumed().size(), 1);
  EXPECT_EQ(std::ranges::count(Outside::Reports(), "IAP_offer_stones_pouch", &Outside::Report::name), 1);
  GoHome();
}

}  // namespace
