#include "engine/objects/Routine.h"

#include "tests/engine/Fixtures.h"

namespace {

class Runner : public Component {
 public:
  static void Describe(Type<Runner>& type) { type.Base<Component>(); }

  // Records when it is destroyed.
  struct Guard {
    Runner* runner;
    ~Guard() { runner->Say("clean"); }
  };

  void Say(const std::string& what) { said += what + " "; }

  Routine Waits() {
    Say("begin");
    co_await NextFrame();
    Say("next");
    co_await EndOfFrame();
    Say("end");
    co_await Seconds(0.25f);
    Say("later");
  }

  Routine Child(std::string name) {
    const Guard guard{this};
    Say(name);
    co_await NextFrame();
    Say(name + "!");
  }
  Routine Parent() {
    co_await Child("inner");
    Say("between");
    co_await Start(Child("own"));
    Say("done");
  }
  Routine Throws() {
    co_await NextFrame();
    throw std::runtime_error("thrown");
  }
  Routine WaitsForThrower() {
    co_await Throws();
    Say("went on");
  }
  Routine Progress() {
    for (const float part : {0.5f, 1.0f}) co_yield part;
  }

  std::string said;
};

class RoutineTest : public WorldTest {
 protected:
  RoutineTest() : object(Object::Create("runner")), runner(object->Add<Runner>()) { Frames(1); }
  std::string Said() { return std::exchange(runner.said, ""); }
  Ref<Object> object;
  Runner& runner;
};

TEST_F(RoutineTest, WaitsEndWhenTheyShould) {
  runner.Start(runner.Waits());
  EXPECT_EQ(Said(), "begin ") << "the first step runs inside the call";
  Frames(1);
  EXPECT_EQ(Said(), "next end ");
  Frames(2);
  EXPECT_EQ(Said(), "");
  Frames(1);
  EXPECT_EQ(Said(), "later ");

  Clock::SetTimeScale(0);
  runner.Start(runner.Waits());
  Frames(20);
  EXPECT_EQ(Said(), "begin next end ") << "waits in scaled time stand still with it";
}

TEST_F(RoutineTest, ParentsGoOnInTheFrameInWhichTheirChildEnds) {
  runner.Start(runner.Parent());
  EXPECT_EQ(Said(), "inner ");
  Frames(1);
  EXPECT_EQ(Said(), "inner! clean between own ");
  Frames(1);
  EXPECT_EQ(Said(), "own! clean done ");
}

TEST_F(RoutineTest, StoppingEndsChildrenInsideButNotThoseOnTheirOwn) {
  RoutineHandle handle = runner.Start(runner.Parent());
  handle.Stop();
  Frames(2);
  EXPECT_EQ(Said(), "inner clean ") << "its locals are cleaned up";
  EXPECT_FALSE(handle.Running());

  handle = runner.Start(runner.Parent());
  Frames(1);
  Said();
  handle.Stop();
  Frames(1);
  EXPECT_EQ(Said(), "own! clean ");
}

TEST_F(RoutineTest, ARoutineEndsWithItsObjectAndWithWhomItNames) {
  runner.Start(runner.Child("a"));
  object->SetActive(false);
  EXPECT_FALSE(runner.Start(runner.Child("b")).Running()) << "nothing starts on an object that is off";
  object->SetActive(true);
  Frames(2);
  EXPECT_EQ(Said(), "a clean ");

  const Ref<Object> other = Object::Create("other");
  runner.Start(runner.Child("c"), other.Get());
  Object::Destroy(other);
  Frames(2);
  EXPECT_EQ(Said(), "c clean ");
}

TEST_F(RoutineTest, AThrowingRoutineIsLoggedAndItsParentGoesOn) {
  runner.Start(runner.WaitsForThrower());
  Frames(1);
  EXPECT_EQ(Said(), "went on ");
  EXPECT_EQ(problems, std::vector<std::string>{"std::runtime_error: thrown"});
}

TEST_F(RoutineTest, ARoutineCanBeSteppedByHand) {
  Routine progress = runner.Progress();
  EXPECT_TRUE(progress.Step());
  EXPECT_EQ(progress.Yielded(), 0.5f);
  EXPECT_TRUE(progress.Step());
  EXPECT_FALSE(progress.Step());
}

}  // namespace
