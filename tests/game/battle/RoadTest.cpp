// From the hub into a battle, to its result and back, and all that can go wrong on that way.
#include "engine/device/Preferences.h"
#include "game/battle/CombatSummaryState.h"
#include "game/campaign/MapStateManager.h"
#include "tests/game/battle/Fixtures.h"

namespace {

struct RoadTest : FightTest {
  static int64_t Energy() { return App().GetProfile().GetCurrency(Currency::Energy); }
  static int32_t Wins(const char* battle = "battle_1_1") {
    return App().GetProfile().MapStateManager().GetNumBattlesCompleted(battle);
  }
};

TEST_F(RoadTest, ABattleIsPaidFoughtAndRewarded) {
  const int64_t energy = Energy();
  EnterBattle("battle_1_1");
  EXPECT_EQ(App().CurrentSceneID(), "ArenaTerrace");
  EXPECT_EQ(Energy(), energy - 6);
  ASSERT_TRUE(Chooser() && Chooser()->IsUserTeam());

  FightOnAuto();
  EXPECT_EQ(State(), CombatSummaryState::StateKey);
  const BattleResultData& results = *Model().BattleResults();
  EXPECT_TRUE(results.Conquered);
  EXPECT_EQ(results.ScriptedBattleID, "battle_1_1");
  EXPECT_EQ(results.AttackerSuperTeamID, 0);
  EXPECT_EQ(std::ranges::count(results.Rewards, "shard_pell", &Reward::ID), 1);
  EXPECT_FALSE(App().GetBattleManager().Sim() || Outposts().CurrentBattleInstance);
  EXPECT_EQ(Wins(), 1);

  // The next one, straight from the summary and in the same arena.
  EnterBattle("battle_1_2");
  Lose();
  EXPECT_FALSE(Model().BattleResults()->Conquered);
  EXPECT_EQ(Wins("battle_1_2"), 0);
  ReturnToHub();
  EXPECT_EQ(GoHome(), 0);
}

TEST_F(RoadTest, AHeadlessBattleIsFoughtWithoutLeavingTheHubsScene) {
  Preferences::SetInt(BattleModel::HeadlessBattleTogglePrefsKey, 1);
  const std::string scene = App().CurrentSceneID();
  EnterBattle("battle_1_1");
  EXPECT_EQ(App().CurrentSceneID(), scene);
  EXPECT_TRUE(Hub());
  EXPECT_EQ(Wins(), 1);
  ReturnToHub();
  EXPECT_FALSE(App().GetFadeToColor()->IsFadedOut());
  GoHome();
}

}  // namespace
