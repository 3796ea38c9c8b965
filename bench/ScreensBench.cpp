// All large screens, opened by taps from the hub, for a player who has nearly everything. The time is that of
// a frame while nobody touches anything. "scrolls" is the time of a frame while the longest list moves, and
// "opens" is the longest frame from the last tap until the screen is there. All are processor times, in
// milliseconds, without the driver's work. Run this from the root of the repository:
//
//   tools/build normal benchmarks && out/normal/benchmarks --benchmark_filter=Screen
#include <benchmark/benchmark.h>

#include <fstream>

#include "engine/drawing/Graphics.h"
#include "engine/toolkit/ScrollView.h"
#include "game/battle/TurnBasedCombatState.h"
#include "game/combat/view/camera/CombatCamera.h"
#include "tests/game/battle/Fixtures.h"
#include "tests/game/hub/FrameTimes.h"
#include "tests/server/ServerTalk.h"

namespace {

constexpr int32_t restingFrames = 100;

// Names for HubTest::Tap. A name with a question mark is tapped only if it is there. "<" and ">" turn to the
// ends of the hub, "Home" presses the back key until the hub is there, and "Fight" waits for the battle.
struct Way {
  const char* screen;
  std::vector<std::string> taps;
};

const Way ways[] = {
    {"Hub", {}},
    {"Library", {"Heroes"}},
    {"Hero", {"Heroes", "View/Heroes/brannoch"}},
    {"HeroLearns", {"Heroes", "View/Heroes/brannoch", "Level/Open"}},
    {"HeroFigures", {"Heroes", "View/Heroes/brannoch", "Power"}},
    {"HeroStory", {"Heroes", "View/Heroes/brannoch", "Bio"}},
    {"Gear", {"Heroes", "View/Heroes/brannoch", "Gear/gear_mail"}},
    {"Materials", {"Heroes", "View/Heroes/brannoch", "Gear/gear_mail", "Material1/material_metal"}},
    {"Skills", {"Heroes", "View/Heroes/brannoch", "Abilities/heroability2"}},
    {"Teams", {"Teams"}},
    {"Store", {"Store"}},
    {"StorePacks", {"Store", "Tabs/Packs/Unselected Background"}},
    {"StoreSocial", {"Store", "Tabs/Social/Unselected Background"}},
    {"StorePack", {"Store", "Tabs/Packs/Unselected Background", "offer_market/Input Dispatcher"}},
    {"Inbox", {"Inbox"}},
    {"InboxNews", {"Inbox", "Tabs/News"}},
    {"InboxBonuses", {"Inbox", "Tabs/Bonuses"}},
    {"Missions", {"Missions", "Frame/Continue?"}},
    {"MissionsStory", {"Missions", "Frame/Continue?", "Tabs/Story"}},
    {"MissionsAchievements", {"Missions", "Frame/Continue?", "Tabs/Achievements"}},
    {"AllianceSearch", {"Alliance"}},
    {"AllianceMembers", {"Alliance", "Entries/Join?", "Home", "Alliance", "Tabs/Members"}},
    {"AllianceRanking", {"Alliance", "Entries/Join?", "Home", "Alliance", "Missions", "Tabs/Ranking"}},
    {"Chat", {"Chat"}},
    {"Options", {"AnchorTopRight"}},
    {"Credits", {"AnchorTopRight", "Buttons/Credits"}},
    {"Events", {"Events"}},
    {"Map", {"Ship"}},
    {"Versus", {"Ship", "FightButton"}},
    {"Battle", {"Ship", "FightButton", "Costbutton", "Fight"}},
    {"Tournaments", {"<", "Arena"}},
    {"Arena", {"<", "Arena", "Card-00000/PvP", "Frame/Close?"}},
    {"ArenaTop", {"<", "Arena", "Card-00000/PvP", "Frame/Close?", "Tabs/Top"}},
    {"Survival", {">", "Table"}},
    {"Wheel", {"Wheel"}},
};

class Visit : public FightTest, ServerTalk {
 public:
  Visit()
      : FightTest("rich",
                  R"({"Level": 60, "Heroes": 12, "Rank": 5, "HeroLevel": 40, "Won": 20, "Name": "Ada"})") {
    if (!Graphics::Open({})) throw std::runtime_error("there is nothing to draw with");
    SetUp();
    GoHome();
    FillTheChat();
    frames.Forget();
  }
  void TestBody() override {}

  void Go(const std::vector<std::string>& taps) {
    for (const std::string& tap : taps) {
      if (tap == "<") Drag({300, 300}, 700);
      if (tap == ">") Drag({1200, 560}, -1100);
      if (tap == "Home") GoHome();
      if (tap == "Fight") AwaitBattle();
      if (tap == "<" || tap == ">" || tap == "Home" || tap == "Fight") continue;
      const bool isOptional = tap.ends_with('?');
      const std::string name = tap.substr(0, tap.size() - (isOptional ? 1 : 0));
      if (isOptional && Screen::Named(name).empty()) continue;
      Reach(name);
      if (!isOptional) frames.Forget();
      Tap(name);
    }
    Pass(1);
    opens = frames.Longest();
  }
  double Rest() {
    Step(1 / 60.0f);
    return frames.Last();
  }
  // Scrolls to the end of the longest list and back; 0 if there is none.
  double Scroll() {
    Ref<ScrollView> longest;
    for (const Ref<ScrollView>& view : World::FindAll<ScrollView>()) {
      const auto length = [](ScrollView& one) { return glm::length(one.ContentBounds().Size()); };
      if ((view->ShouldMoveVertically() || view->ShouldMoveHorizontally()) &&
          (!longest || length(*view) > length(*longest)))
        longest = view;
    }
    if (!longest) return 0;
    frames.Forget();
    for (const float direction : {-1.0f, 1.0f}) {
      for (int32_t frame = 0; frame < restingFrames; ++frame) {
        if (frame % 5 == 0) longest->Scroll(direction * 10);
        Step(1 / 60.0f);
      }
    }
    return frames.Usual();
  }

  // Moves the view to and fro with a finger that stays down. In a battle, this moves the camera directly.
  void MoveView() {
    const auto way = static_cast<float>(std::sin(played * 2));
    if (State() == TurnBasedCombatState::StateKey)
      return World::FindFirst<CombatCamera>()->SetTargetPositionOffset({way, 0, 0});
    const auto kind =
        std::exchange(_isDragging, true) ? InputEvent::Kind::FingerMove : InputEvent::Kind::FingerDown;
    Input::Add({kind, 0, {640 + way * 400, 300}});
  }

  // Leaves a battle by winning it.
  void ComeHome() {
    if (State() == TurnBasedCombatState::StateKey) Win();
    if (!Hub()) ReturnToHub();
    GoHome();
  }

  FrameTimes frames;
  double opens = 0;
  double played = 0;  // seconds
  bool drawsRarely = false;

 private:
  std::string ServerUrl() const override { return server.Url(); }
  void FillTheChat() {
    const Session other = LogIn("another device");
    const std::string room = R"("channelId": "Global_English_0")";
    Do(other, "ChatController/Subscribe", room);
    for (int32_t line = 0; line < 100; ++line) {
      Do(other, "ChatController/Send",
         room +
             R"(, "lastSeenIndex": 0, "message": "Has anybody seen the ferry? It left without me again, the )" +
             std::to_string(line) + R"(th time this week.")");
    }
  }
  void Step(float seconds) override {
    if (WebRequest::AnyUnderWay()) WebRequest::Await(0.01f);
    played += seconds;
    if (drawsRarely)
      Clock::FrameNumber() % 25 == 0 ? static_cast<void>(Graphics::Open({})) : Graphics::Rest();
    frames.Run(seconds);
  }

  bool _isDragging = false;
};

void Measure(benchmark::State& state, const Way& way) {
  try {
    Visit visit;
    visit.Go(way.taps);
    for (auto _ : state) state.SetIterationTime(visit.Rest() / 1000);
    state.counters["scrolls"] = visit.Scroll();
    state.counters["opens"] = visit.opens;
  } catch (const std::exception& exception) {
    state.SkipWithError(exception.what());
  }
}

// Whole frames, including all drawing by the software driver, for machines without a graphics card. "CPU"
// counts all threads; "first" counts only the one that places what is drawn.
void Drawn(benchmark::State& state, const char* screen, bool isMoving) {
  Visit visit;
  visit.Go(std::ranges::find(ways, std::string_view(screen), &Way::screen)->taps);
  visit.frames.Forget();
  for (auto _ : state) {
    if (isMoving) visit.MoveView();
    visit.Rest();
    Graphics::Read(0, 0, 0, 1, 1);  // returns when the picture is finished
  }
  state.counters["first"] = visit.frames.Usual();
}
// An hour of a player who visits all screens again and again, and fights in between. Only some of the frames
// are drawn, but everything is loaded.
void AnHour(benchmark::State& state) {
  Visit visit;
  visit.drawsRarely = true;
  const auto resident = [] {
    int64_t all = 0, used = 0;
    std::ifstream("/proc/self/statm") >> all >> used;
    return static_cast<double>(used * sysconf(_SC_PAGESIZE)) / 1e6;
  };
  for (auto _ : state) {
    for (const Way& way : ways) {
      try {
        visit.Go(way.taps);
        visit.Scroll();
      } catch (const std::exception& exception) {
        state.SetLabel(way.screen + std::string(": ") + exception.what());
      }
      visit.ComeHome();
    }
    std::fprintf(stderr, "%.0f seconds: %.0f MB, of them allocated %.1f\n", visit.played, resident(),
                 static_cast<double>(Device::AllocatedMemory()) / 1e6);
  }
}

const bool registered = [] {
  for (const Way& way : ways) {
    benchmark::RegisterBenchmark((std::string("Screen/") + way.screen).c_str(),
                                 [&way](benchmark::State& state) { Measure(state, way); })
        ->Unit(benchmark::kMillisecond)
        ->UseManualTime()
        ->Iterations(restingFrames);
  }
  return true;
}();

}  // namespace

void RegisterDrawn() {
  for (const char* screen : {"Hub", "Map", "Battle"}) {
    for (const bool isMoving : {false, true}) {
      const std::string name = std::string("Drawn/") + screen + (isMoving ? "/moving" : "");
      benchmark::RegisterBenchmark(name.c_str(), Drawn, screen, isMoving)
          ->Unit(benchmark::kMillisecond)
          ->Iterations(300)
          ->MeasureProcessCPUTime()
          ->UseRealTime();
    }
  }
  benchmark::RegisterBenchmark("AnHour", AnHour)->Unit(benchmark::kSecond)->Iterations(10);
}
