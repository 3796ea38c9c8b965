// The battle manager, with a simulation and a view that do only what the test says.
#include "engine/device/Preferences.h"
#include "game/cellar/OptionsManager.h"
#include "tests/game/battle/Fixtures.h"

namespace {

struct IdleSim : IBattleSim {
  IdleSim(BattleModel&, const BattleInstance&, BattleManager::MoveIds, BattleManager::MoveIds) {}
  void Update() override {}
  void OnRecall() override {}
};

struct CountingView : IBattleView {
  CountingView(OstrelApp&, BattleModel&) {}
  void Update() override { ++updates; }
  bool CanExecuteMove() const override { return isIdle; }
  void ExecuteMove(const MoveHistory&) override { ++moves; }

  bool isIdle = true;
  int32_t updates = 0, moves = 0;
};

struct BattleManagerTest : FightTest {
  static BattleManager& Host() { return App().GetBattleManager(); }
  static CountingView& Start(const BattleInstance& battle) {
    Preferences::SetInt(BattleModel::HeadlessBattleTogglePrefsKey, 1);  // works without an arena
    Host().StartNewBattle<CountingView, IdleSim>(battle, {}, {});
    return static_cast<CountingView&>(*Host().View());
  }
  static void Raise(EventName<> event) { App().GetEventManager().TriggerEvent(event); }
};

TEST_F(BattleManagerTest, TheViewGetsOneMoveAFrameWhenAllAreReady) {
  CountingView& view = Start({});
  for (int32_t i = 0; i < 3; ++i) Model().QueueMoveHistory(std::make_shared<MoveHistory>());
  const auto movesAfterAFrame = [&] {
    Step(0.02f);
    return view.moves;
  };
  EXPECT_EQ(movesAfterAFrame(), 0) << "the arena's intro is not over";
  Raise(BattleWords::CombatFinishedTransitionEvent);
  EXPECT_EQ(movesAfterAFrame(), 1);
  view.isIdle = false;
  EXPECT_EQ(movesAfterAFrame(), 1);
  EXPECT_EQ(view.updates, 0);

  view.isIdle = true;
  Raise(BattleWords::SequenceBeginEventName);
  Raise(BattleWords::SequenceBeginEventName);
  Raise(BattleWords::SequenceCompleteEventName);
  EXPECT_EQ(movesAfterAFrame(), 1);
  EXPECT_EQ(view.updates, 1);
  Raise(BattleWords::SequenceCompleteEventName);
  EXPECT_EQ(movesAfterAFrame(), 2);

  Raise(BattleWords::SequenceBeginEventName);
  Start({});
  EXPECT_TRUE(Model().AcceptingInput()) << "a battle that was cut short must not hold up the next";
}

TEST_F(BattleManagerTest, OnlyTheCampaignsAreFoughtOnTheStoredAutoPlay) {
  App().GetOptionsManager().SetBool(OptionsManager::AutoPlayKey, true);
  BattleInstance campaign, arena, survival;
  arena.IsPVP = survival.IsSurvivalMode = true;
  for (const BattleInstance* battle : {&campaign, &arena, &survival}) {
    Start(*battle);
    EXPECT_EQ(Model().CurrentBattleInstance()->AttackerController ==
                  CharacterControllerType::PlayerAICharacterController,
              battle == &campaign);
    EXPECT_EQ(battle->AttackerController, CharacterControllerType::PlayerCharacterController);
  }
}

}  // namespace
