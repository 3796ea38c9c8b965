// Touches anything at random, like somebody who does not know the game. Meanwhile the server sometimes
// refuses, is silent or restarts, the window changes its size, and time passes.
#include <numeric>
#include <random>

#include "game/battle/TurnBasedCombatState.h"
#include "game/cellar/ServerTime.h"
#include "game/ui/framework/tendrils/PopupManager.h"
#include "tests/game/battle/Fixtures.h"

namespace {

// To run it for longer: OSTREL_TOUCHES=20000 ./test 'Seeds/MonkeyTest*'
int32_t Touches() {
  const char* wished = std::getenv("OSTREL_TOUCHES");
  return wished ? std::atoi(wished) : 250;
}

// To use other seeds: OSTREL_MONKEYS=100-140
std::vector<uint32_t> Monkeys() {
  const char* wished = std::getenv("OSTREL_MONKEYS");
  uint32_t first = 1, last = 3;
  if (wished) std::sscanf(wished, "%u-%u", &first, &last);
  std::vector<uint32_t> seeds(last - first + 1);
  std::iota(seeds.begin(), seeds.end(), first);
  return seeds;
}

struct MonkeyTest : FightTest, testing::WithParamInterface<uint32_t> {
  MonkeyTest() : FightTest("rich") {}

  int32_t Dice(int32_t sides) { return static_cast<int32_t>(_chance() % static_cast<uint32_t>(sides)); }
  Vec2 Anywhere() {
    return {static_cast<float>(Dice(Graphics::Width())), static_cast<float>(Dice(Graphics::Height()))};
  }

  // The place of a random button that can be reached, or any place if there is none.
  Vec2 SomePlace() {
    std::vector<Ref<Object>> places;
    for (const Ref<Button>& button : World::FindAll<Button>()) places.push_back(&button->Owner());
    for (int32_t tries = 0; tries < 8 && !places.empty(); ++tries) {
      const Ref<Object> place = places[Dice(std::ssize(places))];
      if (Screen::Obstacle(*place).empty()) return Screen::PixelOf(*place);
    }
    return Anywhere();
  }

  void Touch(Vec2 pixel) {
    ledger.OnTap(pixel);
    Input::Tap(pixel);
  }

  void TouchSomething() {
    const int32_t dice = Dice(22);
    _last = dice;
    if (dice < 13) {
      Touch(SomePlace());
    } else if (dice < 15) {
      Touch(Anywhere());
    } else if (dice < 16) {
      Drag(Anywhere(), static_cast<float>(Dice(600) - 300));
    } else if (dice < 17) {
      const Vec2 pixel = SomePlace();
      ledger.OnTap(pixel);
      Input::Add({InputEvent::Kind::FingerDown, 0, pixel});
      Pass(1);
      Input::Add({InputEvent::Kind::FingerUp, 0, pixel});
    } else if (dice < 19) {
      Input::Press(Key::Escape);
    } else if (dice < 20) {
      Input::Type("Kettle");
      Input::Press(Dice(2) ? Key::Enter : Key::Tab);
      Touch(SomePlace());
    } else if (dice < 21) {
      Fumble();
    } else {
      const int32_t change = Dice(3);
      change == 0 ? PullAtTheWindow() : change == 1 ? ChangeTheServersMood() : LetTimePass();
    }
    Wait();
    if (SkyholmUIController::ShowingAndroidQuitDialog()) SkyholmUIController::CancelQuitDialog();
  }

  // Touches with the mouse and two fingers at once. Each of them slips or swipes.
  void Fumble() {
    using Kind = InputEvent::Kind;
    for (const int32_t finger : {Finger::Mouse, 0, 1}) {
      const Vec2 from = SomePlace(), to = Dice(2) ? Anywhere() : from + Vec2(Dice(30) - 15, Dice(30) - 15);
      ledger.OnTap(from);
      Input::Add({Kind::FingerDown, finger, from});
      if (Dice(2)) Step(0.02f);
      Input::Add({finger == Finger::Mouse ? Kind::MouseMove : Kind::FingerMove, finger, to});
      if (Dice(2)) Input::Add({Kind::FingerUp, finger, to});
    }
    for (const int32_t finger : {1, Finger::Mouse, 0}) Input::Add({Kind::FingerUp, finger, Anywhere()});
  }

  // Mostly as short as an impatient player would wait: up to 8 frames.
  void Wait() {
    if (Dice(4) == 0) return Pass(0.1f * static_cast<float>(Dice(12)));
    for (int32_t frames = Dice(9); frames > 0; --frames) Step(0.02f);
  }

  // Resizes the window, in a few steps or at once.
  void PullAtTheWindow() {
    const int32_t width = 600 + Dice(1400), height = 500 + Dice(600);
    for (int32_t steps = 1 + Dice(8); steps > 0; --steps) {
      Graphics::SetSize(Graphics::Width() + (width - Graphics::Width()) / steps,
                        Graphics::Height() + (height - Graphics::Height()) / steps);
      Step(0.02f);
    }
  }

  void ChangeTheServersMood() {
    constexpr const char* actions[] = {"",
                                       "PurchaseProduct",
                                       "RankUp",
                                       "UpdateSuperteams",
                                       "UpgradeMove",
                                       "StartPvEBattle",
                                       "CollectMission"};
    server.Refuse(actions[Dice(std::size(actions))]);
    if (Dice(4) == 0) server.Restart();
    server.SetSilent(Dice(3) == 0);
    if (!server.IsSilent()) return;
    for (int32_t i = 0; i < 4; ++i) Touch(SomePlace()), Pass(0.3f);
    server.SetSilent(false);
  }

  // Goes on to the next hour or day, or minimizes the game for a while.
  void LetTimePass() {
    constexpr int64_t hour = 3600;
    switch (Dice(4)) {
      case 0:
        return PutAway(90);
      case 1:
        return PutAway(180);
      case 2:
        return ComeTo((ServerTime::Now / hour + 1) * hour);
      default:
        return ComeTo(Moment::EndOfDay());
    }
  }

  void ComeHome() {
    server.Refuse("");
    Await("an end of the waiting", [this] { return Settle(); });
    if (!State().starts_with("Skyholm")) {
      while (State() == TurnBasedCombatState::StateKey && App().GetPopupManager().IsDisplayingPopup()) Back();
      if (State() == TurnBasedCombatState::StateKey) Lose();
      ReturnToHub();
    }
    GoHome();
  }

 private:
  std::mt19937 _chance{GetParam()};
  int32_t _last = 0;
};

TEST_P(MonkeyTest, FromWhereverItStopsTheWayLeadsHome) {
  constexpr int32_t trip = 50;
  for (int32_t touches = 0; touches < Touches(); touches += trip) {
    for (int32_t i = 0; i < trip && problems.empty(); ++i) TouchSomething();
    SCOPED_TRACE("after " + std::to_string(touches + trip) + " touches");
    if (!problems.empty()) {
      KeepPicture("monkey");
      FAIL() << testing::PrintToString(Screen::Texts());
    }
    ComeHome();
  }
}

INSTANTIATE_TEST_SUITE_P(Seeds, MonkeyTest, testing::ValuesIn(Monkeys()));

}  // namespace
