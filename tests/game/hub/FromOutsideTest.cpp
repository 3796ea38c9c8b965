#include <SDL.h>

#include "game/campaign/MapFrameUIController.h"
#include "game/hub/SkyholmDoor.h"
#include "game/store/StoreHub.h"
#include "game/ui/framework/flow/OutsideLink.h"
#include "tests/game/battle/Fixtures.h"

namespace {

const OutsideLink::Screen linked(RoomUIController::UIKey);
const SkyholmDoor table(
    "table", SkyholmDoor::AlsoByLink, [](const URLHandler::Arguments&) { return "SurvivalModeRoom"; },
    [](const URLHandler::Arguments&) { StoreHub::Show(""); });

struct ClosedSignpostTest : HubTest {
  ClosedSignpostTest() : HubTest("new", R"({"Level": 1, "UnlockedRooms": ["CampaignRoom"]})") {}
};

TEST_F(ClosedSignpostTest, ItsButtonOpensNoSoonerThanItself) {
  Tap("Events/Icon");
  EXPECT_TRUE(Says("The signpost opens at level 2."));
}

struct ReadyRoomsTest : HubTest {
  ReadyRoomsTest() : HubTest("new", R"({"Level": 5, "UnlockedRooms": ["CampaignRoom"]})") {}
};

TEST_F(ReadyRoomsTest, WhoComesByAnotherWayFindsNoLockAfterwards) {
  for (const auto& [door, room] :
       {std::pair("wheel", "DailySpinRoom"), {"events", "LiveEventsRoom"}, {"arena", "MapTerminalRoom"}}) {
    SCOPED_TRACE(door);
    EXPECT_FALSE(Hub()->GetRoom(room)->IsActivated());
    Input::AddLink(std::string("vorsk://skyholm?room=") + door);
    Settle();
    GoHome();
    EXPECT_TRUE(Hub()->GetRoom(room)->IsActivated());
    KeepPicture(std::string("opened-by-link-") + door);
  }
}

TEST_F(HubTest, ALinkShowsAListedScreenAndDoesNothingElse) {
  for (const char* link :
       {"ui://gobackby?n=1", "UI://gobackto?uikey=x&uirollback=destructive", "ui://show?uikey=textscroll",
        "ui://show?uikey=room.ui&uiflags=NoBackKey", "ui://show??uiflags=NoBackKey&uikey=room.ui",
        "ui://show?uikey=room.ui&uilayer=ErrorLayer", "ui://show?uikey=room.ui&uirollback=destructive",
        "ui://show?uikey=textscroll#&uikey=room.ui", "ui:xxshow?a=://gobackby?n=1", "nonsense", "vorsk://"}) {
    Input::AddLink(link);
    Settle();
    ASSERT_TRUE(IsInHub()) << link;
  }
  AppProxy::Instance()->Owner().Send("HandleOpenURL", std::string("ui://show?uikey=room.ui"));
  EXPECT_TRUE(Until(IsInRoom));
  Input::AddLink("ui://show?uikey=room.ui");
  Settle();
  EXPECT_EQ(GoHome(), 1) << "it has opened twice";
}

TEST_F(HubTest, TheLastLinkOfTheBootWaitsForTheHub) {
  App().Relaunch();
  Input::AddLink("vorsk://skyholm?room=store");
  Input::AddLink("ui://show?uikey=room.ui&uitransition=FadeOutInViaBlack");
  EXPECT_TRUE(Until(IsInRoom));
  EXPECT_EQ(GoHome(), 1);
}

TEST_F(HubTest, ALinkOpensNoRoomBeforeItsLevel) {
  for (const char* door : {"events&subtype=CharacterEvent", "table"}) {
    Input::AddLink(std::string("vorsk://skyholm?room=") + door);
    EXPECT_TRUE(Says("Still closed")) << door;
    GoHome();
  }
}

struct RichTest : HubTest {
  RichTest() : HubTest("new", R"({"Level": 12, "Currencies": {"HeroPoints": 5000}})") {}
};

TEST_F(RichTest, ALinkOpensNoRoomWithoutItsPrice) {
  Input::AddLink("vorsk://skyholm?room=events&subtype=LegendaryEvent");
  EXPECT_TRUE(Says("The hall of legends opens at level 11. The price: 2,000 gold."));
  EXPECT_FALSE(Hub()->GetRoom("LegendaryEventsRoom")->IsActivated());
}

TEST_F(FightTest, ALinkOpenedInABattleWaitsForTheHub) {
  EnterBattle("battle_1_1");
  Input::AddLink("vorsk://focuson?zone=map&id=proto_map_campaign1_chapter1_normal");
  Settle();
  Lose();
  ReturnToHub();
  EXPECT_TRUE(Until([] { return World::FindFirst<MapFrameUIController>() != nullptr; }));

  GoHome();
  StartBattle("battle_1_1");
  Await("the way there", [] { return App().GetNextTransition().has_value(); });
  Input::AddLink("ui://show?uikey=room.ui");
  AwaitBattle();
  Lose();
  Pass(8);
  Input::Press(Key::Escape);
  EXPECT_TRUE(Until(Hub));  // now on the way to the map
  Input::AddLink("vorsk://skyholm?room=store");
  EXPECT_TRUE(Until([] { return World::FindFirst<StoreHub>() != nullptr; }));
}

struct Sleeper final : Component {
  static void Describe(Type<Sleeper>& type) { type.Base<Component>(); }
  void OnPaused(bool paused) override { heard += paused ? "paused " : "resumed "; }
  std::string heard;
};

TEST_F(WorldTest, AMinimizedWindowPausesAndALostFocusDoesNot) {
  ASSERT_TRUE(Graphics::Open({}));
  const Sleeper& sleeper = Object::Create()->Add<Sleeper>();
  SDL_Window* hidden = SDL_CreateWindow("", 0, 0, 9, 9, SDL_WINDOW_HIDDEN);
  const auto tell = [](std::initializer_list<SDL_WindowEventID> kinds, uint32_t window = 0) {
    for (const SDL_WindowEventID kind : kinds) {
      SDL_Event event{
          .window = {.type = SDL_WINDOWEVENT, .windowID = window, .event = static_cast<uint8_t>(kind)}};
      SDL_PushEvent(&event);
    }
  };
  Input::Add({.kind = InputEvent::Kind::FingerDown, .id = Finger::Mouse, .position = Vec2(9)});
  Input::Update();
  tell({SDL_WINDOWEVENT_FOCUS_LOST, SDL_WINDOWEVENT_RESTORED});
  for (int i = 0; i < 2; ++i) Input::Update();
  EXPECT_TRUE(Input::MouseButtons().empty()) << "another window hears of the release";
  Input::Add({.kind = InputEvent::Kind::FingerDown, .id = Finger::Mouse, .position = Vec2(9)});
  Input::Update();
  tell({SDL_WINDOWEVENT_MINIMIZED});
  tell({SDL_WINDOWEVENT_MAXIMIZED}, SDL_GetWindowID(hidden));  // GNOME sends this
  Input::Update();
  SDL_DestroyWindow(hidden);
  EXPECT_EQ(sleeper.heard, "paused ");
  EXPECT_EQ(Input::MousePosition(), Vec2(-1)) << "what it held would be clicked";
  tell({SDL_WINDOWEVENT_RESTORED});
  Input::WaitWhileMinimized();
  EXPECT_EQ(sleeper.heard, "paused resumed ");
  Input::Update();
  EXPECT_TRUE(Input::MouseButtons().empty()) << "whoever let go there told nobody";
}

TEST_F(WorldTest, AShortcutIsTheSameOnEveryKeyboard) {
  SDL_version sdl;
  SDL_GetVersion(&sdl);
  if (sdl.patch >= 50) GTEST_SKIP() << "an SDL 2 that is built upon SDL 3 takes no letters from a program";
  ASSERT_TRUE(Graphics::Open({}));
  const auto strike = [](uint16_t modifiers) {
    SDL_Event key{.key = {.type = SDL_KEYDOWN, .keysym = {SDL_SCANCODE_V, U'อ', modifiers, 0}}};
    SDL_Event letter{.text = {.type = SDL_TEXTINPUT, .text = "อ"}};
    SDL_PushEvent(&key);
    SDL_PushEvent(&letter);
    Input::Update();
  };
  strike(KMOD_LCTRL);
  EXPECT_TRUE(Input::Struck(Key::V));
  EXPECT_EQ(Input::Typed(), "");
  strike(0);
  EXPECT_EQ(Input::Typed(), "อ");
}

}  // namespace
