#include "engine/toolkit/Touch.h"
#include "game/profile/Profile.h"
#include "game/store/StoreHub.h"
#include "game/ui/framework/flow/Screens.h"
#include "game/ui/framework/popups/GenericConfirmController.h"
#include "game/ui/framework/popups/HelpersPopups.h"
#include "game/ui/framework/popups/SystemPopups.h"
#include "game/ui/framework/tendrils/PopupManager.h"
#include "game/ui/kit/highlights/UIHighlightController.h"
#include "game/ui/kit/popups/GenericPurchaseController.h"
#include "tests/game/hub/Fixtures.h"

namespace {

struct HubCrossingsTest : HubTest {
  HubCrossingsTest() : HubTest("heroes", R"({"Level": 15, "UnlockedRooms": ["DailyDripRoom"]})") {}
};

TEST_F(HubCrossingsTest, TheHubAndItsRoomsSurviveThem) {
  EXPECT_EQ(Hud()->userLevelLabel->Text(), "Level 15");
  Look("hub");
  const auto hall = [] { return Hub()->GetRoom("LegendaryEventsRoom"); };
  Cross({.button = hall()->Owner().Name(),
         .action = "UnlockRoom",
         .refused = [&] { EXPECT_TRUE(Says("That did not work") && !hall()->IsActivated()); },
         .done = [&] { EXPECT_TRUE(hall()->IsActivated()); }});
  const auto emptyTheWell = [&] {  // the room opens only when there is nothing to take
    if (App().GetProfile().DailyDripManager().GetTimeTillCollect() > 0) return;
    Tap("Well");
    Pass(4);
  };
  Cross({.open = emptyTheWell, .button = "Well", .done = [&] { Look("room"); }});
  Cross({.open = [&] { Back(); }});
}

// The gold for the hall of legends comes while the player looks at its closed lock.
struct DearRoomTest : HubTest {
  DearRoomTest()
      : HubTest("heroes", R"({"Level": 12, "Currencies": {"HeroPoints": 100}, "UnlockedRooms": []})") {}
};

TEST_F(DearRoomTest, ShowsItsPriceBeforeItIsPaid) {
  server.RestartWithDebugController();
  App().GetProfile().SendProfileTransaction("DebugController", "GiveCurrency", {}, {}, WhenRefused::Note());
  ASSERT_TRUE(Settle());
  const std::string hall = Hub()->GetRoom("LegendaryEventsRoom")->Owner().Name();
  Tap(hall);
  EXPECT_EQ(server.Answered("UnlockRoom"), 0);
  Tap(hall);
  EXPECT_EQ(server.Answered("UnlockRoom"), 1);
}

TEST_F(HubTest, APopupWhoseScreenHasGoneClosesAndConfirmsNothing) {
  int32_t ran = 0;
  using Button = Action<PopupBehaviour&>;
  const Button lasting = [&](PopupBehaviour&) { ++ran; };
  const auto bound = [&] { return Button(Hud().Get(), lasting); };
  const struct {
    std::function<void()> show;
    const char* button;
  } cases[] = {
      {[&] {
         GenericConfirmController::ShowPopup(
             {.title = "A", .body = "B", .onOk = bound(), .onCancel = bound()});
       },
       "Ok"},
      {[&] {
         GenericConfirmController::ShowPopup(
             {.title = "A", .body = "B", .onOk = lasting, .onCancel = bound()});
       },
       "Cancel"},
      {[&] {
         GenericPurchaseController::ShowPopup(
             {.title = "A", .body = "B", .onOk = lasting, .onCancel = bound()});
       },
       "Cancel"},
  };
  for (const auto& [show, button] : cases) {
    show();
    Settle();
    CoverAndComeBack();
    Tap(button);
    EXPECT_EQ(GoHome(), 0) << button;
  }
  EXPECT_EQ(ran, 0);

  Helpers::QueueActionPopup(bound(), true);
  Settle();
  EXPECT_THROW(Reach("Heroes"), std::runtime_error) << "it blocks while its owner works";
  CoverAndComeBack();
  EXPECT_EQ(GoHome(), 0);
  EXPECT_EQ(ran, 1);
}

TEST_F(HubTest, AHighlightThatCameBackWithItsScreenGoesWithATap) {
  int32_t tapped = 0;
  const auto params = std::make_shared<UIHighlightControllerParams>();
  params->eventManager = &App().GetEventManager();
  params->highlight = &Hud()->userLevelLabel->Owner().Add<UIHighlight>();
  params->clickCallback = [&] { ++tapped; };
  App().GetUIManager().MakeHighlightCurrent(UILayerEnums::FTUEHighlightLayer, "highlight", params);
  CoverAndComeBack();
  Tap("Highlight/Tap");
  EXPECT_EQ(GoHome(), 0);
  EXPECT_EQ(tapped, 1);
}

TEST_F(HubTest, ARoomThatIsPointedAtTwiceLeavesNothingBehind) {
  std::string tapped;
  for (const char* step : {"first ", "second "}) {
    UIHighlightController::PointAt(Hub()->GetRoom("CampaignRoom")->Owner(), "",
                                   UILayerEnums::FTUEHighlightLayer,
                                   {.size = Vec2(200), .clickCallback = [&, step] { tapped += step; }});
    Settle();
  }
  SystemPopups::Queue({.title = "You are playing elsewhere", .okButton = "Restart"});
  Tap("Close");  // the game's own pop-ups lie above the highlight
  EXPECT_TRUE(SystemPopups::Open().empty());
  Tap("Highlight/Tap");
  EXPECT_EQ(tapped, "second ");
  EXPECT_EQ(GoHome(), 1);
}

TEST_F(HubTest, ThePopupThatTakesItsTurnWhileTheHubSleepsGoesWithTheBackKey) {
  for (const char* title : {"First", "Second"}) Helpers::QueueBasicPopup(title, "");
  Settle();
  Screens::Open(StoreHub::UIKey, UILayerEnums::StorePopupLayer);
  Settle();
  SkyholmState::ReturnToSkyholmUI();
  EXPECT_TRUE(Settle() && Reads("Second"));
  Back();
  EXPECT_FALSE(Reads("Second"));
  EXPECT_EQ(GoHome(), 0);
}

TEST_F(HubTest, TheLookFindsWhatNobodyShouldSee) {
  const std::pair<const char*, const char*> cases[] = {
      {R"({"components": [{"class": "Label", "text": "[FF0000]Fine[-] [1]", "size": [300, 40]}]})", ""},
      {R"({"components": [{"class": "Label", "text": "A [shop_title]", "size": [300, 40]}]})",
       "a text is missing"},
      {R"({"components": [{"class": "Label", "text": "tf_okay"}]})", "an id"},
      {R"({"components": [{"class": "Label", "text": "{level}"}]})", "a placeholder"},
      {R"({"components": [{"class": "Label", "text": "Far too long", "size": [60, 24], "overflow": "Clamp"}]})",
       "the text is cut"},
      {R"({"components": [{"class": "Label", "text": "Far too long", "size": [60, 24]}]})",
       "the text has shrunk"},
      {R"({"position": [630, 0, 0], "components": [{"class": "Label", "text": "Beside"}]})", "the text runs"},
      {R"({"components": [{"class": "Sprite", "sprite": "panel", "size": [40, 40]}],
           "children": [{"components": [{"class": "Label", "text": "Wider"}]}]})",
       "the text spills"},
      {R"({"components": [{"class": "Label", "text": "One"}, {"class": "Label", "text": "Two"}]})",
       "two texts"},
      {R"({"components": [{"class": "Sprite", "sprite": "nope"}]})", "a sprite is missing"},
      {R"({"position": [0, -340, 0], "components": ["Widget", "UIButton"]})", "a button runs"},
  };
  for (const auto& [layout, flaw] : cases) {
    const auto screen = std::string(R"({"components": ["Panel"], "children": [)") + layout + "]}";
    const Ref<Object> shown = Object::Copy(*Layout::Read(Json::Parser::Parse(screen), "Test"),
                                           App().GetUIManager().GetOrCreateUIRootNode());
    shown->ResetLocalPlace();
    Pass(0.1f);
    const std::vector<std::string> flaws = Screen::Flaws();
    EXPECT_EQ(flaws.size(), *flaw ? 1u : 0u) << layout << testing::PrintToString(flaws);
    for (const std::string& found : flaws) EXPECT_TRUE(found.starts_with(flaw)) << found;
    Object::Destroy(shown);
  }
}

TEST_F(HubTest, AFingerScrollsToWhatItIsToTap) {
  const auto layout = R"({"use": "Prefabs/Gallery/Lists", "components": ["Panel"]})";
  const Ref<Object> page = Object::Copy(*Layout::Read(Json::Parser::Parse(layout), "Test"), &Screen::Root());
  App().GetUIManager().OffsetDepth(*page, UILayerEnums::DefaultPopupLayer);
  Settle();
  const Ref<Object> last = Screen::Named("List/Tallow").at(0);
  EXPECT_NE(Screen::Obstacle(*last), "");
  Tap("List/Tallow");
  EXPECT_EQ(Touch::Selected(), last);
}

TEST_F(HubTest, AParameterOfAnotherTypeSaysSo) {
  App().GetUIManager().Show(RoomUIController::UIKey, RoomUIController::RoomUIParam{"HeroesRoom"});
  Settle();
  constexpr EventName<int32_t> scored{"Scored"};
  EXPECT_FALSE(ObjectEvent("Scored").Read(scored));
  EXPECT_FALSE(ObjectEvent("Scored", 1.5f).Read(scored));
  EXPECT_FALSE(Parameter::Read<int32_t>(Json::Value::Object()));
  ASSERT_EQ(problems.size(), 2u);
  EXPECT_TRUE(
      problems[0].starts_with("Invalid data type RoomUIController::RoomUIParam passed to RoomUIController,"));
  EXPECT_EQ(problems[1], "Invalid data type float passed to CrossingsTest, which reads int");
  problems.clear();
}

}  // namespace
