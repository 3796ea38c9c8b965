#include "engine/drawing/Renderer.h"
#include "engine/toolkit/ScrollView.h"
#include "engine/toolkit/Sprite.h"
#include "engine/toolkit/TextInput.h"
#include "engine/toolkit/Touch.h"
#include "game/common/App.h"
#include "game/data/records/StatPrototype.h"
#include "game/heroes/HeroLibraryUIController.h"
#include "game/heroes/levels/HeroLevelUpUC.h"
#include "game/heroes/library/HeroLibraryHub.h"
#include "game/heroes/profile/HeroStatsUC.h"
#include "game/missions/find/FindFrameHub.h"
#include "game/profile/Profile.h"
#include "game/profile/RemoteProfile.h"
#include "game/render/motion/CharacterAnimationController.h"
#include "game/store/StoreHub.h"
#include "game/ui/kit/icons/SmartUITexture.h"
#include "json/Parser.h"
#include "tests/game/heroes/Company.h"
#include "tests/game/hub/Fixtures.h"

namespace {

// Nine heroes of rank 3. The other three can be unlocked.
struct HeroPageTest : HubTest {
  explicit HeroPageTest(const std::string& changes = R"({"Heroes": 9, "Rank": 3, "HeroLevel": 20})",
                        const std::string& player = "rich")
      : HubTest(player, changes) {}

  static Profile& Player() { return App().GetProfile(); }
  static std::shared_ptr<CharacterInstance> Hero(const std::string& id) {
    return Player().CharacterManager().GetCharacterByProtoId(id);
  }
  void Open(const std::string& hero) {
    Tap("Heroes");
    Tap("View/Heroes/" + hero);
  }
};

TEST_F(HeroPageTest, FromTheHubToAHeroAndBack) {
  Tap("Heroes");
  Look("heroes-library");
  Tap("View/Heroes/brannoch");
  Look("heroes-profile");
  EXPECT_EQ(Hub()->GetActiveRoom()->roomName, "HeroesRoom");
  Tap("Power");
  EXPECT_EQ(Screen::Named("Frame/List/View").at(0)->Get<ScrollView>()->DragAmount().y, 0) << "at its start";
  Look("heroes-stats");
  Back();
  Tap("Bio");
  Look("heroes-bio");
  EXPECT_TRUE(Reads("Pell\nDame Ysolde")) << "his bonds";
  Back();
  Tap("Next");
  EXPECT_FALSE(Reads("Brannoch"));
  Tap("Previous");
  EXPECT_TRUE(Reads("Brannoch"));
  EXPECT_EQ(GoHome(), 2) << "the neighbors are no screens of their own";
}

TEST_F(HeroPageTest, NobodyStandsBehindHimself) {
  const auto seen = [] {
    return std::ranges::count_if(World::FindAll<SkinnedRenderer>(), [](const Ref<SkinnedRenderer>& body) {
      return body->Enabled() && body->Owner().Name() == "Body" &&
             body->Owner().Parent()->Name().starts_with("pell");
    });
  };
  EXPECT_EQ(seen(), 1) << "at the notice board";
  Open("pell");
  EXPECT_EQ(seen(), 1);
  Tap("Next");
  EXPECT_EQ(seen(), 1) << "back at the board";
}

TEST_F(HeroPageTest, ItsPicturesStayWhenThePlayerChanges) {
  Open("brannoch");
  const auto shown = [] {
    return std::ranges::count_if(World::FindAll<SmartUITexture>(), [](const Ref<SmartUITexture>& picture) {
      return picture->MainTexture() && picture->Alpha() > 0;
    });
  };
  const auto before = shown();
  EXPECT_GE(before, 8) << "moves and gear";
  App().GetEventManager().TriggerEvent(Profile::ProfileLoadedEventName);
  EXPECT_EQ(shown(), before);
}

TEST_F(HeroPageTest, TheHeroTurnsUnderAFingerAndBack) {
  Open("brannoch");
  const Ref<Object> stand = Object::Find("Spot1");
  const Quat front = stand->LocalRotation();
  const auto turned = [&] { return Angle(front, stand->LocalRotation()); };
  Graphics::SetSize(2560, 1440);  // two pixels for each unit of the screen
  const Vec2 hero(1280, 720);
  Input::Add({InputEvent::Kind::FingerDown, 0, hero});
  for (int step = 1; step <= 20; ++step) {
    Step(0.02f);
    Input::Add({InputEvent::Kind::FingerMove, 0, hero + Vec2(10.0f * static_cast<float>(step), 0)});
  }
  Step(0.02f);
  EXPECT_NEAR(turned(), 28, 4);
  Input::Add({InputEvent::Kind::FingerUp, 0, hero + Vec2(200, 0)});
  Pass(2.5f);
  EXPECT_NEAR(turned(), 28, 4);
  Pass(1.5f);
  EXPECT_LT(turned(), 1);
  const Ref<Animator> figure = stand->GetInTree<Animator>();
  const int32_t rest = figure->Current().id;
  Input::Tap(hero);
  Pass(0.2f);
  EXPECT_NE(figure->Current().id, rest) << "a greeting";
}

TEST_F(HeroPageTest, WhatACartPromisesIsWhatTheHeroLearns) {
  Open("brannoch");
  Tap("Level/Open");
  EXPECT_EQ(Screen::Named("Level/Open").at(0)->Get<Sprite>()->SpriteName(), "button_off");
  EXPECT_TRUE(Reads("Brannoch") && Reads("Keeper of the gate")) << "books of one's own class teach more";
  Look("heroes-learn");
  const HeroLevelUpUC& cart = App().GetHeroLevelUpController();
  const int32_t pages = cart.LineOf("xpitem_page").TotalCount;
  Tap("Items/xpitem_page");
  EXPECT_EQ(cart.XPToMaxLevel("brannoch"), 0) << "the lesson about moves comes next, and asks for it";
  EXPECT_TRUE(
      Reads(std::to_string(cart.LineOf("xpitem_page").ShoppingCartCount) + "/" + std::to_string(pages)));
  EXPECT_TRUE(Reads("wasted"));
  Look("heroes-amount");
  Tap("Frame/Less");
  Tap("Frame/Less");
  Tap("Frame/Take");
  Look("heroes-cart");
  const HeroLevelUpUC::Potential promised = cart.GetPotential("brannoch");
  const int64_t gold = Player().GetCurrency("HeroPoints") - cart.GetCurrencyForShoppingCart("brannoch").Value;
  EXPECT_GT(promised.level, Hero("brannoch")->Level());
  EXPECT_GT(promised.xp, 0);
  Tap("Level/Pay");
  Pass(1);
  KeepPicture("heroes-level-effect");
  EXPECT_EQ(Hero("brannoch")->Level(), promised.level);
  EXPECT_EQ(Hero("brannoch")->XP(), promised.xp);
  EXPECT_EQ(Player().GetCurrency("HeroPoints"), gold);
  Pass(6);
  Look("heroes-level-stats");
  Tap("Frame/Ok");
  Look("heroes-after");

  Tap("Level/Open");
  Tap("Auto");
  EXPECT_EQ(cart.XPToMaxLevel("brannoch"), 0);
  Tap("Auto");
  EXPECT_TRUE(cart.IsShoppingCartEmpty());
  GoHome();
}

TEST_F(HeroPageTest, WhoGrowsKeepsTheirPlaceAmongThePages) {
  Tap("Heroes");
  const HeroLibraryUIController& library = App().GetHeroLibraryUIController();
  const HeroLibraryUIController::Heroes before = library.GetHeroLibraryCharacterInstanceList();
  const std::string weakest = before.back()->ProtoID();
  Tap("View/Heroes/" + weakest);
  Tap("Level/Open");
  Tap("Auto");
  Tap("Level/Pay");
  Pass(7);
  Tap("Frame/Ok");
  Look("heroes-top");
  ASSERT_NE(library.GetHeroLibraryCharacterInstanceList().back()->ProtoID(), weakest);
  Tap("Next");
  EXPECT_TRUE(Reads(T(before.front()->GetName())));

  const HeroStatsUC& numbers = App().GetHeroStatsController();
  const auto hero = Hero(weakest);
  for (const auto& stat : numbers.GetStatPrototypes()) {
    EXPECT_EQ(numbers.GetBaseStatValueForLevel(*stat, *hero, hero->Level()),
              numbers.GetBaseStatValue(*stat, *hero))
        << "the page and what was learned say the same of " << T(stat->Name);
  }
}

TEST_F(HeroPageTest, ACartIsPaidForOnce) {
  Cross({.open =
             [&] {
               Open("ashka");
               Tap("Level/Open");
               Tap("Auto");
             },
         .button = "Level/Pay",
         .action = "ApplyXPItemsToHero",
         .woken = [&] { Reach("Level/Open"); },
         .done =
             [&] {
               Pass(6);
               EXPECT_TRUE(Reads("Ashka") && Screen::Named("Learn").empty())
                   << "the second tap opens nothing";
             }});
}

TEST_F(HeroPageTest, AHeroRisesOneRankAtATime) {
  Cross({.open = [&] { Open("brannoch"); },
         .button = "Rank/RankUp",
         .action = "RankUp",
         .done =
             [&] {
               EXPECT_EQ(Hero("brannoch")->Rank(), 4);
               Pass(0.5f);
               KeepPicture("heroes-rank-effect");
               Pass(2);
               Look("heroes-rank-stats");
               Tap("Frame/Ok");
               EXPECT_EQ(Screen::Named("brannoch_rank4").size(), 1U) << "the honors of the new rank";
             }});
}

TEST_F(HeroPageTest, SomebodyJoinsFromTheLibrary) {
  Cross({.open = [&] { Tap("Heroes"); },
         .button = "vesh/Unlock",
         .action = "RankUp",
         .refused =
             [&] {
               EXPECT_TRUE(Says("That did not work"));
               Back();
               Reach("vesh/Unlock");
             },
         .done =
             [&] {
               EXPECT_TRUE(Says("Continue") && Reads("Where does it hurt?"));
               Look("heroes-arrival");
               MeetWhoArrives();
               EXPECT_TRUE(Says("Doctor of empty towns") && Settle());
               Look("heroes-joined");
             }});
  Tap("Heroes");
  Tap("maelis/Unlock");
  EXPECT_TRUE(Until([] { return Reads("I have come"); }));
  Back();
  EXPECT_TRUE(Says("Visitor from the upper light")) << "without a question";
  EXPECT_EQ(GoHome(), 2);
  EXPECT_EQ(Screen::Named("maelis").size(), 1U) << "she is at home now";
}

TEST_F(HeroPageTest, TheListIsSearchedAndNarrowedDown) {
  Tap("Heroes");
  const auto names = [] {
    std::vector<std::string> names;
    for (const auto& card : World::FindAll<HeroPickerItemController>())
      names.push_back(card->GetCharacterPrototypeID());
    std::erase_if(names, std::not_fn(IsOldFriend));
    return names;
  };
  using Names = std::vector<std::string>;
  Tap("Filter/Strikers");
  EXPECT_EQ(names(), (Names{"vesh", "ivorin", "runa", "ashka"})) << "who can be unlocked, then the strongest";
  const auto search = [&](const char* text) {
    World::FindFirst<TextInput>()->SetValue("");
    Tap("Tools/Search");
    Input::Type(text);
    Pass(0.1f);
  };
  search("of the GATE");
  EXPECT_EQ(names(), Names{"brannoch"}) << "also by what they are called, and in all classes";
  Tap("View/Heroes/brannoch");
  Back();
  EXPECT_TRUE(Settle());
  EXPECT_EQ(names(), Names{"brannoch"});
  EXPECT_EQ(World::FindFirst<TextInput>()->Value(), "of the GATE");
  search("nobody");
  EXPECT_TRUE(names().empty());
  Look("heroes-nobody");
  GoHome();
  Tap("Heroes");
  EXPECT_EQ(names().size(), 12);
  for (const int32_t width : {1340, 1370}) {
    Graphics::SetSize(width, 720);
    Pass(0.1f);
    Touch::Select(&Screen::Named("View/Heroes").at(0)->Child(0));
    std::string way;
    for (const PadButton push :
         {PadButton::Down, PadButton::Down, PadButton::Up, PadButton::Up, PadButton::Up}) {
      Input::Add({InputEvent::Kind::PadDown, static_cast<int32_t>(push)});
      Input::Add({InputEvent::Kind::PadUp, static_cast<int32_t>(push)});
      Pass(0.3f);
      way += Touch::Selected()->Name() + " ";
    }
    EXPECT_NE(way.find("Market Search"), way.npos) << way << "skips the first row, or the field above it";
  }
  Graphics::SetSize(1280, 720);
  GoHome();

  App().GetURLHandler().HandleURL("ui://show?uikey=zozerev.yearbook&softSearchText=brannoch");
  ASSERT_TRUE(Settle());
  EXPECT_EQ(names(), Names{"brannoch"}) << "whom a link looks for";
  search("ivorin");
  Tap("View/Heroes/ivorin");
  Back();
  EXPECT_TRUE(Settle());
  EXPECT_EQ(names(), Names{"ivorin"});
}

TEST_F(HeroPageTest, AnotherPlayersHeroesAreOnlyLookedAt) {
  const Json::Value reply = Json::Parser::Parse(
      R"({"ProfileData": {"Name": "[000000]Marlow", "Level": 60}, "CharacterData": {"OwnedCharacters": [
      {"ID": "m1", "ProtoID": "runa", "Rank": 6, "Level": 52}, {"ID": "m2", "ProtoID": "odrun", "Rank": 2, "Level": 12}]}})");
  const auto marlow = std::make_shared<RemoteProfile>(App().GetEventManager(), Player().Services().design);
  marlow->Load(reply, "marlow");
  HeroLibraryHub::Show(marlow);
  ASSERT_TRUE(Settle());
  Look("guest-library");
  EXPECT_FALSE(Reads("Top")) << "the heroes of a stronger player can still learn";
  Tap("View/Heroes/runa");
  Look("guest-hero");
  EXPECT_TRUE(LabelThatSays("Marlow's hero") && Reads("Lv 52"));
  EXPECT_TRUE(Screen::Named("Rank").empty() && Screen::Named("Level/Open").empty());
  GoHome();
  Tap("Heroes");
  EXPECT_FALSE(Reads("Marlow"));
  GoHome();
  App().GetHeroLibraryUIController().ShowSuperTeamInspect(marlow);
  EXPECT_TRUE(Says("Marlow") && Settle());
  GoHome();
  EXPECT_TRUE(App().GetHeroLibraryUIController().IsMyProfileInspecting());
}

struct NewcomersHeroTest : HeroPageTest {
  NewcomersHeroTest() : HeroPageTest("{}", "new") {}
};

TEST_F(NewcomersHeroTest, IsToldWhereShardsAre) {
  Tap("Heroes");
  Look("newcomer-library");
  Tap("vesh/Find");
  EXPECT_TRUE(World::FindFirst<FindFrameHub>());
  Back();
  Tap("View/Heroes/brannoch");
  Look("newcomer-hero");
  Tap("Level/Open");
  Look("newcomer-learn");
  Back();
  Tap("Ways/Find");
  EXPECT_TRUE(World::FindFirst<FindFrameHub>());
  GoHome();
}

struct TopLevelTest : HeroPageTest {
  TopLevelTest() : HeroPageTest(R"({"Heroes": 3, "HeroLevel": 5})", "new") {}
};

TEST_F(TopLevelTest, SaysAtWhichLevelOfThePlayersItRises) {
  Open("brannoch");
  Tap("Level/Open");
  EXPECT_TRUE(Reads("Your own level 4 opens more.")) << "the next two change nothing";
  Look("heroes-top-level");
}

struct NearlyAtTheTopTest : HeroPageTest {
  static constexpr auto player = R"({"Heroes": 3, "HeroLevel": 4,
      "Rewards": [{"ID": "xpitem_chapter", "Type": "XPItem", "Amount": 1, "Rank": 0}]})";
  NearlyAtTheTopTest() : HeroPageTest(player, "new") {}
};

TEST_F(NearlyAtTheTopTest, WhoeverWouldWasteAPageHearsWhatOpensMore) {
  Open("brannoch");
  Tap("Level/Open");
  Tap("Items/xpitem_chapter");
  EXPECT_TRUE(Reads("Your own level 4 opens more."));
  Look("heroes-waste");
}

struct ReadersTest : HeroPageTest {
  static constexpr auto player = R"({"Heroes": 3, "Level": 4, "Rewards": [
      {"ID": "xpitem_page", "Type": "XPItem", "Amount": 4, "Rank": 0},
      {"ID": "xpitem_chapter", "Type": "XPItem", "Amount": 1, "Rank": 0},
      {"ID": "xpitem_drills", "Type": "XPItem", "Amount": 1, "Rank": 0},
      {"ID": "xpitem_stories", "Type": "XPItem", "Amount": 1, "Rank": 0}]})";
  ReadersTest() : HeroPageTest(player, "new") {}
};

TEST_F(ReadersTest, WhoeverLetsTheGameChooseWastesNoBookUnasked) {
  const HeroLevelUpUC& cart = App().GetHeroLevelUpController();
  const auto holds = [&cart](int32_t pages, int32_t chapters, int32_t books) {
    const auto count = [&cart](const char* item) { return cart.LineOf(item).ShoppingCartCount; };
    return count("xpitem_page") == pages && count("xpitem_chapter") == chapters &&
           count("xpitem_drills") + count("xpitem_stories") == books;
  };
  Open("brannoch");
  Tap("Level/Open");
  Tap("Learn/Auto");
  EXPECT_TRUE(holds(3, 1, 0)) << "of a page most may be lost";
  EXPECT_FALSE(Reads("wasted"));
  EXPECT_EQ(cart.XPToMaxLevel("brannoch"), 0);
  Tap("Level/Pay");
  Pass(7);
  Tap("Frame/Ok");

  Tap("Next");
  Tap("Level/Open");
  Tap("Learn/Auto");
  EXPECT_TRUE(holds(1, 0, 0) && Reads("takes one more book"));
  Look("heroes-choice-waste");
  Tap("Confirmation/Cancel");
  EXPECT_TRUE(holds(1, 0, 0));
  Tap("Learn/Auto");
  EXPECT_TRUE(cart.IsShoppingCartEmpty());
  Tap("Learn/Auto");
  Tap("Confirmation/Ok");
  EXPECT_TRUE(holds(0, 0, 1)) << "a large book does without the page";
  GoHome();
}

struct CompanyWithoutShardsTest : HeroPageTest {
  CompanyWithoutShardsTest() : HeroPageTest(R"({"Heroes": 12})", "new") {}
};

TEST_F(CompanyWithoutShardsTest, IsLedToWhatTheMarketSells) {
  Open("vesh");
  Look("hero-buys");
  Tap("Ways/Buy");
  EXPECT_TRUE(World::FindFirst<StoreHub>() && Reads("Vesh"));
  Look("hero-market");
  GoHome();
}

struct LegendTest : HeroPageTest {
  LegendTest() : HeroPageTest(R"({"Heroes": 9, "Rank": 5, "HeroLevel": 40})") {}
};

TEST_F(LegendTest, WhoLeavesBeforeTheFlashFindsALegendAllTheSame) {
  const std::pair<const char*, float> leaving[] = {{"brannoch", 0.5f}, {"ashka", 4}, {"selwyn", 4.9f}};
  for (const auto& [id, moment] : leaving) {
    Open(id);
    Tap("BecomeALegendButton");
    Pass(0.5f);  // the price has appeared under the same finger
    Tap("Rank/RankUp");
    Pass(moment);
    EXPECT_LE(GoHome(), 3);
    EXPECT_TRUE(Hero(id)->IsAscended());
    Open(id);
    EXPECT_TRUE(Reads("They sing of this one"));
    GoHome();
  }
}

TEST_F(LegendTest, TheLastStepMakesALegend) {
  Open("brannoch");
  Look("legend-before");
  Tap("Rank/Info");
  Look("legend-explained");
  Back();
  Tap("BecomeALegendButton");
  Look("legend-price");
  Pass(0.5f);
  Tap("Rank/RankUp");
  Pass(2.5f);
  KeepPicture("legend-gathering");
  Pass(1.8f);
  KeepPicture("legend-start");
  Pass(0.5f);
  KeepPicture("legend-flash");
  Pass(0.8f);
  KeepPicture("legend-end");
  Pass(4);
  EXPECT_TRUE(Hero("brannoch")->IsAscended());
  Look("legend-stats");
  Tap("Frame/Ok");
  Look("legend-after");
  GoHome();
  Tap("Heroes");
  Look("legend-library");
}

}  // namespace
