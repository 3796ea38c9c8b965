#include "game/cellar/Files.h"
#include "game/combat/sim/CombatUtils.h"
#include "tests/game/combat/Fixtures.h"

namespace {

class CombatantTest : public BattleTest {
 protected:
  // A duel between two heroes with the same stats.
  void Duel(const std::string& stats, const std::string& members = "") {
    Hero("hero", stats);
    Load();
    Begin({"hero"}, {"hero"}, members);
  }
  CombatantInstance& Me() { return (*this)["hero"]; }
  CombatantInstance& Foe() { return (*this)["hero2"]; }
};

TEST_F(CombatantTest, DamageIsRoundedDownAtEveryStep) {
  struct Case {
    float strength, agility, drMod, value;
    AttackSeverity severity;
    int32_t expected;
  };
  const Case cases[] = {
      {100, 50, 0.5f, 20, AttackSeverity::Normal, 3200}, {100, 50, 2, 20, AttackSeverity::Normal, 1333},
      {60, 40, 0.8f, 12, AttackSeverity::Normal, 939},   {60, 40, 0.8f, 12, AttackSeverity::Strong, 1173},
      {60, 40, 0.8f, 12, AttackSeverity::Weak, 469},     {0, 0, 0, 12, AttackSeverity::Normal, 0},
  };
  for (const Case& c : cases) {
    const auto number = [](float value) { return Json::Value(value).Text(); };
    Duel(R"("AffinityPwrBase": 0.25, "AffinityResBase": 0.5, "CritDmgBase": 1.5, "StrBase": )" +
         number(c.strength) + R"(, "AgiBase": )" + number(c.agility) + R"(, "DRModBase": )" +
         number(c.drMod));
    const auto type = BattleWords::DamageType::DamageTypeA;
    config.attackMatchups = {{type, {{type, c.severity}}}};
    EXPECT_EQ(CombatUtils::DetermineDamageV2(Me(), Foe(), HeroStat::AtkMod, c.value), c.expected);
  }
  EXPECT_EQ(CombatUtils::DetermineCriticalHitDamage(Me(), 1173, 0.2f), 1994);
}

TEST_F(CombatantTest, TrueDamageAndHealingGoByTheMaximum) {
  Duel(R"("StaBase": 1234, "HpMod": 1, "HealModBase": 1.5, "IntBase": 0)");
  config.attackMatchups = {{Me().DamageType(), {{Me().DamageType(), AttackSeverity::Weak}}}};
  EXPECT_EQ(CombatUtils::DetermineDamageV2(Me(), Foe(), HeroStat::HP, 10), 123);
  EXPECT_EQ(CombatUtils::CalculateHealScoreV2(Me(), Foe(), HeroStat::HP, 10), 123);
  EXPECT_EQ(CombatUtils::CalculateHealScoreV2(Me(), Foe(), HeroStat::Intelligence, 50), 75);
  EXPECT_EQ(CombatUtils::CalculateHealScoreV2(Me(), Foe(), HeroStat::HealMod, 50), 1)
      << "a heal is never nothing";
}

TEST_F(CombatantTest, ShieldsTakeTheBlowFirst) {
  Duel(R"("StaBase": 100, "HpMod": 10)");
  EXPECT_FALSE(Me().ReceiveDamage(0, false));
  EXPECT_EQ(Me().AddShields(30), 30);
  EXPECT_TRUE(Me().ReceiveDamage(50, false));
  EXPECT_EQ(Me().Shields(), 0);
  EXPECT_EQ(Me().CurrentHealth(), 980);
  Me().AddShields(20);
  EXPECT_TRUE(Me().ReceiveDamage(30, true));
  EXPECT_EQ(Me().Shields(), 20);
  EXPECT_EQ(Me().CurrentHealth(), 950);
  EXPECT_EQ(Me().AddShields(-50), -20);
  EXPECT_EQ(Me().AddShields(5000), 1000);
}

TEST_F(CombatantTest, HealingStartsAtNothingAndEndsAtItsLimit) {
  Duel(R"("StaBase": 100, "HpMod": 10)");
  Me().ReceiveDamage(1050, false);
  EXPECT_EQ(Me().CurrentHealth(), -50);
  EXPECT_TRUE(Me().ReceiveHealing(30, false));
  EXPECT_EQ(Me().CurrentHealth(), 30);
  Me().ReceiveHealing(870, false);
  EXPECT_TRUE(Me().ReceiveHealing(1500, true));
  EXPECT_EQ(Me().CurrentHealth(), 2000);
  Me().ReceiveDamage(500, false);
  EXPECT_FALSE(Me().ReceiveHealing(100, false));
  EXPECT_EQ(Me().CurrentHealth(), 1500);
}

TEST_F(CombatantTest, HealthFollowsTheMaximum) {
  Duel(R"("StaBase": 100, "HpMod": 10)");
  const std::string more =
      R"({"Type": "StatModifier", "Stat": "Stamina", "StatValue": 20, "ScoringType": "Percent"})";
  Me().ReceiveDamage(300, false);
  const auto modifier = Apply("hero", more);
  EXPECT_EQ(Me().GetMaxHPAsInt(), 1200);
  EXPECT_EQ(Me().CurrentHealth(), 900);
  Me().RemoveModifier(modifier);
  EXPECT_EQ(Me().CurrentHealth(), 750);
  Me().ReceiveHealing(750, true);
  Apply("hero", more);
  EXPECT_EQ(Me().CurrentHealth(), 1800);

  Foe().ReceiveDamage(999, false);
  Apply("hero2",
        R"({"Type": "StatModifier", "Stat": "Stamina", "StatValue": -90, "ScoringType": "Percent"})");
  EXPECT_EQ(Foe().CurrentHealth(), 1) << "nobody dies of a smaller maximum";
  const auto rest = Apply(
      "hero2", R"({"Type": "StatModifier", "Stat": "Stamina", "StatValue": -90, "ScoringType": "Percent"})");
  EXPECT_FALSE(Foe().IsDead()) << "nor of none";
  Foe().RemoveModifier(rest);
  EXPECT_EQ(Foe().CurrentHealth(), Foe().GetMaxHPAsInt());
}

// However an effect ends, it changes the health at once, and not only when the next effect is applied.
TEST_F(CombatantTest, HealthFollowsTheMaximumAtOnce) {
  const std::string strength =
      R"({"Type": "StatModifier", "Stat": "Strength", "StatValue": 9, "ScoringType": "Flat"})";
  for (const int32_t percent : {50, -50}) {
    Duel(R"("StaBase": 100, "HpMod": 10)");
    const std::string stamina = R"({"Type": "StatModifier", "Stat": "Stamina", "ScoringType": "Percent",
                                    "StatValue": )" +
                                std::to_string(percent) + "}";
    for (const char* id : {"hero", "hero2"}) Apply(id, stamina, R"({"Type": "TickLifecycle", "Ticks": 3})");
    Me().ReceiveDamage(5000, false);
    Me().ReceiveDeath();
    Me().ReceiveRevive(400);
    Apply("hero", strength);
    EXPECT_EQ(Me().CurrentHealth(), 400);

    Foe().ReceiveDamage(Foe().MaxHealth() / 4, false);
    Foe().AdjustModifierTickLifecycle(Foe().ModifierList().front(), -3);
    Foe().CleanupExpiredModsAndMoves();
    const int32_t left = Foe().CurrentHealth();
    EXPECT_EQ(left, percent > 0 ? 750 : 875);
    Apply("hero2", strength);
    EXPECT_EQ(Foe().CurrentHealth(), left);
  }
}

TEST_F(CombatantTest, AStatMayDependOnItself) {
  Duel(R"("StrBase": 10)");
  Apply("hero",
        R"({"Type": "StatModifier", "Stat": "Strength", "StatValue": 5, "ScoringType": "Flat", "Modifiers": [
      {"Type": "StatModifier", "Stat": "Strength", "StatValue": 7, "ScoringType": "Flat", "Requirements": [
          {"Type": "StatRequirement", "TargetType": "TargetSelf", "Stat": "Strength", "ScoringType": "Flat",
           "ConditionalType": "Equal", "StatValue": 15, "MinCombatantsToPass": "One"}]}]})");
  EXPECT_EQ(Me().GetStat(HeroStat::Strength, true), 22);
}

// The server's multiplier applies once to the battle. For health, it applies a second time in two places.
TEST_F(CombatantTest, EnemyMultipliersCountAsTheServerCounts) {
  Hero("hero", R"("StrBase": 24, "StaBase": 35, "HpMod": 12)");
  Load();
  files.AddCompiled(Files::protoDBFile,
                    R"({"Gear": {"ring": {"RankData": [{"Stats": {"Strength": 5, "Stamina": 4}}]}},
      "Character": {"hero": {"class": "Hero", "damageType": "DamageTypeA", "synergies": ["hero"]}}})");
  protoDB.Load(files.Loader(), Files::protoDBFile, {});
  for (const bool enableHPFix : {false, true}) {
    config.enableHPFix = enableHPFix;
    const std::shared_ptr<BattleInstance> plain = Battle({"hero"}, {{"hero"}});
    const Json::Value record = Json::Parser::Parse(
        R"({"ID": "hero2", "ProtoID": "hero", "Gear": {"ring": 1}, "StrengthMod": 2, "StaminaMod": 1.5})");
    plain->DefenderCharacterData = {std::make_shared<CharacterInstance>(design, record)};
    Begin(plain);
    EXPECT_EQ(Foe().GetStat(HeroStat::Strength, true), 53);
    EXPECT_EQ(Foe().GetMaxHPAsInt(), enableHPFix ? 702 : 678);
    EXPECT_EQ(Foe().MaxShields(), enableHPFix ? 702 : 630);
    EXPECT_EQ(CharacterStatusData::CreateFromCombatant(Foe()).MaxHealth(), enableHPFix ? 702 : 630);
  }
}

TEST_F(CombatantTest, ModifiersChangeStatsWithinLimits) {
  Duel(R"("SpeedBase": 100, "EvasionBase": 10, "StrBase": 80)");
  Apply("hero", R"({"Type": "StatModifier", "Stat": "Speed", "StatValue": -100, "ScoringType": "Percent"})");
  EXPECT_EQ(Me().GetStat(HeroStat::Speed, true), 20);
  Apply("hero",
        R"({"Type": "StatModifier", "Stat": "Evasion", "StatValue": -150, "ScoringType": "Percent"})");
  EXPECT_EQ(Me().GetStat(HeroStat::Evasion, true), -5);
  Apply("hero", R"({"Type": "StatModifier", "Stat": "Strength", "StatValue": -90, "ScoringType": "Flat"})");
  EXPECT_EQ(Me().GetStat(HeroStat::Strength, true), 0);

  // Nested modifiers are a percentage of their parent's own value. GetStat can include expired modifiers.
  const std::string half =
      R"({"Type": "StatModifier", "Stat": "Strength", "StatValue": 50, "ScoringType": "Percent"})";
  Apply(
      "hero2",
      R"({"Type": "StatModifier", "Stat": "Strength", "StatValue": 20, "ScoringType": "Flat", "Modifiers": [)" +
          half + "," + half +
          R"(, {"Type": "StatModifier", "Stat": "Agility", "StatValue": 9, "ScoringType": "Flat"},
            {"Type": "NoSuchModifier"}]})",
      R"({"Type": "TickLifecycle", "Ticks": 0})");
  EXPECT_EQ(Foe().GetStat(HeroStat::Strength, true), 120);
  EXPECT_EQ(Foe().GetStat(HeroStat::Strength, false), 80);
}

TEST_F(CombatantTest, AwarenessTakesOneHit) {
  Duel("");
  Apply("hero2", R"({"Type": "AwarenessModifier"})");
  EXPECT_TRUE(Foe().IsImmuneToEffect(BattleWords::ImmunityType::Damage));
  EXPECT_FALSE(Foe().IsImmuneToEffect(BattleWords::ImmunityType::Healing));
  Turns(1);
  EXPECT_EQ(Foe().CurrentHealth(), 1000);
  Turns(2);
  EXPECT_EQ(Foe().CurrentHealth(), 900);
}

TEST_F(CombatantTest, AStatusGoesFromBattleToBattle) {
  Duel(R"("StaBase": 100, "HpMod": 8)");
  Apply("hero", R"({"Type": "StatModifier", "Stat": "Stamina", "StatValue": 25, "ScoringType": "Percent"})");
  Me().ReceiveDamage(500, false);
  Me().SetSpeed(33.5f);
  const CharacterStatusData status = CharacterStatusData::CreateFromCombatant(Me());
  EXPECT_EQ(status.MaxHealth(), 800);
  EXPECT_EQ(status.Health(), 400) << "in proportion to what the hero brings itself";
  const CharacterStatusData read = CharacterStatusData::FromJson(status.Save());
  EXPECT_EQ(read.Health(), 400);
  EXPECT_EQ(read.Speed, 33.5f);
  EXPECT_FALSE(read.HasBeenDead);
  EXPECT_EQ(read.AbilityCooldowns.at("strike_hero"), 0);
  EXPECT_EQ(CharacterStatusData(-10, 5, -1, 0, true).Health(), 0);
  EXPECT_FALSE(CharacterStatusData::FromJson({}).HasBeenDead);

  Apply("hero2",
        R"({"Type": "StatModifier", "Stat": "Stamina", "StatValue": 100, "ScoringType": "Percent"})");
  for (const auto& [health, saved] : {std::pair(7, 4), std::pair(5, 2), std::pair(1, 1), std::pair(-9, 0)}) {
    Foe().ReceiveDamage(Foe().CurrentHealth() - health, false);
    EXPECT_EQ(CharacterStatusData::CreateFromCombatant(Foe()).Health(), saved)
        << "halves go to the even, but not to death";
  }
}

}  // namespace
