#include "game/combat/rules/AbilityFactory.h"
#include "game/combat/rules/ApplyModifierAbility.h"
#include "game/combat/rules/MoveData.h"
#include "game/combat/sim/CombatUtils.h"
#include "tests/game/combat/Fixtures.h"

namespace {

// How rules are read from their records, and which mistakes they report.
using MoveRecordsTest = DataTest;

Json::Value Parse(const std::string& text) {
  return Json::Parser::Parse(text);
}

TEST_F(MoveRecordsTest, WhatIsMissingOrOfTheWrongKindHasItsDefault) {
  MoveData moves;
  moves.ReloadData(Parse(R"([
      {"Id": "one", "StatusEffectTag": "buff", "CanBeCopied": 0, "CanNotBeRemoved": 1, "VisibilityOrder": null,
       "Abilities": [{"Type": "damagecombatability"}, {"Type": "DeathCheckAbility"}, 7, {"Type": "HealCombatAbility"}],
       "Modifiers": [{"Type": "StunModifier", "CanBeCopied": null}, {"Type": "StatTargetModifier", "Tag": "Debuff"}],
       "Lifecycle": {"Type": "Odd"}},
      {"Id": "one", "Cooldown": 5}, {"Id": "two", "VisibilityOrder": 0}, "no record"])"));
  const MoveModel& one = *moves.GetMoveById("one");
  EXPECT_EQ(one.Cooldown, 0) << "the first of its id";
  EXPECT_EQ(one.StatusEffectTag, StatusEffectTagType::None);
  EXPECT_TRUE(one.CanBeCopied && !one.CanNotBeRemoved);
  EXPECT_EQ(one.VisibilityOrder, 1000);
  EXPECT_EQ(moves.GetMoveById("two")->VisibilityOrder, 0);
  EXPECT_EQ(one.GetAbilityTypes(), std::vector<std::string>{"HealCombatAbility"});
  EXPECT_EQ(one.Modifiers[0]->Tag, StatusEffectTagType::Buff);
  EXPECT_TRUE(one.Modifiers[0]->CanBeCopied);
  EXPECT_EQ(one.Modifiers[1]->Tag, StatusEffectTagType::None);
  EXPECT_EQ(one.LifeCycle->Type, "Odd");
  EXPECT_TRUE(moves.LoadMove("one")->IsAlive());
}

TEST_F(MoveRecordsTest, EffectsTakeTheIconsAndNamesThatTheyLack) {
  StatusEffectDetailsData details;
  details.ReloadData(Parse(R"({"StatModifierSpeedNegative": {"Icon": "snail", "Description": "slow"},
                               "DamageCombatAbility": {"Icon": "drop", "Description": "hurts"}})"));
  MoveData moves(&details);
  moves.ReloadData(Parse(R"([
      {"Id": "bleed", "Name": "own", "Abilities": [{"Type": "DamageCombatAbility", "Abilities": [
          {"Type": "ApplyModifierAbility", "Modifier": {"Type": "StatModifier", "Stat": "Speed", "StatValue": -1}},
          {"Type": "ApplyModifierAbility", "Modifier": {"Type": "StatModifier", "Stat": "Speed", "StatValue": 1, "Name": "quick"}}]}]},
      {"Id": "passive", "PassiveType": "Self", "Icon": "own", "Abilities": [{"Type": "DamageCombatAbility"}]},
      {"Id": "empty"}])"));
  const auto looks = [](const StatusEffectRecord& effect) { return effect.Icon + " " + effect.Name; };
  const auto applied = [&](size_t child) {
    const auto& ability = moves.GetMoveById("bleed")->FirstAbility()->Abilities.at(child);
    return looks(*dynamic_cast<const ApplyModifierAbility&>(*ability).Modifier);
  };
  EXPECT_EQ(looks(*moves.GetMoveById("bleed")), "drop own");
  EXPECT_EQ(looks(*moves.GetMoveById("passive")), "own hurts");
  EXPECT_EQ(looks(*moves.GetMoveById("empty")), " ");
  EXPECT_EQ(applied(0), "snail slow");
  EXPECT_EQ(applied(1), "combathud_statusicon_NotFound quick");
}

TEST_F(MoveRecordsTest, TextsFollowTheHerosUpgrades) {
  const auto move = MoveModel::Load(Parse(R"({"Id": "peck", "Name": "Peck", "Description": "Once",
      "CommonUpgrades": [{"MoveName": "II", "MoveDescription": "Twice"}, {"MoveName": "III", "MoveDescription": "Thrice"}],
      "AscensionUpgrades": [{"MoveDescription": "Hard"}]})"),
                                    nullptr);
  const auto texts = [&](const std::vector<CharacterInstance::MoveUpgradeInfo>& upgrades) {
    return move->GetName(upgrades) + ": " + move->GetDescription(upgrades);
  };
  EXPECT_EQ(texts({{"other", 1, 1}}), "Peck: Once");
  EXPECT_EQ(texts({{"other", 1, 1}, {"peck", 2, 1}}), "III: Thrice\nHard");
  EXPECT_EQ(texts({{"peck", 9, 0}}), "III: Thrice");
}

TEST_F(MoveRecordsTest, MovesCanBeReadFromAFolder) {
  const TemporaryFolder folder;
  WriteFile(folder.Path() + "/a.txt", R"({"Id": "a", "Synergy": "s", "InitialCooldown": 2})");
  WriteFile(folder.Path() + "/b.txt", "{");
  WriteFile(folder.Path() + "/c.json", R"({"Id": "c", "Synergy": "s"})");
  MoveData moves;
  moves.LoadEditor(folder.Path());
  const auto made = moves.GenerateMovesForSynergy("s");
  ASSERT_EQ(made.size(), 1);
  EXPECT_EQ(made[0]->CurrentCooldown(), 2);
  EXPECT_TRUE(problems.at(0).starts_with("Unable to parse Json File: " + folder.Path() + "/b.txt\n"));
}

TEST_F(MoveRecordsTest, RulesDescribeThemselvesAndTheirMistakes) {
  const struct {
    const char *record, *description, *mistakes;
  } abilities[] = {
      {R"("DamageCombatAbility", "StatModifier": "HP", "StatValue": 120)", ": None HP 120 None ",
       "• Scoring Type must be Percent when applying True Damage (HP).\n• Stat Value must be between 1 and "
       "100\n"},
      {R"("HealCombatAbility", "StatModifier": "HealMod", "StatValue": 1.5, "Overheals": true)",
       ": None HealMod 1.5 None Overheals ", ""},
      {R"("RemoveMoveCombatAbility", "MoveId": "bleed", "ApplyPerCharacter": true)",
       ": None bleed(0) Per character", "• Amount to remove field must be positive\n"},
      {R"("StealModifierAbility", "SpecifyModType": true, "StealPerCharacter": true, "ApplyTo": "All")",
       ": None 0  Per enemy to All  ",
       "'Modifier Type' cannot be null if you select 'Specify Modifier Type'."},
      {R"("AdjustCooldownAbility", "AdjustmentValue": 1)", ": None Basic None 1 ",
       "• Adjustment Action needs to be defined.\n"},
      {R"("ApplyModifierAbility", "Modifier": {"Type": "StunModifier"}, "ModifierLifecycle": {"Type": "TickLifecycle", "Ticks": -1})",
       " None - <b>StunModifier</b> ( <b>TickLifecycle</b>: -1 None ) ",
       "Modifier Lifecycle error(s)\n• The number of Ticks must be greater or equal to zero.\n"},
      {R"("AddShieldAbility", "ExecutionChance": 0, "Requirements": [{"Type": "SynergyRequirement"}])",
       ": None 0 None ",
       "• A child requirement is not valid.\n• Execution Chance must be grater than zero.\n"},
  };
  for (const auto& [record, description, mistakes] : abilities) {
    const auto ability = AbilityFactory::LoadAbility(
        Parse(R"({"HitChance": 1, "ExecutionChance": 1, "Type": )" + std::string(record) + "}"));
    EXPECT_EQ(ability->GetDescription(), ability->Type + "</b>" + description);
    EXPECT_EQ(ability->Validate(true, false), mistakes) << record;
  }
  const auto requirement = RequirementFactory::LoadRequirement(
      Parse(R"({"Type": "MoveRequirement", "Requirements": [{"Type": "SynergyRequirement"}]})"));
  EXPECT_EQ(requirement->GetDescription(), "MoveRequirement</b>: None(Alive) Owned  Present ");
  EXPECT_EQ(requirement->Validate(true), "• A child requirement is not valid.• Move Id cannot be empty.\n");
}

TEST_F(MoveRecordsTest, TheViewOrdersEffectsAndMirrorsPositions) {
  std::vector<StatusEffectSnapshot> effects;
  for (const int32_t order : {1000, 5, 20, 1001}) {
    const auto modifier = ModifierFactory::LoadModifier(
        Json::Value::Object({{"Type", "StunModifier"}, {"VisibilityOrder", order}}));
    effects.emplace_back(CharacterModifier(modifier, std::make_shared<Lifecycle>(), {}));
  }
  CombatUtils::GetStatusEffectListUISorted(effects);
  std::string orders;
  for (const StatusEffectSnapshot& effect : effects) orders += std::to_string(effect.VisibilityOrder) + " ";
  EXPECT_EQ(orders, "1000 1001 20 5 ");
  EXPECT_TRUE(
      CombatUtils::AppliesToPerformerPosition(4, ChoreoTargetPosition::One, BattleWords::DefenderFactionID));
  EXPECT_FALSE(
      CombatUtils::AppliesToPerformerPosition(4, ChoreoTargetPosition::One, BattleWords::AttackerFactionID));
}

}  // namespace
