#include "game/shell/BaseApp.h"

#include "engine/content/FileSet.h"
#include "engine/content/Resources.h"

#include "tests/game/app/TestApp.h"

namespace {

std::string said;
std::function<Phase::PhaseResponse()> answer;

template <char Name>
class TestPhase : public Phase {
 public:
  void Setup(BaseApp&) override { said += std::string("+") + Name; }
  void Teardown(BaseApp&) override { said += std::string("-") + Name; }
  PhaseResponse Update(BaseApp&) override {
    said += Name;
    return answer ? answer() : PhaseResponse::Normal;
  }
};
class PhaseA final : public TestPhase<'A'> {};
class PhaseB final : public TestPhase<'B'> {};
class PhaseC final : public TestPhase<'C'> {};
const Json::Registered<PhaseA> a;
const Json::Registered<PhaseB> b;
const Json::Registered<PhaseC> c;

class BaseAppTest : public WorldTest {
 protected:
  BaseAppTest() {
    app.Setup();
    said = "";
    answer = nullptr;
  }
  std::string Update(int frames = 1, float seconds = 0.1f) {
    for (int i = 0; i < frames; ++i) {
      Clock::Advance(seconds);
      app.Update();
    }
    return std::exchange(said, "");
  }
  // Starts the application with this list of phases, read from a file.
  void Begin(const std::string& list) {
    WriteFile(folder.Path() + "/Resources/Data/GamePhases.json", list);
    Resources::SetPackage(folder.Path());
    app.LoadPhaseList("Data/GamePhases");
    app.PushPhase(std::make_unique<PhaseA>());
  }

  TemporaryFolder folder;
  TestApp app;
};

const auto finished = [] { return Phase::PhaseResponse::Finished; };
const auto aborted = [] { return Phase::PhaseResponse::Abort; };

TEST_F(BaseAppTest, AFinishedPhaseStaysBelowTheNextOne) {
  Begin(R"(["PhaseA", "PhaseB", "PhaseC"])");
  EXPECT_EQ(Update(), "+AA");
  answer = finished;
  EXPECT_EQ(Update(2), "A+BB+C");
  EXPECT_TRUE(app.IsInDeepestPhase());

  answer = nullptr;
  app.PopToPhase<PhaseA>();
  EXPECT_EQ(Update(), "-C-BA");
  answer = finished;
  EXPECT_EQ(Update(), "A+B") << "what follows runs anew";
  app.PopToPhase<PhaseC>();
  EXPECT_EQ(Update(), "-B-A");
}

TEST_F(BaseAppTest, AnAbortStopsAllPhasesUntilTheRestart) {
  Begin(R"(["PhaseA", "PhaseB"])");
  answer = finished;
  Update();
  answer = aborted;
  EXPECT_EQ(Update(3), "B-B");
  EXPECT_EQ(app.said, "failed ");

  app.Relaunch();
  EXPECT_TRUE(app.AppNeedsRestart());
  EXPECT_EQ(Update(), "-A");
  EXPECT_FALSE(app.AppNeedsRestart());
  answer = nullptr;
  app.PushPhase(std::make_unique<PhaseC>());
  EXPECT_EQ(Update(), "+CC");
}

TEST_F(BaseAppTest, APhaseThatThrowsIsAskedAgain) {
  Begin(R"(["PhaseA", "PhaseOfNobody"])");
  answer = []() -> Phase::PhaseResponse { throw std::runtime_error("no"); };
  EXPECT_EQ(Update(2), "+AAA");
  EXPECT_EQ(problems, std::vector<std::string>(
                          {"Exception thrown by active phase.Update(): PhaseA", "std::runtime_error: no",
                           "Exception thrown by active phase.Update(): PhaseA", "std::runtime_error: no"}));
  problems.clear();
  answer = finished;
  Update();
  EXPECT_EQ(problems.at(1), "std::runtime_error: There is no boot phase PhaseOfNobody");
}

TEST_F(BaseAppTest, APhaseMayBePoppedInsideItsUpdate) {
  Begin(R"(["PhaseA", "PhaseB"])");
  answer = [this] {
    app.PopAllPhases();
    app.PushPhase(std::make_unique<PhaseC>());
    return Phase::PhaseResponse::Finished;
  };
  EXPECT_EQ(Update(), "+AA-A+C") << "what it answers counts no more";
}

TEST_F(BaseAppTest, AMissingPhaseListIsFatal) {
  EXPECT_THROW(app.LoadPhaseList("Data/Nothing"), std::runtime_error);
  EXPECT_EQ(problems.at(0), "Unable to load text asset file [Data/Nothing] from resources");
}

TEST_F(BaseAppTest, TimerTasksCountScaledSeconds) {
  const auto say = [](const char* what) { return Action<>([what] { said += what; }); };
  app.AddTask(say("once "), 0, false);
  app.AddTask(say("always "), 0, true);
  app.AddTask(say("second "), 1, true);
  EXPECT_EQ(Update(), "once always ");
  EXPECT_EQ(Update(1, 1.5f), "always second ");
  EXPECT_EQ(Update(1, 0.8f), "always ") << "the time beyond is not carried over";
  Clock::SetTimeScale(0);
  EXPECT_EQ(Update(1, 5), "always ");
}

TEST_F(BaseAppTest, TimerTasksAreCancelledByIdOrAction) {
  int32_t own = 0;
  own = app.AddTask([&] { said += app.CancelTask(own) ? "a" : "?"; }, 0, true);
  const Action<> same([] { said += "b"; });
  app.AddTask(same, 0, true);
  app.AddTask(same, 0, true);
  EXPECT_TRUE(app.CancelTask(same));
  EXPECT_EQ(Update(), "ab") << "only the first of the same action is cancelled";
  EXPECT_FALSE(app.CancelTask(own));
  EXPECT_EQ(Update(), "b");
}

TEST_F(BaseAppTest, ATaskThatThrowsEndsOneFrameOnly) {
  app.AddTask([] { throw std::runtime_error("no"); }, 0, false);
  app.AddTask([] { said += "next"; }, 0, false);
  EXPECT_THROW(Update(), std::runtime_error);
  EXPECT_EQ(Update(2), "next");
}

TEST_F(BaseAppTest, ATaskMayDropAllTasksAndAddOthers) {
  const Action<> add([this] {
    said += "x";
    app.CancelAllTasks();
    app.AddTask([] { said += "y"; }, 0, false);
  });
  for (int i = 0; i < 3; ++i) app.AddTask(add, 0, false);
  EXPECT_EQ(Update(), "x");
  EXPECT_EQ(Update(2), "y");
}

}  // namespace
