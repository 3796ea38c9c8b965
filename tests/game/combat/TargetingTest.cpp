#include "engine/base/Random.h"
#include "game/cellar/Files.h"
#include "game/combat/sim/AICharacterController.h"
#include "game/combat/sim/AICharacterControllerV2.h"
#include "game/combat/sim/AIMoveCancelFilter.h"
#include "game/combat/sim/CombatSimHelpers.h"
#include "game/combat/sim/TargetUtils.h"
#include "tests/game/combat/Fixtures.h"

namespace {

class TargetingTest : public BattleTest {
 protected:
  static std::string Ids(const CombatantList& combatants) {
    std::string ids;
    for (const CombatantInstance* combatant : combatants) ids += (ids.empty() ? "" : " ") + combatant->Id();
    return ids;
  }
  // The possible targets of "a".
  std::string Candidates(AbilityTargetType type) {
    CombatantList found;
    TargetUtils::GetTargetsByTargetType((*this)["a"], type, Everybody(), found);
    return Ids(found);
  }
};

TEST_F(TargetingTest, TauntsDrawAndInvisibilityAverts) {
  Hero("a");
  Hero("d");
  Load();
  Begin({"a", "a"}, {"d", "d", "d"});
  Apply("d2", R"({"Type": "InvisibilityModifier"})");
  EXPECT_EQ(Candidates(AbilityTargetType::EnemySingle), "d d3");
  Apply("d3", R"({"Type": "InvisibilityModifier"})");
  Apply("d3", R"({"Type": "TauntModifier"})");
  EXPECT_EQ(Candidates(AbilityTargetType::EnemySingle), "d3");
  EXPECT_EQ(Candidates(AbilityTargetType::EnemyAOE), "d3 d d2");
  EXPECT_EQ(Candidates(AbilityTargetType::AnyExcludeSelf), "d3 a2");
  Apply("a", R"({"Type": "TrueSightModifier"})");
  EXPECT_EQ(Candidates(AbilityTargetType::EnemySingle), "d3 d d2");
  EXPECT_EQ(Candidates(AbilityTargetType::All), "d3 d d2 a a2");
  for (const char* id : {"d", "d3"}) (*this)[id].ReceiveDeath();
  EXPECT_EQ(Candidates(AbilityTargetType::EnemySingle), "d2") << "the hidden, when nobody else is left";
}

TEST_F(TargetingTest, SearchesKeepTheBest) {
  Hero("a", R"("StrBase": 10)");
  Hero("b", R"("StrBase": 30)");
  Load();
  Begin({"a"}, {"b", "a", "b"});
  (*this)["b2"].ReceiveDamage(500, false);
  const CombatantList enemies{&(*this)["b"], &(*this)["a2"], &(*this)["b2"]};
  const std::pair<SearchCondition, const char*> cases[] = {
      {{AISearchType::StrMod, AIConditionType::Highest}, "b b2"},
      {{AISearchType::StrMod, AIConditionType::Lowest}, "a2"},
      {{AISearchType::CurrentHpPercent, AIConditionType::Lowest}, "b2"},
      {{AISearchType::HitPoints, AIConditionType::Highest}, "b a2 b2"},
      {{AISearchType::GearScore, AIConditionType::Highest}, "b a2 b2"},
  };
  for (const auto& [condition, expected] : cases) {
    CombatantList found;
    TargetUtils::FilterTargetsBySearchCondition((*this)["a"], condition, enemies, found);
    EXPECT_EQ(Ids(found), expected);
  }
}

TEST_F(TargetingTest, ThePlainAIStrikesTheWeakestItIsStrongAgainst) {
  using DamageType = BattleWords::DamageType;
  Hero("a");
  Hero("b", "", R"("damageType": "DamageTypeB")");
  Load();
  config.attackMatchups = {{DamageType::DamageTypeA, {{DamageType::DamageTypeB, AttackSeverity::Strong}}}};
  Begin({"a"}, {"a", "b", "b"});
  (*this)["a2"].ReceiveDamage(900, false);
  (*this)["b2"].ReceiveDamage(100, false);
  Turns(1);
  EXPECT_EQ(fight->Histories().front()->targetId, "b2");
}

TEST_F(TargetingTest, NoMoveGivesTheTurnAway) {
  Hero("a");
  Move("a", "slash", R"("AbilityType": "Heavy")");
  Load();
  Begin({"a"}, {"a"});
  Apply("a", R"({"Type": "EnrageModifier"})");
  EXPECT_EQ(Turns(3), "a a2 a");
  EXPECT_EQ((*this)["a2"].CurrentHealth(), 1000) << "the enraged know only their basic move";
  EXPECT_EQ((*this)["a"].CurrentHealth(), 900);
}

TEST_F(TargetingTest, ProfilesWeighTheKindsOfMoves) {
  AIProfileData profiles;
  profiles.ReloadData(Json::Parser::Parse(
      R"({"bold": [[1, 3]], "even": [[5, 0, 0, 5, 0, 0, 0, 0, 0, 0, 0, 0, 33]], "odd": 7, "empty": []})"));
  AIProfileMask all;
  all.fill(true);
  Random::SetSeed(1);
  constexpr int rounds = 20000;
  const auto share = [&](const char* name, auto counts) {
    int count = 0;
    for (int i = 0; i < rounds; ++i) count += counts(profiles.EvaluateAIProfile(name, AISet::Basic, all));
    return static_cast<float>(count) / rounds;
  };
  const auto isBasic = [](const AIProfileResultData& result) {
    return result.moveType == AbilityMoveType::Basic;
  };
  EXPECT_NEAR(share("bold", isBasic), 1 / 3.0f, 0.01f);
  EXPECT_NEAR(share("even", isBasic), 5 / 9.0f, 0.01f);
  EXPECT_NEAR(share("even", [](const AIProfileResultData& result) { return result.optimal; }), 33 / 99.0f,
              0.01f);
  for (const char* name : {"odd", "empty", "unknown"}) EXPECT_EQ(share(name, isBasic), 1);
  all[0] = false;
  EXPECT_EQ(share("bold", isBasic), 0);
}

TEST_F(TargetingTest, TheProfiledAIUsesWhatItCan) {
  Hero("a");
  Move("a", "strike");
  Move("a", "slash", R"("AbilityType": "Heavy", "Cooldown": 3)");
  Load();
  files[Files::aiProfileFile] = R"({"plain": [[0, 1]]})";
  progression.ReloadData(files.Loader());
  Begin({"a"}, {"a"});
  (*this)["a"].SetController(CharacterControllerType::AICharacterControllerV2);
  std::string used;
  for (int i = 0; i < 9; ++i) {
    Turns(1);
    if (fight->Combatant().Id() == "a") used += std::string(fight->Histories().front()->moveId) + " ";
  }
  EXPECT_EQ(used, "slash strike strike strike slash ")
      << "without a weight that counts, the first move there is";
}

// A filter that is not for the combatant's AI profile also removes the move.
TEST_F(TargetingTest, TheProfiledAIHoldsMovesBack) {
  Hero("a");
  Hero("odd", "", R"("AIProfile": "odd", "synergies": ["a"])");
  Move("a", "strike");
  Move("a", "heal", R"("AbilityType": "Heavy")",
       R"("Type": "HealCombatAbility", "TargetType": "FriendlyAOE")");
  for (const auto& [kind, modifier] : {std::pair("Super", "Taunt"), std::pair("Epic", "Invisibility")}) {
    Move("a", modifier, R"("AbilityType": ")" + std::string(kind) + "\"",
         R"("Type": "ApplyModifierAbility", "TargetType": "TargetSelf", "Modifier": {"Type": ")" +
             std::string(modifier) + "Modifier\"}");
  }
  Load();
  files[Files::combatAITuning] = R"({"TauntFilterProfileID": ["plain"], "HealFilterProfileID": ["plain"],
      "InvisibilityFilterProfileID": ["plain"], "PercentChanceToCancelTauntWhenAlone": 100,
      "PercentChanceToCancelTauntWhenAnotherTauntActive": 100, "PercentChanceToCancelInvisibilityWhenAlone": 100,
      "AverageTeamPercentHealthBelowWhichAiHeals": 70, "LowestTeammatePercentHealthBelowWhichAiHeals": 50})";
  aiTuning.ReloadData(files.Loader());
  const auto open = [&](const std::string& id) {
    CombatantInstance::MoveEntries moves;
    (*this)[id].FindAvailableAIMoves(moves, Everybody(), used);
    const AIProfileMask mask =
        AIMoveCancelFilter::BuildAiProfileMask((*this)[id], Everybody(), Everybody(), used, moves);
    std::string kinds;
    for (size_t i = 0; i < mask.size(); ++i) kinds += mask[i] ? std::to_string(i) : "";
    return kinds;
  };
  Begin({"a", "odd"}, {"a"});
  EXPECT_EQ(open("a"), "023");
  EXPECT_EQ(open("a2"), "0") << "alone";
  (*this)["odd"].ReceiveDamage(499, false);
  EXPECT_EQ(open("a"), "023");
  (*this)["odd"].ReceiveDamage(1, false);
  EXPECT_EQ(open("a"), "0123");
  EXPECT_EQ(open("odd"), "0");
  EXPECT_TRUE(AICharacterController::ShouldUseTaunt((*this)["a"], Everybody()));
  Apply("odd", R"({"Type": "StatModifier", "Modifiers": [{"Type": "TauntModifier"}]})");
  EXPECT_EQ(open("a"), "013");
  EXPECT_FALSE(AICharacterController::ShouldUseTaunt((*this)["a"], Everybody()));

  files[Files::combatAITuning] = "{";
  aiTuning.ReloadData(files.Loader());
  EXPECT_TRUE(problems.back().starts_with("Unable to load combatAITuning file: "));
  EXPECT_EQ(open("a"), "013") << "as it was";
}

TEST_F(TargetingTest, ThePlainAIUsesAMoveOnlyWhereItHelps) {
  Hero("a", R"("SpeedBase": 200)");
  Hero("b");
  Move("a", "strike");
  Move("a", "heal", "", R"("Type": "HealCombatAbility", "TargetType": "FriendlySingle")");
  Move("a", "revive", "", R"("Type": "ReviveCombatAbility", "TargetType": "FriendlySingle")");
  Move("a", "stun", "", R"("Type": "ApplyModifierAbility", "Modifier": {"Type": "StunModifier"})");
  Load();
  for (const auto& [damage, choice] :
       {std::pair(0, "strike b2"), std::pair(1, "heal b"), std::pair(1000, "revive b")}) {
    Begin({"a", "b"}, {"b"});
    (*this)["b"].ReceiveDamage(damage, false);
    if (damage == 1000) (*this)["b"].ReceiveDeath();
    Turns(1);
    const MoveHistory& chosen = *fight->Histories().front();
    EXPECT_EQ(std::string(chosen.moveId) + " " + chosen.targetId, choice);
  }
}

TEST_F(TargetingTest, TheTutorialsClosingMoveSparesMostAndEndsTheBattle) {
  Hero("elder_ftue", R"("SpeedBase": 200)");
  Hero("proto_orumbrant_b");
  Hero("d");
  Move("elder_ftue", "FtueEND", "", R"("TargetType": "EnemyAOE")");
  Load();
  Begin({"elder_ftue"}, {"d", "proto_orumbrant_b"});
  EXPECT_EQ((*this)["elder_ftue"].Controller()->Type(), CharacterControllerType::FTUEAICharacterController);
  EXPECT_EQ(Turns(5), "elder_ftue");
  EXPECT_EQ((*this)["d"].CurrentHealth(), 1000);
  EXPECT_EQ((*this)["proto_orumbrant_b"].CurrentHealth(), 900);
}

TEST_F(TargetingTest, AbilitiesFindWhomTheyReach) {
  Hero("a");
  Hero("d");
  Load();
  Begin({"a", "a", "a"}, {"d", "d"});
  const CombatantList everybody = Everybody();
  MoveHistoryList history;
  MoveExecutionInfo info;
  info.Setup((*this)["a"], &everybody, &(*this)["a2"], &history, MoveExecutionType::Selected);
  const auto reached = [&](AbilityTargetType type) {
    CombatantList targets;
    CombatSimHelpers::GetTargetsFromExecInfo(info, type, targets);
    return Ids(targets);
  };
  const std::pair<AbilityTargetType, const char*> cases[] = {
      {AbilityTargetType::EnemySingle, ""},
      {AbilityTargetType::FriendlySingle, "a2"},
      {AbilityTargetType::Teammate, "a2"},
      {AbilityTargetType::FriendlyAOEExcludeSelf, "a2 a3"},
      {AbilityTargetType::Any, "a2"},
      {AbilityTargetType::FriendlyAOEExcludeMainTarget, "a a3"},
      {AbilityTargetType::AllExcludeSelf, "a2 a3 d d2"},
      {AbilityTargetType::Caster, "a"},
      {AbilityTargetType::ParentAbilityHit, ""},
  };
  for (const auto& [type, expected] : cases) EXPECT_EQ(reached(type), expected) << Json::NameOf(type);

  // "d2" has hit the actor, "d" has missed.
  Turns(4);
  for (const char* id : {"d", "d2"}) {
    const auto blow = std::make_shared<MoveHistory>();
    blow->actorId = id;
    blow->targetId = "a3";
    blow->executionType = MoveExecutionType::Selected;
    const bool hits = blow->actorId == "d2";
    blow->abilityHistoryList = {
        {.abilityType = "DamageCombatAbility",
         .executionList = {
             {hits ? AbilityExecutionResultType::Hit : AbilityExecutionResultType::Miss, 0, "a"}}}};
    history.push_back(blow);
  }
  EXPECT_EQ(reached(AbilityTargetType::EnemyAttacker), "d2");
  EXPECT_EQ(reached(AbilityTargetType::Caster), "d");
  EXPECT_EQ(reached(AbilityTargetType::CasterTarget), "a3");
}

TEST_F(TargetingTest, StatusEffectsAreCollectedByTagAndNumber) {
  Hero("a");
  Load();
  Begin({"a", "a", "a"}, {"a"});
  const std::string debuff = R"({"Type": "StunModifier", "Tag": "Debuff", "DisplayStatusEffectIcon": true)";
  for (const char* id : {"a", "a2", "a3"}) {
    Apply(id, debuff + "}");
    Apply(id, debuff + R"(, "CanNotBeRemoved": true})");
    Apply(id, debuff + "}");
    Apply(id, R"({"Type": "StunModifier", "Tag": "Debuff"})");
  }
  const CombatantList everybody = Everybody();
  using Filter = CombatSimHelpers::EffectFilter;
  const auto count = [&](const Filter& filter, int32_t amount, bool perCharacter) {
    CombatantModifierPairs pairs;
    CombatSimHelpers::GetModifiersFromCombatants(everybody, filter, amount, perCharacter, pairs);
    return pairs.size();
  };
  EXPECT_EQ(count({.tag = StatusEffectTagOptions::Debuff, .forRemoval = true}, 9, false), 6);
  EXPECT_EQ(count({.tag = StatusEffectTagOptions::BuffDebuff}, 9, false), 9);
  EXPECT_EQ(count({.tag = StatusEffectTagOptions::Debuff}, 2, false), 2);
  EXPECT_EQ(count({.tag = StatusEffectTagOptions::Debuff}, 2, true), 6);
  EXPECT_EQ(count({.tag = StatusEffectTagOptions::Buff}, 2, true), 0);
  EXPECT_EQ(count({.modifierType = "TauntModifier"}, 2, true), 0);
  Apply("a2", debuff + "}");
  EXPECT_EQ(CombatSimHelpers::GetCombatantWithMostModifiers(everybody, StatusEffectTagOptions::Debuff, true),
            &(*this)["a2"]);
}

}  // namespace
