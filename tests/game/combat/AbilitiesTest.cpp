#include "tests/game/combat/Fixtures.h"

namespace {

// The first hero uses moves on the second. Each hero has one move.
class AbilitiesTest : public BattleTest {
 protected:
  AbilitiesTest() {
    Hero("a", R"("StrBase": 100, "SpeedBase": 200)");
    Hero("b");
    Hero("d");
  }

  // The outcome for the target, such as "Hit 75".
  std::string Use(const std::string& id, const std::string& target,
                  MoveExecutionType type = MoveExecutionType::Selected) {
    const auto history = BattleTest::Use("a", id, target, type);
    if (!history) return "";
    const ExecutionHistory& reached = history->abilityHistoryList.front().executionList.front();
    return std::string(Json::NameOf(reached.executionResult)) + " " + std::to_string(reached.value);
  }
};

TEST_F(AbilitiesTest, ABlowGoesThroughModifiersAffinityAndCriticalHit) {
  Hero(
      "a",
      R"("StrBase": 100, "AtkModBase": 20, "AffinityPwrBase": 0.3, "CritDmgBase": 1.5, "CritChanceBase": 10)");
  Hero("d", R"("AgiBase": 50, "DRModBase": 0.5, "AffinityResBase": 0.25, "StaBase": 100000)");
  const std::string blow = R"("ScoringType": "Percent", "StatValue": 100)";
  const std::string half =
      R"({"Type": "StatModifier", "Stat": "AtkMod", "ScoringType": "Percent", "StatValue": 50})";
  Move("a", "plain", "", blow);
  Move("a", "helped", R"("Modifiers": [)" + half + "," + half + "]", blow);
  Load();
  Begin({"a"}, {"d"});
  const struct {
    const char* move;
    AttackSeverity severity;
    int32_t roll;
    const char* outcome;
  } cases[] = {{"plain", AttackSeverity::Normal, 10, "Hit 3200"},
               {"plain", AttackSeverity::Strong, 10, "Hit 4160"},
               {"plain", AttackSeverity::Strong, 9, "CriticalHit 6240"},
               {"plain", AttackSeverity::Weak, 10, "Hit 2400"},
               {"helped", AttackSeverity::Normal, 10, "Hit 6400"}};
  for (const auto& [move, severity, roll, outcome] : cases) {
    const auto type = BattleWords::DamageType::DamageTypeA;
    config.attackMatchups = {{type, {{type, severity}}}};
    Rig(roll);
    EXPECT_EQ(Use(move, "d"), outcome);
  }
}

TEST_F(AbilitiesTest, RollsDecideWhetherItRunsAndWhomItHits) {
  Hero("b", R"("EvasionBase": 15)");
  Move("a", "aim", "", R"("TargetType": "Any", "AlwaysHit": false, "HitChance": 90, "StatValue": 0)");
  Move("a", "never",
       R"("Abilities": [{"Type": "DamageCombatAbility", "TargetType": "Any", "AlwaysHit": true}])");
  Move("a", "sweep", "",
       R"("TargetType": "EnemyAOE", "AlwaysHit": false, "HitChance": 90, "StatValue": 0, "Abilities": [
       {"Type": "AddShieldAbility", "TargetType": "ParentAbilityHit", "AlwaysHit": true, "ExecutionChance": 100}])");
  Load();
  Begin({"a", "b"}, {"d", "b", "d"});
  const std::tuple<int32_t, const char*, const char*> rolls[] = {
      {74, "b2", "Hit 0"}, {75, "b2", "Miss 0"}, {89, "b", "Hit 0"}, {90, "b", "Miss 0"}};
  for (const auto& [roll, target, outcome] : rolls) {
    Rig(roll);
    EXPECT_EQ(Use("aim", target), outcome) << roll;
  }
  Rig(0);
  EXPECT_EQ(Use("never", "d"), "");

  const auto childReaches = [&](int32_t roll) {
    Rig(roll);
    const auto history = BattleTest::Use("a", "sweep", "d");
    std::string ids;
    if (history->abilityHistoryList.size() < 2) return ids;
    for (const ExecutionHistory& each : history->abilityHistoryList[1].executionList)
      ids += each.targetId + " ";
    return ids;
  };
  EXPECT_EQ(childReaches(80), "d d2 ");
  EXPECT_EQ(childReaches(95), "");
}

TEST_F(AbilitiesTest, ADebuffThatABlowLeavesCountsFromTheNextOne) {
  Hero("a", R"("StrBase": 100, "AtkModBase": 1)");
  Hero("d", R"("AgiBase": 80, "DRModBase": 0.5)");
  Move("a", "light", "", R"("ScoringType": "Percent", "StatValue": 100)");
  Move("a", "heavy", "", R"("ScoringType": "Percent", "StatValue": 160, "Abilities": [
      {"Type": "ApplyModifierAbility", "TargetType": "ParentAbilityHit", "AlwaysHit": true, "ExecutionChance": 100,
       "Modifier": {"Type": "StatModifier", "Tag": "Debuff", "Stat": "Agility", "StatValue": -30,
                    "ScoringType": "Percent"}}])");
  Move("a", "again", "", R"("ScoringType": "Percent", "StatValue": 100)");
  Load();
  Begin({"a"}, {"d"});
  EXPECT_EQ(Use("light", "d"), "Hit 142");
  EXPECT_EQ(Use("heavy", "d"), "Hit 228");
  EXPECT_EQ(Use("again", "d"), "Hit 156");
}

// The number of random draws must not change, or every battle with the same seed takes another course.
TEST_F(AbilitiesTest, EachKindDrawsSoManyNumbers) {
  const std::pair<const char*, int> cases[] = {
      {"", 2},  // for the execution, and for a critical hit
      {R"("AlwaysHit": false)", 3},
      {R"("StatModifier": "HP")", 1},
      {R"("ExecutionChance": 0)", 1},
      {R"("TargetType": "EnemyRandom")", 2},  // the target is drawn by the general generator
      {R"("TargetType": "FriendlyRandom")", 3},
      {R"("Requirements": [{"Type": "RandomRollRequirement", "RollChance": 100}])", 3},
      {R"("Type": "QueueMoveCombatAbility", "TargetType": "FriendlyRandom", "PhaseRequirement": "Death")", 2},
      {R"("Type": "RemoveByTagAbility", "TargetType": "TargetSelf", "AmountToRemove": 1)",
       3},  // two of the three modifiers stay
      {R"("Type": "CopyModifierAbility", "TargetType": "TargetSelf", "AmountToCopy": 3, "ApplyTo": "EnemyAOE")",
       4},
  };
  for (size_t i = 0; i < std::size(cases); ++i) Move("a", "case" + std::to_string(i), "", cases[i].first);
  Hero("d", R"("StaBase": 100000)");
  Load();
  Begin({"a", "b", "b"}, {"d", "d"});
  for (size_t i = 0; i < std::size(cases); ++i) {
    while ((*this)["a"].ModifierList().size() < 3)
      Apply("a", R"({"Type": "TauntModifier", "DisplayStatusEffectIcon": true})");
    model->Random().SetSeed(1);
    Use("case" + std::to_string(i), "d");
    const int32_t next = model->Random().Rand();
    model->Random().SetSeed(1);
    int draws = 0;
    while (model->Random().Rand() != next) ++draws;
    EXPECT_EQ(draws, cases[i].second) << cases[i].first;
  }
}

TEST_F(AbilitiesTest, AnAbilityLooksBackOnEarlierOnesButNotOnItsParent) {
  const std::string ifTaunting =
      R"({"Type": "AddShieldAbility", "TargetType": "TargetSelf", "AlwaysHit": true, "ExecutionChance": 100,
      "Requirements": [{"Type": "AffectedByApplyModifierRequirement", "TargetType": "TargetSelf",
      "ModifierType": "TauntModifier", "ExecutionType": "Selected", "MinCombatantsToPass": "One"}]})";
  Move("a", "taunt",
       R"("Abilities": [{"Type": "ApplyModifierAbility", "TargetType": "TargetSelf", "AlwaysHit": true,
       "ExecutionChance": 100, "Modifier": {"Type": "TauntModifier"}, "Abilities": [)" +
           ifTaunting + "]}, " + ifTaunting + "]");
  Load();
  Begin({"a"}, {"d"});
  EXPECT_EQ(BattleTest::Use("a", "taunt", "a")->abilityHistoryList.size(), 2);
}

TEST_F(AbilitiesTest, HealsRevivesAndShields) {
  Move("a", "heal", R"("Pre-DeathAbility": true)",
       R"("Type": "HealCombatAbility", "TargetType": "FriendlySingle", "StatModifier": "HP",
                            "ScoringType": "Percent", "StatValue": 30)");
  Move("a", "overheal", "",
       R"("Type": "HealCombatAbility", "TargetType": "FriendlySingle", "StatModifier": "HP",
                                "ScoringType": "Percent", "StatValue": 50, "Overheals": true)");
  Move("a", "revive", "",
       R"("Type": "ReviveCombatAbility", "TargetType": "FriendlySingle", "StatModifier": "HP",
                              "ScoringType": "Percent", "StatValue": 30)");
  Move("a", "shield", "",
       R"("Type": "AddShieldAbility", "TargetType": "FriendlySingle", "ScoringType": "Percent",
                              "StatValue": 60)");
  Load();
  Begin({"a", "b"}, {"d"});
  CombatantInstance& b = (*this)["b"];
  const int32_t full = b.MaxHealth();
  ASSERT_EQ(full % 10, 0);

  b.ReceiveDamage(full / 10, false);
  EXPECT_EQ(Use("heal", "b"), "Hit " + std::to_string(full * 3 / 10));
  EXPECT_EQ(b.CurrentHealth(), full);
  Use("overheal", "b");
  EXPECT_EQ(b.CurrentHealth(), full * 3 / 2);

  EXPECT_EQ(Use("shield", "b"), "Hit " + std::to_string(full * 6 / 10));
  EXPECT_EQ(Use("shield", "b"), "Hit " + std::to_string(full * 4 / 10)) << "never more than the health";

  EXPECT_EQ(Use("revive", "b"), "") << "only the dead";
  b.ReceiveDamage(full * 3, false);
  EXPECT_EQ(Use("heal", "b"), "") << "only the living";
  EXPECT_EQ(Use("heal", "b", MoveExecutionType::PreDeath), "Hit " + std::to_string(full * 3 / 10));
  b.ReceiveDamage(full * 3, false);
  b.ReceiveDeath();
  EXPECT_EQ(Use("heal", "b", MoveExecutionType::PreDeath), "") << "too late";
  EXPECT_EQ(Use("revive", "b"), "Hit 300") << "of 1000, and not a point less";
  EXPECT_EQ(b.CurrentHealth(), 300);

  Apply("b", R"({"Type": "ImmunityModifier", "ImmunityType": "Healing"})");
  EXPECT_EQ(Use("heal", "b"), "NegativeImmune 0");
}

TEST_F(AbilitiesTest, TurnMetersAndCooldowns) {
  Move("a", "push", "", R"("Type": "ModifyTurnMeterAbility", "Percentage": 25)");
  Move("a", "pull", "", R"("Type": "ModifyTurnMeterAbility", "Percentage": 50, "Operation": "Substraction")");
  Move("a", "stop", "", R"("Type": "ModifyTurnMeterAbility", "Percentage": 0, "Operation": "Set")");
  Move("a", "delay", "",
       R"("Type": "AdjustCooldownAbility", "AdjustmentValue": 2, "AdjustmentAction": "Addition")");
  Move("a", "hurry", "",
       R"("Type": "AdjustCooldownAbility", "AdjustmentValue": 3, "AdjustmentAction": "Subtraction",
                             "AbilityType": "All")");
  Load();
  Begin({"a"}, {"d"});
  CombatantInstance& d = (*this)["d"];
  d.SetSpeed(100);
  EXPECT_EQ(Use("push", "d"), "Hit 150");
  EXPECT_EQ(d.CurrentSpeed(), 250);
  EXPECT_EQ(Use("pull", "d"), "Hit 300");
  EXPECT_EQ(d.CurrentSpeed(), 0);
  d.SetSpeed(100);
  Use("stop", "d");
  EXPECT_EQ(d.CurrentSpeed(), 0);

  MoveInstance& strike = *d.MoveList().front();
  EXPECT_EQ(Use("delay", "d"), "Hit 2");
  EXPECT_EQ(strike.CurrentCooldown(), 2);
  EXPECT_EQ(Use("hurry", "d"), "Hit -3");
  EXPECT_EQ(strike.CurrentCooldown(), 0);
}

TEST_F(AbilitiesTest, AppliesModifiersAsLongAsTheirLifecycleLasts) {
  const std::string forTwoTurns = R"("ModifierLifecycle": {"Type": "TickLifecycle", "Ticks": 2,
                                     "ExecutionType": "EndTurn", "InstigatorType": "Self"})";
  Move("a", "brace", "",
       R"("Type": "ApplyModifierAbility", "TargetType": "TargetSelf", "Modifier":
       {"Type": "StatModifier", "Stat": "Strength", "StatValue": 10, "ScoringType": "Flat"}, )" +
           forTwoTurns);
  Move("a", "cheer", R"("Modifiers": [{"Type": "StatModifier", "Stat": "Strength", "StatValue": 5,
       "ScoringType": "Flat"}])",
       R"("Type": "ApplyModifierAbility", "TargetType": "FriendlySingle", "Modifier":
       {"Type": "StatModifier", "Stat": "Strength", "StatValue": 10, "ScoringType": "Flat"}, )" +
           forTwoTurns);
  Move("a", "stun", "",
       R"("Type": "ApplyModifierAbility", "Modifier": {"Type": "StunModifier", "Tag": "Debuff"})");
  Move("a", "nothing", "", R"("Type": "ApplyModifierAbility", "Modifier": {"Type": "NoSuchModifier"})");
  Load();
  Begin({"a", "b"}, {"d"});
  const auto last = [this](const std::string& id) -> CharacterModifier& {
    return *(*this)[id].ModifierList().back();
  };
  const float strength = (*this)["b"].GetStat(HeroStat::Strength, true);
  EXPECT_EQ(Use("brace", "a"), "Hit 0");
  EXPECT_EQ(last("a").LifecycleInstance.currentTicks, 3) << "this turn's end does not count";
  Use("cheer", "b");
  EXPECT_EQ(last("b").LifecycleInstance.currentTicks, 2);
  EXPECT_EQ((*this)["b"].GetStat(HeroStat::Strength, true), strength + 15)
      << "what helps the move helps its effect";
  Use("brace", "a");
  EXPECT_EQ((*this)["a"].ModifierList().size(), 2) << "effects add up";

  EXPECT_EQ(Use("stun", "d"), "Hit 0");
  EXPECT_TRUE((*this)["d"].IsStunned());
  Apply("d", R"({"Type": "ImmunityModifier", "ImmunityType": "Enrage"})");
  EXPECT_EQ(Use("stun", "d"), "Hit 0");
  Apply("d", R"({"Type": "ImmunityModifier", "ImmunityType": "Debuff"})");
  EXPECT_EQ(Use("stun", "d"), "PositiveImmune 0");
  EXPECT_EQ(Use("nothing", "d"), "");
}

TEST_F(AbilitiesTest, AppliesMovesAndTakesEffectsOff) {
  Move("nobody", "bleed", R"("ExecutionType": "EndTurn", "StatusEffectTag": "Debuff", "Lifecycle":
       {"Type": "TickLifecycle", "Ticks": 3, "ExecutionType": "EndTurn", "InstigatorType": "Self"})",
       R"("TargetType": "TargetSelf")");
  Move("a", "cut", "", R"("Type": "ApplyMoveCombatAbility", "MoveId": "bleed")");
  Move("a", "cut_self", "",
       R"("Type": "ApplyMoveCombatAbility", "MoveId": "bleed", "TargetType": "TargetSelf")");
  Move("a", "cut_none", "", R"("Type": "ApplyMoveCombatAbility", "MoveId": "no such move")");
  Move("a", "heal_cut", "", R"("Type": "RemoveMoveCombatAbility", "MoveId": "bleed", "AmountToRemove": 1,
                                "ApplyPerCharacter": true)");
  Move("a", "clean", "", R"("Type": "RemoveByTagAbility", "ModifierTag": "Debuff", "AmountToRemove": 2,
                             "TargetType": "EnemyAOE")");
  Load();
  Begin({"a"}, {"d", "d"});
  CombatantInstance& d = (*this)["d"];
  EXPECT_EQ(Use("cut_self", "a"), "Hit 0");
  EXPECT_EQ((*this)["a"].AppliedMoveList().front()->LifecycleInstance.currentTicks, 4);
  EXPECT_EQ(Use("cut", "d"), "Hit 0");
  EXPECT_EQ(Use("cut_none", "d"), "");
  ASSERT_EQ(d.AppliedMoveList().size(), 1);
  const std::shared_ptr<MoveInstance> older = d.AppliedMoveList().front();
  EXPECT_EQ(older->LifecycleInstance.currentTicks, 3);
  Use("cut", "d");
  Use("heal_cut", "d");
  ASSERT_EQ(d.AppliedMoveList().size(), 1);
  EXPECT_NE(d.AppliedMoveList().front(), older);

  for (const char* id : {"d", "d", "d2", "d2"}) {
    Apply(id, R"({"Type": "StunModifier", "Tag": "Debuff", "DisplayStatusEffectIcon": true})");
  }
  Apply("d", R"({"Type": "StunModifier", "Tag": "Debuff"})");
  Use("clean", "d");
  EXPECT_EQ(d.ModifierList().size() + (*this)["d2"].ModifierList().size(), 3) << "two of all that show";

  Apply("d", R"({"Type": "ImmunityModifier", "ImmunityType": "Debuff"})");
  EXPECT_EQ(Use("cut", "d"), "PositiveImmune 0");
}

TEST_F(AbilitiesTest, EffectsChangeHands) {
  Move("a", "steal", "", R"("Type": "StealModifierAbility", "AmountToSteal": 1, "StealPerCharacter": true,
                             "ModifierStat": "Any", "ApplyTo": "TargetSelf")");
  Move("a", "copy", "", R"("Type": "CopyModifierAbility", "AmountToCopy": 5, "ModifierStat": "Any",
                            "ApplyTo": "FriendlyAOE", "ApplyPerCharacter": true)");
  Load();
  Begin({"a", "b"}, {"d"});
  const char* buff = R"({"Type": "TauntModifier", "DisplayStatusEffectIcon": true})";
  const char* forTwoTurns = R"({"Type": "TickLifecycle", "Ticks": 2, "ExecutionType": "EndTurn"})";
  Apply("d", buff, forTwoTurns);
  Apply("d", buff, forTwoTurns);
  EXPECT_EQ(Use("steal", "d"), "Hit 0");
  EXPECT_EQ((*this)["d"].ModifierList().size(), 1);
  ASSERT_EQ((*this)["a"].ModifierList().size(), 1);
  EXPECT_EQ((*this)["a"].ModifierList().front()->LifecycleInstance.currentTicks, 3)
      << "this turn's end does not count";
  Use("copy", "d");
  EXPECT_EQ((*this)["d"].ModifierList().size(), 1);
  EXPECT_EQ((*this)["a"].ModifierList().size(), 2);
  EXPECT_EQ((*this)["b"].ModifierList().size(), 1);
}

TEST_F(AbilitiesTest, EffectsLastLongerOrEndSooner) {
  const std::string change = R"("Type": "ModifyTickLifecycleAbility", "ModifierTag": "Debuff", )";
  Move("a", "prolong", "", change + R"("AdjustmentValue": 3, "AdjustmentAction": "Addition")");
  Move("a", "shorten", "", change + R"("AdjustmentValue": 4, "AdjustmentAction": "Subtraction")");
  Load();
  Begin({"a"}, {"d"});
  const char* forOneTurn = R"({"Type": "TickLifecycle", "Ticks": 1, "ExecutionType": "EndTurn"})";
  Apply("d", R"({"Type": "StunModifier", "Tag": "Debuff", "DisplayStatusEffectIcon": true})", forOneTurn);
  Apply("d", R"({"Type": "StunModifier", "Tag": "Debuff"})", forOneTurn);
  const auto& effects = (*this)["d"].ModifierList();
  EXPECT_EQ(Use("prolong", "d"), "Hit 3");
  EXPECT_EQ(effects.front()->LifecycleInstance.currentTicks, 4);
  EXPECT_EQ(effects.back()->LifecycleInstance.currentTicks, 1) << "it does not show";
  EXPECT_EQ(Use("shorten", "d"), "Hit -4");
  EXPECT_EQ(effects.size(), 1);
}

TEST_F(AbilitiesTest, FriendsJoinAnAttackLater) {
  const std::string call = R"("Type": "QueueMoveCombatAbility", "TargetType": "FriendlyAOEExcludeSelf",
      "QueuedExecutionPhase": "EndTurn", "UseAssistTargeting": true)";
  Move("a", "call", "", call);
  Move("a", "call_in_death", "", call + R"(, "PhaseRequirement": "Death")");
  Load();
  Begin({"a", "b"}, {"d"});
  CombatantInstance& d = (*this)["d"];
  const auto assist = [&](MoveExecutionType event) {
    MoveHistoryList moves;
    (*this)["b"].ExecuteQueuedMoves(event, moves);
    return moves.empty() ? "" : moves.front()->actorId + " hits " + moves.front()->targetId;
  };
  EXPECT_EQ(Use("call", "d"), "Hit 0");
  EXPECT_EQ(assist(MoveExecutionType::BeginTurn), "");
  EXPECT_EQ(assist(MoveExecutionType::EndTurn), "b hits d");
  EXPECT_LT(d.CurrentHealth(), d.MaxHealth());
  EXPECT_EQ(Use("call_in_death", "d"), "");

  Apply("d", R"({"Type": "InvisibilityModifier"})");
  EXPECT_EQ(Use("call", "d"), "") << "nobody joins against whom it cannot see";
  EXPECT_EQ(assist(MoveExecutionType::EndTurn), "");
  Apply("b", R"({"Type": "TrueSightModifier"})");
  EXPECT_EQ(Use("call", "d"), "Hit 0");
  EXPECT_EQ(assist(MoveExecutionType::EndTurn), "b hits d");
}

}  // namespace
