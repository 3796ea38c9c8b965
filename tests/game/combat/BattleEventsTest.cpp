#include "game/combat/rules/MoveData.h"
#include "game/combat/sim/Borrowed.h"
#include "tests/game/combat/Fixtures.h"

namespace {

std::string noted;

// Records who used it, and can trigger another move of its owner in the same event.
class NoteAbility : public CombatAbility {
 public:
  std::string Queues;

  static void Describe(::Type<NoteAbility>& type) {
    type.Base<CombatAbility>();
    JSON_FIELDS(NoteAbility, Queues);
  }

 private:
  void OnExecute(const RuleList<Modifier>&, MoveExecutionInfo& execInfo,
                 AbilityHistoryList& results) const override {
    CombatantInstance& actor = *execInfo.actor;
    noted += (noted.empty() ? "" : " ") + actor.Id() + ChoreographyId;
    if (const auto move = actor.GetMoveById(Queues)) {
      actor.QueueMoveExecution(execInfo.executionType, move, *execInfo.targetList, &actor, false);
    }
    const Borrowed<std::vector<TargetHitInfo>> hits;
    execInfo.targetHitList.Push(*hits);
    AbilityHistory history = NewHistory();
    history.executionList.push_back({.targetId = actor.Id()});
    results.push_back(std::move(history));
  }
};
const Json::Registered<NoteAbility> registered;

// Heals its owner.
class MendAbility final : public CombatAbility {
 public:
  static void Describe(::Type<MendAbility>& type) { type.Base<CombatAbility>(); }

 private:
  void OnExecute(const RuleList<Modifier>&, MoveExecutionInfo& execInfo,
                 AbilityHistoryList& results) const override {
    execInfo.actor->ReceiveHealing(100, false);
    const Borrowed<std::vector<TargetHitInfo>> hits;
    execInfo.targetHitList.Push(*hits);
    AbilityHistory history = NewHistory();
    history.executionList.push_back({.value = 100, .targetId = execInfo.actor->Id()});
    results.push_back(std::move(history));
  }
};
const Json::Registered<MendAbility> registeredMend;

// Last moves run only this kind of ability within the deadly blow itself. This one just records its use.
class PreDeathCombatAbility final : public NoteAbility {
 public:
  static void Describe(::Type<PreDeathCombatAbility>& type) { type.Base<NoteAbility>(); }
};
const Json::Registered<PreDeathCombatAbility> registeredPreDeath;

class BattleEventsTest : public BattleTest {
 protected:
  BattleEventsTest() { noted.clear(); }
  std::string Noted() { return std::exchange(noted, ""); }
  // Gives the hero a passive move that records an event of the battle.
  void Note(const std::string& hero, const std::string& event, const std::string& text,
            const std::string& instigator = "All", const std::string& ability = "") {
    Move(hero, "note_" + text,
         R"("ExecutionType": ")" + event + R"(", "InstigatorType": ")" + instigator +
             R"(", "PassiveType": "Self")",
         R"("Type": "NoteAbility", "TargetType": "TargetSelf", "ChoreographyId": ")" + text + "\"" +
             (ability.empty() ? "" : ", " + ability));
  }
};

TEST_F(BattleEventsTest, EverybodyReactsInAFixedOrder) {
  Hero("a");
  Note("a", "BeginTurn", "!");
  Note("a", "EndTurn", ".", "Self");
  Move("a", "strike");
  Load();
  Begin({"a", "a"}, {"a", "a"});
  Turns(1);
  EXPECT_EQ(Noted(), "a! a2! a3! a4! a.");
  Turns(2);
  EXPECT_EQ(Noted(), "a! a2! a3! a4! a2. a4! a3! a! a2! a3.")
      << "the enemies first, the last of them before all";
}

TEST_F(BattleEventsTest, AMoveThatIsQueuedInAnEventRunsInIt) {
  Hero("a");
  Move("a", "strike");
  Note("a", "None", "later");
  Note("a", "BeginTurn", "!", "Self", R"("Queues": "note_later")");
  Load();
  Begin({"a"}, {"a"});
  Turns(1);
  EXPECT_EQ(Noted(), "a! alater");
}

TEST_F(BattleEventsTest, LifecyclesCountTheEventsOfTheRightSide) {
  Hero("a");
  Load();
  Begin({"a"}, {"a"});
  Apply("a", R"({"Type": "TauntModifier", "DisplayStatusEffectIcon": true})",
        R"({"Type": "TickLifecycle", "Ticks": 2, "ExecutionType": "EndTurn", "InstigatorType": "Self"})");
  Turns(2);
  EXPECT_EQ((*this)["a"].GetStatusEffectList().at(0).LifecycleTicks, 1);
  Turns(1);
  EXPECT_TRUE((*this)["a"].ModifierList().empty());
  const auto isExpiry = [](const auto& history) { return history->moveId == "expire_status_effect_move"; };
  EXPECT_EQ(std::ranges::count_if(fight->Histories(), isExpiry), 1);
}

TEST_F(BattleEventsTest, DeathIsAnEventOfItsOwn) {
  Hero("a", R"("StrBase": 1000)");
  Move("a", "strike");
  Note("a", "Death", "+", "Teammate");
  Note("a", "Death", "?", "EnemyTeam");
  Load();
  Begin({"a"}, {"a", "a"});
  Turns(1);
  EXPECT_EQ(Noted(), "a3+ a?");
  EXPECT_TRUE((*this)["a2"].IsFullyDead());
  const MoveHistory& strike = *fight->Histories().front();
  ASSERT_EQ(strike.abilityHistoryList.size(), 2);
  EXPECT_EQ(strike.abilityHistoryList[1].abilityType, "DeathCombatAbility");
  EXPECT_TRUE(strike.FindSnapshot("a2")->IsDead);
  EXPECT_EQ(strike.FindSnapshot("a2")->AbilityExecutionResults.size(), 2);
  EXPECT_TRUE(strike.FindSnapshot("a2")->AbilityExecutionResults[0].isRootAbility);
}

// A dying combatant uses the last move at the end of the turn. It heals, or the combatant dies after all.
TEST_F(BattleEventsTest, LastMovesComeBeforeDeath) {
  for (const char* ability : {"MendAbility", "NoteAbility"}) {
    Hero("a", R"("StrBase": 1000)");
    Move("a", std::string("last_") + ability,
         R"("Pre-DeathAbility": true, "ExecutionType": "PreDeath", "Cooldown": 9)",
         R"("TargetType": "TargetSelf", "Type": ")" + std::string(ability) + "\"");
    Move("a", "strike");
  }
  Load();
  const auto moves = progression.MoveData().GetMoveDataFromSynergyList({"a"});
  for (const bool mends : {true, false}) {
    Begin({"a"}, {"a"});
    CombatantInstance& dying = (*this)["a2"];
    for (const auto& move : dying.MoveList()) {
      if (move->Id() == (mends ? "last_NoteAbility" : "last_MendAbility")) move->AdjustCooldown(99);
    }
    Turns(1);
    EXPECT_EQ(dying.IsFullyDead(), !mends);
    EXPECT_EQ(dying.CurrentHealth() > 0, mends);
    EXPECT_EQ(fight->Histories().back()->choreographyId == "death_defender", !mends);
    EXPECT_EQ(Noted(), mends ? "" : "a2");
  }
}

TEST_F(BattleEventsTest, ALastMoveInsideTheBlowIsShownAfterIt) {
  Hero("a", R"("StrBase": 1000)");
  Move("a", "last", R"("Pre-DeathAbility": true, "ExecutionType": "PreDeath")",
       R"("TargetType": "TargetSelf", "Type": "PreDeathCombatAbility")");
  Move("a", "strike");
  Load();
  Begin({"a"}, {"a"});
  Turns(1);
  std::string shown;
  for (const auto& history : fight->Histories()) shown += std::string(history->moveId) + " ";
  EXPECT_EQ(shown, "strike last death_check ");
  EXPECT_TRUE((*this)["a2"].IsFullyDead());
}

TEST_F(BattleEventsTest, WhoOutlivesItsDeathCheckCanStillDie) {
  Hero("a", R"("StrBase": 1000, "SpeedBase": 300)");
  Hero("d");
  Move("d", "defy", R"("Pre-DeathAbility": true, "ExecutionType": "PreDeath")",
       R"("TargetType": "TargetSelf", "Type": "ApplyModifierAbility",
          "Modifier": {"Type": "ImmunityModifier", "ImmunityType": "Death"},
          "ModifierLifecycle": {"Type": "TickLifecycle", "Ticks": 1, "ExecutionType": "EndTurn", "InstigatorType": "All"})");
  Load();
  Begin({"a"}, {"d"});
  Turns(1);
  EXPECT_EQ((*this)["d"].CurrentHealth(), 1);
  Turns(20);
  EXPECT_TRUE(model->BattleResults()->Conquered);
}

TEST_F(BattleEventsTest, AMoveMayTakeItselfAndOthersOff) {
  Hero("a");
  const std::string applied =
      R"("ExecutionType": "BeginTurn", "StatusEffectTag": "Buff", "DisplayStatusEffectIcon": true)";
  Move("", "doomed", applied,
       R"("Type": "NoteAbility", "TargetType": "TargetSelf", "ChoreographyId": "doomed")");
  Move("", "purge", applied,
       R"("Type": "RemoveByTagAbility", "TargetType": "TargetSelf", "AmountToRemove": 9)");
  Move("", "kept", applied + R"(, "CanNotBeRemoved": true)",
       R"("Type": "NoteAbility", "TargetType": "TargetSelf", "ChoreographyId": "kept")");
  Load();
  Begin({"a"}, {"a"});
  CombatantInstance& a = (*this)["a"];
  for (const char* id : {"doomed", "purge", "kept"}) a.AddAppliedMove(a.LoadMoveFromCache(id));
  Turns(1);
  EXPECT_EQ(Noted(), "akept");
  EXPECT_EQ(a.AppliedMoveList().size(), 1);
}

TEST_F(BattleEventsTest, TheViewIsToldWhatItShows) {
  Hero("a", R"("StrBase": 1000)");
  Load();
  Begin({"a"}, {"a"});
  struct View : Tracked, IEventListener {
    bool HandleEvent(const IEvent& event) override {
      const auto* shown = std::any_cast<ShownHealthData>(&event.GetData());
      said += event.GetName() + (shown ? " " + std::to_string(shown->Value) : "") + ", ";
      return false;
    }
    std::string said;
  } view;
  for (const char* name :
       {"CombatantBeginsTurn", "UpdateShieldOfPerformer", "UpdateHealthOfPerformer", "CombatStatusSetEvent",
        "CharacterDied", "ShowTextEffects", "SimArenaFinishEvent"}) {
    events.AddListener(&view, name);
  }
  (*this)["a2"].AddShields(1000);
  Turns(2);
  EXPECT_EQ(
      view.said,
      "CombatantBeginsTurn, UpdateShieldOfPerformer 0, UpdateHealthOfPerformer -17801, CombatStatusSetEvent, "
      "CharacterDied -17801, ShowTextEffects, SimArenaFinishEvent, ");
}

TEST_F(BattleEventsTest, TheStunnedDoNothingButWhatPlaysNothing) {
  Hero("a");
  Move("a", "strike");
  Note("a", "BeginTurn", "!", "Self");
  Move("a", "silent", R"("ExecutionType": "BeginTurn", "ChoreographyId": "")",
       R"("Type": "NoteAbility", "TargetType": "TargetSelf", "ChoreographyId": "silent")");
  Load();
  Begin({"a"}, {"a"});
  Apply("a", R"({"Type": "StunModifier"})");
  Turns(1);
  EXPECT_EQ(Noted(), "asilent");
  EXPECT_EQ((*this)["a2"].CurrentHealth(), 1000);
  EXPECT_EQ((*this)["a"].CurrentSpeed(), 0) << "the turn is gone all the same";
}

TEST_F(BattleEventsTest, CooldownsCountTheOwnersTurns) {
  Hero("a");
  Move("a", "strike");
  Move("a", "slash", R"("AbilityType": "Heavy", "Cooldown": 2)");
  Load();
  Begin({"a"}, {"a"});
  std::string used;
  for (int i = 0; i < 8; ++i) {
    Turns(1);
    if (fight->Combatant().Id() == "a") used += std::string(fight->Histories().front()->moveId) + " ";
  }
  EXPECT_EQ(used, "slash strike strike slash ");
}

TEST_F(BattleEventsTest, WhatSitsOnAHeroGoesWithItsLife) {
  Hero("a");
  Move("", "curse", R"("Lifecycle": {"Type": "OwnerLifecycle"}, "StatusEffectTag": "Debuff")");
  Move("", "scar", R"("Lifecycle": {"Type": "Lifecycle"})");
  Move("", "burn", R"("Lifecycle": {"Type": "TickLifecycle", "Ticks": 5})");
  Load();
  Begin({"a"}, {"a"});
  CombatantInstance& a = (*this)["a"];
  for (const char* id : {"curse", "scar", "burn", "curse"}) a.AddAppliedMove(a.LoadMoveFromCache(id));
  a.AppliedMoveList()[0]->LifecycleInstance.owner = &a;
  a.AppliedMoveList()[3]->LifecycleInstance.owner = &(*this)["a2"];
  Apply("a", R"({"Type": "TauntModifier"})", R"({"Type": "OwnerLifecycle"})");
  Apply("a", R"({"Type": "TauntModifier"})");
  EXPECT_FALSE(a.LoadMoveFromCache("curse")->IsAlive()) << "without an owner";
  a.ReceiveDeath();
  a.ReceiveRevive(0);
  std::string left;
  for (const auto& move : a.AppliedMoveList()) left += move->Id() + " ";
  EXPECT_EQ(left, "scar curse ");
  EXPECT_EQ(a.ModifierList().size(), 1);
  EXPECT_EQ(a.CurrentHealth(), 1);
  EXPECT_EQ(a.CurrentSpeed(), 0);
  EXPECT_TRUE(a.HasBeenDead());
}

}  // namespace
