#include "tests/game/combat/Fixtures.h"

namespace {

// The conditions under which the first hero can use a move on the second.
class RequirementsTest : public BattleTest {
 protected:
  RequirementsTest() {
    Hero("a", R"("SpeedBase": 200)", R"("tags": ["Bird"], "synergies": ["a", "pack"])");
    Hero("b", "", R"("synergies": ["b", "pack"])");
    Hero("d");
    Move("a", "peck");
    Move("a", "stun", "",
         R"("Type": "ApplyModifierAbility", "Modifier": {"Type": "StunModifier", "Tag": "Debuff"},
         "Abilities": [{"Type": "AddShieldAbility"}])");
    Move("a", "slow", "",
         R"("Type": "ApplyModifierAbility", "Modifier": {"Type": "StatModifier", "Stat": "Speed",
         "Tag": "Debuff"})");
    Move("a", "cut", "", R"("Type": "ApplyMoveCombatAbility", "MoveId": "bleed")");
    Move("nobody", "bleed", R"("StatusEffectTag": "Debuff", "DisplayStatusEffectIcon": true)");
    Load();
    Start();
  }
  void Start() {
    Begin({"a", "b"}, {"d", "d"});
    everybody.clear();
    model->GetCurrentCombatants(everybody);
  }

  bool Meets(const std::string& record, const std::string& target = "d", const std::string& actor = "a") {
    DataReading reading;
    const auto requirement =
        LoadRule<Requirement>(Json::Parser::Parse("{\"Type\": " + record + "}"), reading);
    if (!requirement) throw std::invalid_argument(record);
    const Borrowed<MoveExecutionInfo> execInfo;
    execInfo->Setup((*this)[actor], &everybody, &(*this)[target], &history, MoveExecutionType::Selected);
    execInfo->instigator = &(*this)["d"];
    return requirement->MeetsRequirement(*execInfo);
  }
  void Use(const std::string& id, const std::string& target) {
    const Borrowed<MoveExecutionInfo> execInfo;
    execInfo->Setup((*this)["a"], &everybody, &(*this)[target], &history, MoveExecutionType::Selected);
    (*this)["a"].GetMoveById(id)->TryExecute(*execInfo);
  }
  struct Case {
    const char* requirement;
    bool isMet;
  };
  void Check(std::initializer_list<Case> cases) {
    for (const Case& each : cases) EXPECT_EQ(Meets(each.requirement), each.isMet) << each.requirement;
  }

  CombatantList everybody;
  MoveHistoryList history;
};

TEST_F(RequirementsTest, AskWhatCombatantsAre) {
  CombatantInstance& d = (*this)["d"];
  d.ReceiveDamage(d.MaxHealth() / 2 + 1, false);
  Apply("d", R"({"Type": "StunModifier", "Tag": "Debuff", "DisplayStatusEffectIcon": true})");
  Apply("d", R"({"Type": "StunModifier", "Tag": "Debuff"})");
  Use("cut", "d");
  Check({
      {R"("StatRequirement", "TargetType": "EnemySingle", "Stat": "HP", "ScoringType": "Percent",
          "ConditionalType": "Lower", "StatValue": 50, "MinCombatantsToPass": "All")",
       true},
      {R"("StatRequirement", "TargetType": "EnemyAOE", "Stat": "HP", "ScoringType": "Percent",
          "ConditionalType": "Lower", "StatValue": 50, "MinCombatantsToPass": "All")",
       false},
      {R"("StatRequirement", "TargetType": "EnemyAOE", "Stat": "HP", "ScoringType": "Percent",
          "ConditionalType": "Lower", "StatValue": 50, "MinCombatantsToPass": "One")",
       true},
      {R"("StatRequirement", "MinCombatantsToPass": "All")", true},
      {R"("StatRequirement", "MinCombatantsToPass": "One")", false},
      {R"("TagRequirement", "TargetType": "EnemySingle", "ModifierTag": "Debuff", "CheckCondition": "Equal",
          "ModifierCount": 2)",
       true},
      {R"("SynergyRequirement", "TargetType": "FriendlyAOE", "Synergy": "pack")", true},
      {R"("SynergyRequirement", "TargetType": "FriendlyAOE", "Synergy": "a")", false},
      {R"("CharacterTagRequirement", "TargetType": "TargetSelf", "Tag": "Bird")", true},
      {R"("CharacterTagRequirement", "TargetType": "FriendlyAOE", "Tag": "Bird")", false},
      {R"("CharacterAffinityRequirement", "TargetType": "All", "DamageType": "DamageTypeA")", true},
      {R"("CharacterAffinityRequirement", "TargetType": "All", "DamageType": "DamageTypeA, DamageTypeB")",
       false},
      {R"("GearRequirement", "GearId": "none", "ConditionalType": "HigherOrEqual")", true},
      {R"("GearRequirement", "GearId": "none", "ConditionalType": "HigherOrEqual", "TargetValue": 1)", false},
  });
}

TEST_F(RequirementsTest, OnlyApplyWhileTheirOwnAreMet) {
  const std::string never = R"("Requirements": [{"Type": "GearRequirement"}])";
  EXPECT_FALSE(Meets(R"("StatRequirement", "MinCombatantsToPass": "One")"));
  EXPECT_TRUE(Meets(R"("StatRequirement", "MinCombatantsToPass": "One", )" + never));
  EXPECT_FALSE(Meets(R"("GearRequirement", )" + never)) << "asked all the same";

  const std::string roll = R"("RandomRollRequirement", "RollChance": -1)";
  EXPECT_FALSE(Meets(roll));
  EXPECT_TRUE(Meets(roll + ", " + never));
  EXPECT_TRUE(Meets(R"("RandomRollRequirement", "RollChance": 99)"));
  const auto numberAfter = [&](const std::string& requirement) {
    Start();
    if (!requirement.empty()) Meets(requirement);
    return model->Random().Range(0, 1 << 30);
  };
  EXPECT_NE(numberAfter(roll), numberAfter(""));
  EXPECT_EQ(numberAfter(roll + ", " + never), numberAfter("")) << "no roll";
}

TEST_F(RequirementsTest, NobodyStrikesBackAtWhomItCannotSee) {
  const char* counter = R"("CounterFilterRequirement")";
  EXPECT_TRUE(Meets(counter));
  Apply("d", R"({"Type": "InvisibilityModifier"})");
  EXPECT_FALSE(Meets(counter));
  Apply("b", R"({"Type": "TrueSightModifier"})");
  EXPECT_TRUE(Meets(counter, "d", "b"));
  Apply("d", R"({"Type": "TauntModifier"})");
  EXPECT_TRUE(Meets(counter));
}

TEST_F(RequirementsTest, CountModifiers) {
  Apply("d", R"({"Type": "StunModifier", "DisplayStatusEffectIcon": true})");
  Apply("d2", R"({"Type": "StunModifier"})");
  Apply("d",
        R"({"Type": "StatModifier", "Stat": "Speed", "Tag": "Debuff", "DisplayStatusEffectIcon": true})");
  Apply("d", R"({"Type": "StatModifier", "Stat": "Strength", "DisplayStatusEffectIcon": true})");
  const std::string stunned =
      R"(, "TargetType": "EnemyAOE", "ModifierType": "StunModifier", "Stat": "Speed", "CheckCondition": "Higher")";
  EXPECT_FALSE(Meets(R"("ModifierTypeRequirement")" + stunned));
  EXPECT_TRUE(Meets(R"("ModifierTypeRequirement", "TargetCheckType": "AllCombatants")" + stunned));
  EXPECT_TRUE(Meets(R"("ModifierTypeCombatantsRequirement", "MinCombatantsToPass": "One")" + stunned));
  EXPECT_FALSE(Meets(R"("ModifierTypeCombatantsRequirement", "MinCombatantsToPass": "Two")" + stunned));
  Check({
      {R"("ModifierTypeRequirement", "TargetType": "EnemySingle", "ModifierType": "StatModifier", "Stat": "Speed",
          "CheckCondition": "Equal", "ModifierCount": 1)",
       true},
      {R"("ModifierAndTagRequirement", "TargetType": "EnemySingle", "ModifierType": "StatModifier", "Stat": "Speed",
          "CheckCondition": "Equal", "ModifierCount": 1, "Tag": "Buff")",
       false},
  });
}

TEST_F(RequirementsTest, LookThroughMoves) {
  Use("cut", "d");
  Check({
      {R"("MoveRequirement", "TargetType": "EnemySingle", "MoveId": "bleed")", false},
      {R"("MoveRequirement", "TargetType": "EnemySingle", "MoveId": "bleed", "MoveListToCheck": "All")",
       true},
      {R"("MoveRequirement", "TargetType": "TargetSelf", "MoveId": "peck", "MoveListToCheck": "Applied",
          "CheckCondition": "NotPresent")",
       true},
      {R"("MoveUpgradeRequirement", "TargetType": "TargetSelf", "MoveId": "unknown")", false},
      {R"("AbilityRequirement", "TargetType": "TargetSelf", "AbilityType": "AddShieldAbility",
          "CheckCondition": "Equal", "MoveCount": 1)",
       true},
      {R"("AbilityRequirement", "TargetType": "EnemyAOE", "AbilityType": "DamageCombatAbility",
          "CheckCondition": "HigherOrEqual", "MoveCount": 2)",
       false},
      {R"("AbilityRequirement", "TargetType": "EnemyAOE", "AbilityType": "DamageCombatAbility",
          "CheckCondition": "HigherOrEqual", "MoveCount": 2, "TargetCheckType": "AllCombatants")",
       true},
  });
}

TEST_F(RequirementsTest, LookBackOnTheBattle) {
  const std::string among =
      R"(, "TargetType": "EnemyAOE", "ExecutionType": "Selected", "MinCombatantsToPass": )";
  const std::string kinds[] = {
      R"("AffectedByApplyModifierRequirement", "ModifierType": "StunModifier")",
      R"("AffectedByApplyStatModifierRequirement", "Stat": "Speed")",
      R"("AffectedByModifierAndTagRequirement", "Stat": "Speed", "Tag": "Debuff")",
      R"("AffectedByApplyTagRequirement", "Tag": "Debuff")",
  };
  for (const std::string& kind : kinds) EXPECT_FALSE(Meets(kind + among + R"("One")")) << kind;
  Use("cut", "d");
  EXPECT_TRUE(Meets(kinds[3] + among + R"("One")")) << "moves have tags, too";
  Use("stun", "d");
  Use("slow", "d");
  for (const std::string& kind : kinds) {
    EXPECT_TRUE(Meets(kind + among + R"("One")")) << kind;
    EXPECT_FALSE(Meets(kind + among + R"("All")")) << kind;
    EXPECT_FALSE(Meets(kind + among + R"("One", "AbilityResult": "Miss")")) << kind;
    EXPECT_FALSE(Meets(kind + among + R"("One", "CheckMoveExecType": true, "MoveExecutionType": "Death")"))
        << kind;
  }
  EXPECT_FALSE(Meets(R"("AffectedByModifierAndTagRequirement", "Stat": "Speed")" + among + R"("One")"));
}

TEST_F(RequirementsTest, KnowWhoWasHitInThisTurn) {
  const std::string hit =
      R"("AffectedByAbilityRequirement", "TargetType": "EnemyAOE", "ExecutionType": "Selected", "AbilityType": )";
  const std::string by = R"("DamageCombatAbility", "MinCombatantsToPass": )";
  EXPECT_FALSE(Meets(hit + by + R"("One")"));
  Use("peck", "d");
  model->QueueMoveHistory(history);
  EXPECT_TRUE(Meets(hit + by + R"("One")"));
  EXPECT_FALSE(Meets(hit + by + R"("All")"));

  const std::string died = hit + R"("DeathCombatAbility", "MinCombatantsToPass": "One")";
  EXPECT_FALSE(Meets(died));
  (*this)["d"].ReceiveDamage(100000, false);
  EXPECT_TRUE(Meets(died)) << "it is about to";
}

TEST_F(RequirementsTest, MovesNameTheirMistakes) {
  MoveModel move;
  move.Id = "peck";
  move.Name.assign("Peck");
  move.Description.assign("Once");
  move.CommonUpgrades = {{.LevelReq = -1, .CurrencyCosts = {{"no currency", 0}}}};
  move.CommonUpgrades[0].MoveName.assign("Peck hard");
  move.CommonUpgrades[0].MoveDescription.assign("Twice");
  EXPECT_EQ(move.Validate(true),
            "• The Upgrade Description field cannot be empty in Common Upgrade 1.\n"
            "• The Level Req field must be greater or equal than zero in Common Upgrade 1.\n"
            "• The Id specified is not a valid currency in Common Upgrade 1. Currency Cost 1.\n"
            "• The Amount field must be greater than zero in Common Upgrade 1. Currency Cost 1.\n");
  EXPECT_EQ(move.GetName(0) + move.GetName(1) + move.GetDescription(1, 0), "PeckPeck hardTwice");
}

}  // namespace
