#include "game/combat/rules/TargetModifiers.h"
#include "tests/game/combat/Fixtures.h"

namespace {

// How modifiers change moves and abilities. The first hero uses its moves on the others.
class ModifiersTest : public BattleTest {
 protected:
  ModifiersTest() {
    Hero("a", R"("StrBase": 100, "SpeedBase": 200)");
    Hero("b");
    Hero("d");
  }

  std::shared_ptr<MoveHistory> Use(const std::string& id, const std::string& target) {
    return BattleTest::Use("a", id, target);
  }
};

TEST_F(ModifiersTest, AddToTheNumbersOfMovesAndAbilities) {
  const std::string lasting = R"("Type": "ApplyModifierAbility", "Modifier": {"Type": "TauntModifier"},
      "ModifierLifecycle": {"Type": "TickLifecycle", "Ticks": 2, "ExecutionType": "EndTurn"}, )";
  Move("a", "push",
       R"("Modifiers": [{"Type": "TurnMeterValueModifier", "Value": 50, "ScoringType": "Percent"}])",
       R"("Type": "ModifyTurnMeterAbility", "Percentage": 20, "Modifiers": [{"Type": "TurnMeterValueModifier",
          "Value": 10, "ScoringType": "Flat", "Modifiers":
          [{"Type": "TurnMeterValueModifier", "Value": 100, "ScoringType": "Percent"}]}])");
  Move("a", "rarely", "", R"("ExecutionChance": 80, "Modifiers":
       [{"Type": "ExecutionChanceModifier", "Value": -100, "ScoringType": "Percent"}])");
  Move("a", "long", "", lasting + R"("Modifiers": [{"Type": "TickLifecycleModifier", "AdjustmentValue": 3,
       "AdjustmentAction": "Addition", "Modifiers": [{"Type": "TickLifecycleModifier", "AdjustmentValue": 1,
       "AdjustmentAction": "Subtraction"}]}])");
  Move("a", "slowly", R"("Cooldown": 3, "Modifiers": [{"Type": "MaxCooldownModifier", "AdjustmentValue": 2,
       "AdjustmentAction": "Addition"}])");
  Load();
  Begin({"a"}, {"d"});
  CombatantInstance& d = (*this)["d"];
  d.SetSpeed(0);
  Use("push", "d");
  EXPECT_FLOAT_EQ(d.CurrentSpeed(), d.MaxSpeed() * 0.5f) << "20, half of it, and twice 10";
  for (int i = 0; i < 20; ++i) EXPECT_EQ(Use("rarely", "d"), nullptr);
  Use("long", "d");
  EXPECT_EQ(d.ModifierList().back()->LifecycleInstance.currentTicks, 4);
  EXPECT_TRUE(d.ModifierList().back()->Modifier->Modifiers.empty());

  Apply("a", R"({"Type": "MaxCooldownModifier", "AdjustmentValue": 1, "AbilityType": "Super",
                 "AdjustmentAction": "Subtraction"})");
  Use("slowly", "d");
  EXPECT_EQ((*this)["a"].GetMoveById("slowly")->CurrentCooldown(), 3 + 2 - 1 + 1)
      << "this turn does not count";
}

TEST_F(ModifiersTest, NarrowDownTheTargets) {
  Move("nobody", "bleed", R"("StatusEffectTag": "Debuff", "AbilityType": "Bleed")");
  Move("a", "cut", "", R"("Type": "ApplyMoveCombatAbility", "MoveId": "bleed")");
  Move("a", "slow", "", R"("Type": "ApplyModifierAbility", "Modifier":
       {"Type": "StatModifier", "Stat": "Speed", "Tag": "Debuff"})");
  Move("a", "peck");
  Load();
  Begin({"a", "b"}, {"d", "d", "d"});
  Use("cut", "d");
  Use("slow", "d2");
  Use("peck", "d3");
  Apply("b", R"({"Type": "TauntModifier"})");

  const struct {
    const char *filter, *left;
  } cases[] = {
      {R"("HasModifierTargetModifier", "ModifierType": "StatModifier", "Stat": "Speed", "Tag": "None")",
       "d2"},
      {R"("HasModifierTargetModifier", "ModifierType": "StatModifier", "Stat": "Strength", "Tag": "None")",
       ""},
      {R"("HasModifierTargetModifier", "ModifierType": "StatModifier", "Stat": "Speed")", ""},
      {R"("HasAppliedMoveTargetModifier", "AbilityTypeToCheck": "Bleed", "Tag": "Debuff")", "d"},
      {R"("HasTagTargetModifier")", "b"},
      {R"("HasTagTargetModifier", "Tag": "None")", "b d d2"},
      {R"("StatTargetModifier", "Stat": "HP", "ScoringType": "Percent", "ConditionalType": "Lower",
          "StatValue": 100)",
       "d3"},
      {R"("AffectedByAbilityTargetModifier", "AbilityType": "DamageCombatAbility", "ExecutionType": "Selected")",
       "d3"},
      {R"("AffectedByAbilityTargetModifier", "AbilityType": "DamageCombatAbility", "ExecutionType": "Death")",
       ""},
      {R"("AffectedByTagTargetModifier", "TagToCheck": "Debuff")", "d d2"},
      {R"("ReceivedTagTargetModifier", "TagToCheck": "Debuff")", ""},
      {R"("ReceivedTagTargetModifier", "TagToCheck": "Debuff", "ExecutionType": "Selected")", "d d2"},
      {R"("AppliedModifierTargetModifier", "TargetType": "EnemyAOE", "ModifierType": "StatModifier",
          "ExecutionType": "Selected")",
       "a"},
      {R"("AppliedStatModifierTargetModifier", "TargetType": "FriendlyAOE", "Stat": "Speed",
          "ExecutionType": "Selected")",
       ""},
      {R"("AppliedTagTargetModifier", "TargetType": "EnemyAOE", "AppliedTag": "Debuff",
          "ExecutionType": "Selected")",
       "d d2"},
  };
  CombatantList everybody;
  model->GetCurrentCombatants(everybody);
  const Borrowed<MoveExecutionInfo> execInfo;
  execInfo->Setup((*this)["a"], &everybody, &(*this)["d"], &used, MoveExecutionType::Selected);
  for (const auto& each : cases) {
    DataReading reading;
    const auto rule =
        LoadRule<Modifier>(Json::Parser::Parse("{\"Type\": " + std::string(each.filter) + "}"), reading);
    CombatantList targets = everybody;
    dynamic_cast<const ITargetModifier&>(*rule).FilterTargets(targets, *execInfo);
    std::string left;
    for (const CombatantInstance* target : targets) left += (left.empty() ? "" : " ") + target->Id();
    EXPECT_EQ(left, each.left) << each.filter;
  }
}

}  // namespace
