#include "tests/game/hub/Fixtures.h"

#include "engine/toolkit/ScrollView.h"
#include "engine/toolkit/Touch.h"
#include "game/assets/AssetManager.h"
#include "game/inbox/gifts/LoginBonusesContentHub.h"
#include "game/profile/LoginRewardManager.h"
#include "game/system/loading/LoadingScreenUC.h"
#include "game/tutorial/cutscenes/CutsceneManager.h"
#include "game/ui/framework/InputBlocker.h"
#include "game/ui/framework/tendrils/PopupManager.h"

namespace {

constexpr float frame = 0.02f;

// Scrolls all lists around the object until it is visible.
void ScrollTo(const Object& object) {
  for (Ref<Object> above = object.Parent(); above; above = above->Parent()) {
    if (const Ref<ScrollView> view = above->Get<ScrollView>()) view->Reveal(object);
  }
}

bool ShowsPopup(const PopupManager& popups) {
  return popups.IsDisplayingPopup() || popups.IsShowingGlobalPopup();
}

}  // namespace

HubTest::HubTest(const std::string& player, const std::string& changes) : ServedBootTest(player, changes) {
  Touch::Reset();
}

void HubTest::SetUp() {
  Boot();
  ASSERT_TRUE(Until(IsInHub));
}

bool HubTest::IsAtRest() {
  if (!IsBooted()) return false;
  UIManager& ui = App().GetUIManager();
  return !App().IsBusyConnecting() && !ui.QueueIsBusy() && !ui.GetFlowManager().Executing();
}

// --- what is on the screen

bool HubTest::Says(const std::string& text) {
  const bool says = Until([&] { return LabelThatSays(text) != nullptr; });
  if (!says) {
    std::cout << "Nothing says \"" << text << "\", but:";
    for (const std::string& other : Screen::Texts()) std::cout << " | " << other;
    std::cout << std::endl;
  }
  return says;
}

// --- time

void HubTest::Step(float seconds) {
  ServedBootTest::Step(seconds);
  ledger.Watch();
}

void HubTest::Pass(float seconds) {
  for (float time = 0; time < seconds; time += frame) Step(frame);
}

bool HubTest::Settle() {
  // In frames. By then, screens have moved into place, and the next tap does not count as a double click.
  constexpr int32_t moment = 25;
  int32_t quiet = 0;
  const bool settled = Until([&] {
    const bool rests = IsAtRest() && App().IsInDeepestPhase() && !WebRequest::AnyUnderWay() &&
                       !App().GetAssetManager().Downloading() &&
                       !App().GetLoadingScreenController().IsShowingLoadingScreen();
    quiet = rests || server.IsSilent() ? quiet + 1 : 0;
    return quiet > moment;
  });
  for (const std::string& complaint : ledger.Check()) problems.push_back(complaint);
  return settled;
}

// --- touch

Vec2 HubTest::Reach(const std::string& name) {
  Vec2 pixel(-1);
  std::string obstacle;
  int32_t frames = 0;
  const bool reached = Until([&] {
    const std::vector<Ref<Object>> named = Screen::Named(name);
    const auto free = std::ranges::find(named, "", [](const auto& one) { return Screen::Obstacle(*one); });
    obstacle = named.empty() ? "nothing of that name is on" : Screen::Obstacle(*named.back());
    if (free == named.end() && !named.empty() && ++frames % 25 == 0) ScrollTo(*named.front());
    if (free == named.end()) return false;
    obstacle = "it does not stand still";
    const Vec2 before = std::exchange(pixel, Screen::PixelOf(**free));
    return glm::length(pixel - before) < 2;
  });
  if (!reached) throw std::runtime_error("No finger gets to \"" + name + "\": " + obstacle);
  return pixel;
}

void HubTest::TapAt(Vec2 pixel, int32_t times) {
  ledger.OnTap(pixel);
  for (int32_t i = 0; i < times; ++i) Input::Tap(pixel);
  for (int32_t i = 0; i < 2 * times; ++i) Step(frame);
}

void HubTest::Tap(const std::string& name) {
  TapAt(Reach(name));
  Settle();
}

void HubTest::TapOnRoom(const std::string& roomName) {
  Input::Tap(PixelOf(roomName));
  Pass(0.1f);
}

void HubTest::Drag(Vec2 from, float pixels) {
  constexpr int steps = 20;
  Input::Add({InputEvent::Kind::FingerDown, 0, from});
  for (int step = 0; step < steps; ++step) {
    Step(frame);
    Input::Add({InputEvent::Kind::FingerMove, 0, from += Vec2(pixels / steps, 0)});
  }
  Step(frame);
  Input::Add({InputEvent::Kind::FingerUp, 0, from});
  Pass(2);
}

void HubTest::Push(PadButton button) {
  for (const InputEvent::Kind kind : {InputEvent::Kind::PadDown, InputEvent::Kind::PadUp}) {
    Input::Add({kind, static_cast<int32_t>(button)});
    Pass(0.06f);
  }
}

void HubTest::Back() {
  Input::Press(Key::Escape);
  Pass(0.5f);
}

void HubTest::MeetWhoArrives() {
  const CutsceneManager& scenes = App().GetCutsceneManager();
  EXPECT_TRUE(Until([&] { return scenes.CurrentCutscene() != nullptr; })) << "nobody arrives";
  for (int32_t taps = 0; scenes.CurrentCutscene() && taps < 20; ++taps) {
    Input::Tap({640, 300});
    Pass(0.4f);
  }
}

// Takes the daily gift if it is offered, because its screen does not close before that.
void HubTest::TakeTodaysGift() {
  if (!LoginBonusesContentHub::HasGift()) return;
  const int32_t taken = App().GetLoginRewardManager().TimesCollectedThisMonth();
  const std::string today = "Day" + std::to_string(taken + 1);
  const std::vector<Ref<Object>> gift = Screen::Named(today);
  if (!gift.empty() && Screen::Obstacle(*gift.front()).empty()) Tap(today);  // otherwise a pop-up covers it
}

int32_t HubTest::GoHome() {
  constexpr int32_t patience = 12;
  const auto isHome = [] {
    return Hub() && Hud() && !ShowsPopup(App().GetPopupManager()) &&
           Screen::Obstacle(Hud()->optionsButton->Owner()).empty();
  };
  int32_t presses = 0;
  for (; Settle() && !isHome() && presses < patience; ++presses) {
    TakeTodaysGift();
    Back();
  }
  if (!IsAtRest() || !isHome()) {
    throw std::runtime_error(std::string(IsAtRest() ? "The back key does not lead home" : "The game hangs") +
                             "; the screen says " + testing::PrintToString(Screen::Texts()));
  }
  EXPECT_EQ(World::FindAll<SkyholmUIController>().size(), 1u) << "the hub's screen lies over itself";
  EXPECT_EQ(InputBlocker::Count(), 0) << "somebody still blocks the taps";
  EXPECT_FALSE(App().GetUIManager().GetInputDispatcher().IsBlocked()) << "somebody still blocks the back key";
  return presses;
}

// --- what is on the screen

bool HubTest::Reads(const std::string& part) {
  return std::ranges::any_of(Screen::Texts(),
                             [&](const std::string& text) { return text.find(part) != text.npos; });
}
