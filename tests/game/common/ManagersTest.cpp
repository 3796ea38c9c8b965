#include "game/common/Managers.h"

#include "game/common/Managed.h"
#include "tests/game/app/AppTest.h"

namespace {

// A new manager, as a feature would add it. No list and no shared header mentions it.
class Lantern {
 public:
  static Lantern& Current();
  void Setup() { Take("set up"); }
  void Update() { Take("updated"); }
  void Teardown() { Take("torn down"); }

  std::vector<std::string> steps;

 private:
  void Take(const char* step) {
    if (steps.empty() || steps.back() != step) steps.emplace_back(step);
  }
};

const Managed<Lantern> managed({.setUp = &Lantern::Setup,
                                .update = &Lantern::Update,
                                .tearDown = &Lantern::Teardown});

Lantern& Lantern::Current() {
  return managed.Of(*OstrelApp::Instance());
}

class ManagersTest : public AppTest {};

TEST_F(ManagersTest, ANewOneTakesItsStepsWithoutAnyList) {
  Start();
  Frames(2);
  App().Relaunch();
  Frames(3);
  EXPECT_EQ(Lantern::Current().steps,
            (std::vector<std::string>{"set up", "updated", "torn down", "set up", "updated"}));
  EXPECT_EQ(problems, std::vector<std::string>());
}

TEST_F(ManagersTest, SomebodyTakesEveryTurn) {
  EXPECT_EQ(Managers::Mismatches(), std::vector<std::string>());
}

}  // namespace
