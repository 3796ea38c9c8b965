#include "tests/game/combat/Fixtures.h"

namespace {

using TurnMeterTest = BattleTest;

TEST_F(TurnMeterTest, TheFastestActsAndKeepsWhatItGatheredBeyond) {
  Hero("a", R"("SpeedBase": 150)");
  Hero("b", R"("SpeedBase": 100)");
  Hero("d", R"("SpeedBase": 120)");
  Load();
  Begin({"a", "b"}, {"d"});
  EXPECT_EQ(Turns(2), "a d");
  EXPECT_NEAR((*this)["a"].CurrentSpeed(), 150, 0.001);
  EXPECT_NEAR((*this)["b"].CurrentSpeed(), 500, 0.001);
  EXPECT_NEAR((*this)["d"].CurrentSpeed(), 0, 0.001);
  EXPECT_EQ(Turns(6), "b a d a b d");
}

TEST_F(TurnMeterTest, EqualsActInOrderOfTheirTeams) {
  Hero("a");
  Load();
  Begin({"a", "a"}, {"a"});
  EXPECT_EQ(Turns(6), "a a2 a3 a a2 a3");
}

// With these speeds, rounding leaves the first meter just below the threshold when it should be full.
TEST_F(TurnMeterTest, RoundingDoesNotStopTheMeters) {
  Hero("a", R"("SpeedBase": 146.9)");
  Hero("d", R"("SpeedBase": 146.6)");
  Load();
  Begin({"a"}, {"d"});
  EXPECT_EQ(Turns(4), "a d a d");
}

TEST_F(TurnMeterTest, WhereNoMeterCanGrowTheFrameStillEnds) {
  for (const std::string speed : {"0", "1e-30"}) {
    Hero("a", R"("SpeedBase": )" + speed);
    Load();
    Begin({"a"}, {"a"});
    for (const char* id : {"a", "a2"}) (*this)[id].SetSpeed(300);
    EXPECT_THROW(Turns(1), std::runtime_error);
  }
}

TEST_F(TurnMeterTest, WhatIsLostInTheOwnTurnIsOwed) {
  Hero("a");
  Hero("d", R"("SpeedBase": 90)");
  Move("a", "rest", "", R"("Abilities": [{"Type": "ModifyTurnMeterAbility", "TargetType": "TargetSelf",
       "AlwaysHit": true, "ExecutionChance": 100, "Operation": "Set"}])");
  Load();
  Begin({"a"}, {"d"});
  EXPECT_EQ(Turns(4), "a d d a");
}

TEST_F(TurnMeterTest, StatusOfAnEarlierBattleCarriesOver) {
  Hero("a");
  Move("a", "slash", R"("InitialCooldown": 3, "Cooldown": 3)");
  Hero("d");
  Load();
  Begin({"a"}, {"d"}, R"("AttackerCharacterStatus": {"a": {"health": 400, "shields": 20, "speed": 1250,
                         "hasBeenDead": true, "abilityCooldowns": {"slash": 1}}},
                         "DefenderCharacterStatus": {"d": {"health": 1000, "speed": -5}})");
  CombatantInstance& a = (*this)["a"];
  EXPECT_EQ(a.CurrentHealth(), 400);
  EXPECT_EQ(a.Shields(), 20);
  EXPECT_TRUE(a.HasBeenDead());
  EXPECT_EQ(a.MoveList().front()->CurrentCooldown(), 2) << "who acts first counts down one turn too early";
  EXPECT_EQ((*this)["d"].CurrentSpeed(), 0);
  EXPECT_EQ(Turns(4), "a a a d") << "a meter that is still full acts again";
}

TEST_F(TurnMeterTest, SpeedBarsShowTheOrder) {
  Hero("a", R"("SpeedBase": 100)");
  Hero("b", R"("SpeedBase": 50)");
  Load();
  Begin({"a", "b"}, {"a"});
  SpeedInstance& meter = fight->Arena().Encounter()->Meter();
  (*this)["a"].SetSpeed(300);
  (*this)["b"].SetSpeed(300);
  EXPECT_GT(meter.GetSpeedOfCurrentMode((*this)["a"]), meter.GetSpeedOfCurrentMode((*this)["b"]));
  Apply("b", R"({"Type": "StatModifier", "Stat": "Speed", "StatValue": -80, "ScoringType": "Percent"})");
  EXPECT_LT(meter.GetSpeedOfCurrentMode((*this)["b"]), 0.5f) << "who is slowed is not next";
  Begin({"a"}, {"a"});
  (*this)["a"].SetSpeed(300);
  EXPECT_EQ(fight->Arena().Encounter()->Meter().GetSpeedOfCurrentMode((*this)["a"]), 0.5f)
      << "nothing tells the two apart";
}

}  // namespace
