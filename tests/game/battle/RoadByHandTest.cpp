// The first battle of the campaign as a player fights it: everything by taps, nothing on auto.
#include "game/battle/TurnBasedCombatState.h"
#include "game/battle/hud/CharacterStatusEffect.h"
#include "game/campaign/MapManager.h"
#include "game/campaign/MapNodeItem.h"
#include "game/campaign/results/VictoryScreenHub.h"
#include "tests/game/battle/HudFixture.h"

namespace {

struct RoadByHandTest : HudTest {
  RoadByHandTest() : HudTest(R"({"Won": 0})") {}

  static Ref<MapManager> Map() { return World::FindFirst<MapManager>(); }
  static std::string Selected() { return Map()->SelectedNode() ? Map()->SelectedNode()->NodeId() : ""; }
  void AwaitMap() {
    Await("the map", [] { return IsAtRest() && Map() && Map()->CurrentMap() && !Map()->IsLoading(); });
    Pass(2);
    Settle();
  }
  // Uses the newest available move on the first possible target.
  void TakeTurn() {
    const std::shared_ptr<CombatantInstance> hero = Chooser();
    for (const AbilityElementData& ability : BattleUIController::AbilitiesOf(*hero)) {
      if (ability.enabled) Tap(ability.move->Id());
    }
    const auto targets = BattleUIController::TargetsOf(*hero, Ui().GetCurrentAbilityProtoId());
    ASSERT_FALSE(targets.ValidTargetsCombatantList.empty());
    const CombatantInstance& target = *targets.ValidTargetsCombatantList.front();
    Input::Tap(Screen::PixelOf(Over<CharacterStatusEffect>(target).Owner()));
    Pass(0.2f);
    EXPECT_NE(Chooser(), hero) << "the tap on " << target.ToString() << " was not taken";
  }
};

TEST_F(RoadByHandTest, FromTheHubToAVictoryAndBack) {
  TapOnRoom("CampaignRoom");
  AwaitMap();
  EXPECT_EQ(Selected(), "node1");
  Tap("FightButton");
  Tap("Costbutton");
  AwaitBattle();
  int32_t turns = 0;
  for (; State() == TurnBasedCombatState::StateKey && turns < 200; ++turns) {
    Pass(0.4f);
    TakeTurn();
    if (HasFatalFailure()) return;
    AwaitChoice();
  }
  EXPECT_GT(turns, 2);
  Await("the victory", [] { return World::FindFirst<VictoryScreenHub>() != nullptr; });
  Tap("Map");
  AwaitMap();
  EXPECT_TRUE(Until([] { return Selected() == "node2"; })) << "the map does not lead on";
  Settle();
  EXPECT_EQ(GoHome(), 1);
  EXPECT_EQ(server.Answered("StartPvEBattle"), 1);
  EXPECT_EQ(server.Answered("FinishBattle"), 1);
}

}  // namespace
