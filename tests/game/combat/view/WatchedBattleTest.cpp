// Plays whole battles, and compares what is shown with the simulation.
#include "game/assets/AssetManifest.h"
#include "game/combat/view/TacticalPerformer.h"
#include "game/combat/view/choreography/PerformancePlayerView.h"
#include "tests/game/battle/HudFixture.h"

namespace {

struct WatchedBattleTest : HudTest, IEventListener {
  // Checks all combatants each time the view has shown all moves so far.
  bool HandleEvent(const IEvent& event) override {
    if (const ShownHealthData* shown = event.Read(BattleModel::UpdateHealthEvent)) {
      health[shown->CombatantID] = shown->Value;
    } else if (const ShownHealthData* shields = event.Read(BattleModel::UpdateShieldEvent)) {
      shield[shields->CombatantID] = shields->Value;
    } else if (const ShownTextEffectsData* texts = event.Read(BattleModel::ShowTextEffects)) {
      EXPECT_LE(++told[texts->CombatantID], 1);
    } else {
      told.clear();
      if (Model().IsMoveHistoryEmpty()) LookAtEverybody();
    }
    return false;
  }

  void LookAtEverybody() {
    ++rests;
    EXPECT_EQ(Model().AnimationSpeedModifier, 1);
    CombatantList everybody;
    Model().GetCurrentCombatants(everybody);
    for (const CombatantInstance* each : everybody) {
      SCOPED_TRACE("turn " + std::to_string(Model().Turns()) + ", " + each->ToString());
      const Ref<TacticalPerformer> performer = Stage().GetPerformerByIdInCurrentLayout(each->Id());
      if (!performer) continue;  // belongs to a later wave
      const auto shownOr = [&](const std::map<std::string, int32_t>& shown, int32_t unchanged) {
        return shown.contains(each->Id()) ? shown.at(each->Id()) : unchanged;
      };
      EXPECT_EQ(shownOr(health, each->CurrentHealth()), each->CurrentHealth());
      EXPECT_EQ(shownOr(shield, each->Shields()), each->Shields());
      EXPECT_EQ(performer->IsDead(), !each->HasHealthLeft());
      EXPECT_TRUE(performer->IsVisible() || performer->IsDead());
      EXPECT_TRUE(Near(performer->Owner().Position(), performer->Config().OriginPoint));
      EXPECT_GT(Dot(performer->Owner().Forward(), performer->Config().OriginFacing), 0.99f);
      EXPECT_FALSE(performer->Owner().Get<PerformancePlayerView>()->IsPlaying());
    }
  }

  std::map<std::string, int32_t> health, shield, told;
  int32_t rests = 0;
};

TEST_F(WatchedBattleTest, AtRestTheStageShowsWhatTheSimulationHolds) {
  for (const std::string_view name :
       {BattleModel::UpdateHealthEvent.name, BattleModel::UpdateShieldEvent.name,
        BattleModel::ShowTextEffects.name, BattleWords::SequenceCompleteEventName.name})
    Events().AddListener(this, name);
  EnterBattle("battle_1_8", {"ashka", "brannoch", "maelis", "pell"});
  Events().TriggerEvent(BattleWords::ChangeAutoModeEvent, true);
  int32_t frames = 0;
  Await("the end of the battle", [&] {
    if (++frames % 40 == 0) Ui().BattleControlToggle(BattleUIController::BattleControl::FastForward);
    return State() != "TurnBasedCombatState";
  });
  EXPECT_GT(rests, 10);
}

// The character who speaks before this battle only fights in a later one.
TEST_F(WatchedBattleTest, WhoSpeaksInABattlesScenesIsFetchedBeforeItBegins) {
  EnterBattle("battle_3_1");
  const std::string bundle = App().GetAssetManifest().GetBundleName("reeve").value_or("none");
  EXPECT_TRUE(std::ranges::count(Stage().BattleAssetManager().RequiredBundles(), bundle)) << bundle;
}

}  // namespace
