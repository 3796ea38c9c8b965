#include <random>

#include "game/battle/hud/BattleUIController.h"
#include "game/cellar/Files.h"
#include "game/cellar/OptionsManager.h"
#include "game/combat/sim/AbilitySelectionParams.h"
#include "game/combat/sim/TargetUtils.h"
#include "game/data/records/ScriptedBattlePrototype.h"
#include "json/Writer.h"
#include "tests/game/combat/Fixtures.h"

namespace {

class ArenaTest : public BattleTest {
 protected:
  const BattleResultData& Result() {
    while (fight->PlayTurn()) {
    }
    return *model->BattleResults();
  }
};

TEST_F(ArenaTest, AttackersGoFromWaveToWave) {
  Hero("a", R"("StrBase": 100, "SpeedBase": 200)");
  Hero("d", R"("StaBase": 1)");
  Load();
  struct Waves : Tracked, IEventListener {
    bool HandleEvent(const IEvent& event) override {
      const auto* begin = event.Read(BattleWords::CombatBeginEncounterEvent);
      said += std::to_string(begin->EncounterIndex) + "/" + std::to_string(begin->TotalEncounters);
      for (const auto& [id, slot] : begin->DefendingCharacterPositions)
        said += " " + id + std::to_string(slot);
      said += ";";
      return false;
    }
    std::string said;
  } waves;
  events.AddListener(&waves, BattleWords::CombatBeginEncounterEvent);
  Begin(Battle({"a"}, {{"d", "d"}, {"d"}}));
  EXPECT_TRUE(Result().Conquered);
  EXPECT_EQ(waves.said, "0/2 d1 d22;1/2 d31;");
  EXPECT_EQ(fight->Turns(), 3);
  EXPECT_EQ(Result().DefenderCharacterStatus.size(), 1) << "only the last wave is on record";
  EXPECT_EQ(Result().CombatRating(), 3);
  EXPECT_EQ((*this)["a"].CurrentSpeed(), 0);
}

// A dead hero with health far below zero must not outweigh those who are alive.
TEST_F(ArenaTest, WhoStandsHasWon) {
  Hero("a", R"("StaBase": 12)");
  Load();
  Begin({"a", "a"}, {"a"});
  for (const char* id : {"a2", "a3"}) {
    (*this)[id].ReceiveDamage(296, false);
    (*this)[id].ReceiveDeath();
  }
  EXPECT_EQ((*this)["a2"].CurrentHealth(), -176);
  EXPECT_TRUE(Result().Conquered);
  EXPECT_EQ(Result().NumberOfDeath, 1);
}

TEST_F(ArenaTest, WhenBothSidesFallTheLastBlowDecides) {
  Hero("a");
  Load();
  for (const std::string last : {"a", "a3", ""}) {
    Begin({"a"}, {"a", "a"});
    for (const char* id : {"a", "a2", "a3"}) {
      (*this)[id].ReceiveDamage(2000, false);
      (*this)[id].ReceiveDeath();
    }
    if (!last.empty()) model->AddCombatantAsLastAttacker((*this)[last]);
    EXPECT_EQ(Result().Conquered, last == "a");
    EXPECT_EQ(Result().DefenderCharacterStatus.at("a3").Health(), last == "a3" ? 1 : 0);
    EXPECT_EQ(Result().DefenderCharacterStatus.at("a2").Health(), 0);
  }
}

TEST_F(ArenaTest, WhoComesInDeadCanLose) {
  Hero("a");
  Load();
  Begin({"a"}, {"a"}, R"("AttackerCharacterStatus": {"a": {"health": 0}})");
  EXPECT_FALSE(Result().Conquered);
  EXPECT_EQ(fight->Turns(), 0);
}

TEST_F(ArenaTest, ARecallEndsTheBattle) {
  Hero("a");
  Load();
  Begin({"a"}, {"a"});
  Turns(3);
  fight->Arena().OnRecall();
  EXPECT_FALSE(Result().Conquered);
  EXPECT_EQ(fight->Turns(), 3);
}

TEST_F(ArenaTest, ToGoHomeAfterOneWaveIsNoVictory) {
  Hero("a", R"("StrBase": 100, "SpeedBase": 200)");
  Hero("d", R"("StaBase": 1)");
  Load();
  Begin(Battle({"a"}, {{"d"}, {"d"}}));
  Turns(1);
  ASSERT_TRUE((*this)["d"].IsFullyDead());
  fight->Arena().OnRecall();
  EXPECT_FALSE(Result().Conquered);
}

TEST_F(ArenaTest, TheBattlesOwnMovesComeOnceForAttackersAndWithEveryWave) {
  Hero("a", R"("StrBase": 100, "SpeedBase": 200)");
  Hero("d", R"("StaBase": 1)");
  Move("", "ward", R"("ExecutionType": "BeginEncounter", "InstigatorType": "All")",
       R"("Type": "AddShieldAbility", "TargetType": "TargetSelf", "StatValue": 3)");
  Load();
  Begin(Battle({"a"}, {{"d"}, {"d"}}));
  fight.reset();
  fight = std::make_unique<HeadlessBattle>(*model, *battle, std::vector<std::string>{"ward"},
                                           std::vector<std::string>{"ward"});
  Turns(2);
  EXPECT_EQ((*this)["a"].AppliedMoveList().size(), 1);
  EXPECT_EQ((*this)["a"].Shields(), 6);
  EXPECT_EQ((*this)["d2"].AppliedMoveList().size(), 1);
}

TEST_F(ArenaTest, AFinishedBattleLeavesItsResultAndTellsOfAVictory) {
  Hero("a", R"("StrBase": 100, "SpeedBase": 200)");
  Hero("d", R"("StaBase": 1)");
  Load();
  Begin({"a"}, {"d"});
  ASSERT_TRUE(Result().Conquered);
  model->BattleResults()->ScriptedBattleID = "first";
  std::string won;
  events.OnNextEvent("OnBattleFinishedEvent",
                     {this, [&](const std::any& id) { won = std::any_cast<std::string>(id); }}, this);
  model->OnFinishBattle();
  EXPECT_EQ(won, "first");
  EXPECT_EQ(model->Attackers(), nullptr);
  EXPECT_EQ(Json::Value(model->BattleResults()->Store())["battleReplayData"].Text(), "UNSUPPORTED");
  battle->Teardown();
  EXPECT_EQ(battle->ID, "test");
  EXPECT_TRUE(battle->AttackerCharacters.empty());
}

TEST_F(ArenaTest, EveryRunBeginsWithoutAutoPlayAtThePlayersSpeed) {
  OptionsManager options;
  options.Setup();
  options.SetBool(OptionsManager::AutoPlayKey, true);
  options.SetFloat(OptionsManager::AnimationSpeedKey, 2);
  BattleModel watched({design, aiTuning, events, &options});
  EXPECT_FALSE(watched.GetPlayerPrefsAutoPlay());
  watched.AnimationSpeedModifier = 0.25f;
  EXPECT_EQ(watched.GetPlayerCalculatedAnimationSpeed(), 0.5f);
}

TEST_F(ArenaTest, AListOfTargetsReportsOnlyAWholeChoice) {
  std::string chosen;
  events.OnNextEvent(
      "DidSelectAbility",
      {this,
       [&](const std::any& data) { chosen = std::any_cast<AbilitySelectionData>(data).priorityTargetID; }},
      this);
  AbilitySelectionParams params{.characterID = "a", .targetFloaters = {{1, "d"}}};
  for (const int32_t index : {-1, 1, 0}) params.OnSelectionMade(index, events);
  EXPECT_EQ(problems, (std::vector<std::string>{"Unknown target index: 1", "Unknown abilityProtoID: 0"}));
  params.abilityProtoID = "strike";
  params.OnSelectionMade(0, events);
  EXPECT_EQ(chosen, "d");
}

TEST_F(ArenaTest, AWrongRecordIsNamedAndTheRestIsFought) {
  Hero("a");
  Hero("hollow", R"("StaBase": 0)");
  Load();
  const auto next = Battle({"a"}, {{"a"}});
  next->Encounters[0].Defenders.push_back({"nobody", 2});
  Begin(next);
  EXPECT_EQ(fight->Arena().Encounter()->Defenders().TeamMembers().size(), 1);
  EXPECT_TRUE(problems.back().ends_with("names a defender that the battle does not have: nobody"));
  next->Encounters[0].Defenders.back().CharacterID = "a2";
  Begin(next);
  EXPECT_EQ(Everybody().size(), 2);
  EXPECT_TRUE(problems.back().ends_with("Somebody with the id a2 stands in the arena already"));
  Begin({"a", "ghost"}, {"a"});
  EXPECT_EQ(model->Attackers()->TeamMembers().size(), 1);
  EXPECT_TRUE(problems.back().ends_with("There is no character ghost to fight"));
  Begin({"a", "hollow"}, {"a"});
  EXPECT_EQ(model->Attackers()->MemberCount(), 1);
  EXPECT_TRUE(problems.back().ends_with("The character hollow has no stats to fight with"));
}

TEST_F(ArenaTest, AWaveInWhichNobodyStandsIsNoVictory) {
  Hero("a");
  Hero("hollow", R"("StaBase": 0)");
  Load();
  const auto mirrored = Battle({"a"}, {{"a"}});
  mirrored->DefenderCharacterData = mirrored->AttackerCharacters;
  mirrored->Encounters[0].Defenders[0].CharacterID = "a";
  for (const auto& wrong :
       {Battle({"a"}, {}), Battle({"a"}, {{}}), Battle({"a"}, {{"a"}, {"ghost", "hollow"}}), mirrored})
    EXPECT_THROW(Begin(wrong), std::invalid_argument);

  Json::OrderedMap<int32_t> announced;
  events.OnNextEvent(std::string(BattleWords::CombatBeginEncounterEvent.name),
                     {this,
                      [&](const std::any& data) {
                        announced = std::any_cast<CombatBeginEncounterData>(data).DefendingCharacterPositions;
                      }},
                     this);
  Begin({"a"}, {"ghost", "a"});
  ASSERT_EQ(announced.size(), 1);
  EXPECT_EQ(announced.at("a2"), 2);
}

// The enemy explodes when it dies, or when it enters the battle.
TEST_F(ArenaTest, ALastMoveAnswersABlowOutsideAnyTurn) {
  const std::string deadly =
      R"("TargetType": "EnemyAOE", "StatModifier": "HP", "ScoringType": "Percent", "StatValue": 100)";
  const std::string last = R"("Pre-DeathAbility": true, "ExecutionType": "PreDeath", "Cooldown": 9)";
  Hero("tree", R"("StrBase": 100, "SpeedBase": 200)");
  Move("tree", "strike");
  Move(
      "tree", "shoots", last,
      R"("Type": "HealCombatAbility", "TargetType": "TargetSelf", "StatModifier": "HP", "ScoringType": "Percent", "StatValue": 25)");
  Hero("puffball", R"("StaBase": 1)");
  Move("puffball", "burst", R"("ExecutionType": "Death", "AbilityType": "Special1")", deadly);
  Hero("bomb", R"("StaBase": 1)");
  Move("bomb", "blast", R"("ExecutionType": "Death", "AbilityType": "Special1")",
       deadly + R"(, "TargetType": "All")");
  Hero("trap", R"("StaBase": 1)");
  Move("trap", "snap", R"("ExecutionType": "Alive", "AbilityType": "Special1")", deadly);
  Load();
  for (const char* enemy : {"puffball", "trap"}) {
    Begin({"tree"}, {enemy});
    EXPECT_TRUE(Result().Conquered) << enemy;
    EXPECT_EQ((*this)["tree"].CurrentHealth(), 250) << enemy;
  }

  Begin({"tree"}, {"bomb", "tree"});
  Use("tree", "strike", "bomb");
  model->CallMoveUpdate(MoveExecutionType::Death, &(*this)["bomb"]);
  EXPECT_EQ((*this)["tree2"].CurrentHealth(), 250);
  EXPECT_TRUE(Result().Conquered) << "on both sides only last moves were left";
}

// Picks a random move and target among those that the battle screen would offer.
class ByHandTest : public BattleTest, public IEventListener {
 protected:
  bool HandleEvent(const IEvent& event) override {
    _asked = event.Read(BattleWords::ShouldSelectAbilityEvent)->get();
    return false;
  }

  // Plays until the battle is over, or has had this many turns.
  void Play(int32_t turns) {
    events.AddListener(this, BattleWords::ShouldSelectAbilityEvent);
    events.TriggerEvent(BattleWords::ChangeAutoModeEvent, false);
    for (int idle = 0; fight->Arena().IsRunning() && fight->Turns() < turns; ++idle) {
      const int32_t before = fight->Turns();
      while (model->PlayMoveHistoryUnseen()) continue;
      events.Update(nullptr);
      if (_asked) Choose(*std::exchange(_asked, nullptr));
      fight->Arena().Update();
      if (fight->Turns() != before) idle = 0;
      ASSERT_LT(idle, 20) << "the battle waits for " << fight->Combatant().ProtoId();
    }
    events.DetachListener(this, BattleWords::ShouldSelectAbilityEvent);
  }

 private:
  void Choose(CombatantInstance& hero) {
    std::vector<AbilitySelectionData> choices;
    for (const AbilityElementData& ability : BattleUIController::AbilitiesOf(hero)) {
      if (!ability.enabled) continue;
      const ShowValidTargetEventData targets = BattleUIController::TargetsOf(hero, ability.move->Id());
      for (const CombatantInstance* target : targets.ValidTargetsCombatantList) {
        if (!target->IsDead() || target->Revivable())
          choices.push_back({hero.Id(), target->Id(), ability.move->Id()});
      }
    }
    if (choices.empty()) return;
    events.TriggerEvent(BattleWords::DidSelectAbilityAndEnemyEvent, choices[_chance() % choices.size()]);
  }

  CombatantInstance* _asked = nullptr;
  std::mt19937 _chance;
};

TEST_F(ByHandTest, WhoHasNothingToChooseGivesTheTurnAway) {
  Hero("a", R"("SpeedBase": 200)");
  Move("a", "strike");
  Hero("d");
  Load();
  Begin({"a"}, {"d"});
  (*this)["a"].GetMoveById("strike")->AdjustCooldown(3);
  Apply(
      "a",
      R"({"Type": "MaxCooldownModifier", "AbilityType": "All", "AdjustmentValue": 1, "AdjustmentAction": "Addition"})");
  Play(9);
  EXPECT_EQ((*this)["d"].CurrentHealth(), 600) << "two of its six turns are lost, and no more";
}

TEST_F(ByHandTest, EveryBattleOfTheCampaignComesToItsEnd) {
  LoadWorld();
  const Json::Value company =
      Json::Compiler::Parse(files[Files::characterAttributeIndex])["OwnableCharacters"];
  int32_t next = 0;
  const Json::Value battles = Json::Compiler::Parse(files[Files::protoDBFile])["ScriptedBattle"];
  for (const std::string& id : battles.MemberNames()) {
    const auto scripted = protoDB.GetPrototype<ScriptedBattlePrototype>(id);
    if (!id.starts_with("battle_") || scripted->Encounters.empty()) continue;
    const Json::Value enemy = scripted->EncounterCharacters.at(0);
    for (int round = 0; round < 4; ++round) {
      const Json::Value team = Json::Value::Array();
      for (int place = 0; place < 4; ++place) {
        const Json::Value hero = company[next++ % company.Size()];
        team.Append(Json::Value::Object(
            {{"ID", hero}, {"ProtoID", hero}, {"Rank", enemy["Rank"]}, {"Level", enemy["Level"]}}));
      }
      SCOPED_TRACE(id + " " + Json::Writer::Write(team, false));
      Begin(BattleInstance::CreateFakeBattleFromScriptedBattle(
          team, CharacterControllerType::PlayerCharacterController,
          CharacterControllerType::AICharacterControllerV2, id, design));
      Play(2000);
      ASSERT_FALSE(fight->Arena().IsRunning());
    }
  }
  EXPECT_GT(next, 400);
}

// The battle screen is asked for a choice, and can choose again until the rules allow it.
TEST_F(ArenaTest, ThePlayerChoosesMoveAndTarget) {
  Hero("a");
  Hero("d");
  Load();
  Begin({"a", "a"}, {"d", "d"});
  struct Screen : Tracked, IEventListener {
    bool HandleEvent(const IEvent& event) override {
      said += event.GetName() + " ";
      return false;
    }
    std::string said;
  } screen;
  for (const char* name : {"ShouldSelectAbility", "InvalidSelectionEvent", "ValidSelectionEvent"}) {
    events.AddListener(&screen, name);
  }
  const auto frame = [&] {
    events.Update(nullptr);
    fight->Arena().Update();
  };
  events.TriggerEvent(BattleWords::ChangeAutoModeEvent, false);
  for (int i = 0; i < 5; ++i) frame();
  EXPECT_EQ(std::exchange(screen.said, ""), "ShouldSelectAbility ");

  const std::array<std::string, 2> choices[] = {{"a2", "strike_a"}, {"d", "no_such_move"}};
  for (const auto& [target, move] : choices) {
    events.TriggerEvent(BattleWords::DidSelectAbilityAndEnemyEvent, {"a", target, move});
    frame();
    frame();
    EXPECT_EQ(std::exchange(screen.said, ""), "InvalidSelectionEvent ") << target << " " << move;
  }
  for (const std::string target : {"d2", "nobody"}) {
    events.TriggerEvent(BattleWords::DidSelectAbilityAndEnemyEvent, {"a", target, "strike_a"});
    frame();
    events.Update(nullptr);
    EXPECT_EQ(std::exchange(screen.said, ""), "ValidSelectionEvent ");
    EXPECT_EQ(model->PopMoveHistory()->targetId, target == "d2" ? target : "d");
    for (int i = 0; i < 3; ++i) frame();
    screen.said.clear();
  }
  EXPECT_EQ((*this)["d2"].CurrentHealth(), 900);
}

TEST_F(ArenaTest, BattlesAreReadAndWritten) {
  Hero("a");
  Load();
  const std::shared_ptr<BattleInstance> one =
      Battle({"a"}, {{"a"}}, R"("NodeId": "n", "Room": "hall", "IsPVP": true, "DefenderLevel": null,
             "AttackerSuperteam": {"Index": 5, "Heroes": ["a"]},
             "AttackerCharacterStatus": {"a": {"health": 5}}, "DefenderCharacterStatus": null)");
  const Json::Value saved = one->Save();
  EXPECT_FALSE(saved.Has("DefenderCharacterStatus"));
  const BattleInstance two(saved, design, one->AttackerController, one->DefenderController);
  EXPECT_EQ(Json::Writer::Write(two.Save()), Json::Writer::Write(saved));
  EXPECT_EQ(two.AttackerCharacterStatusData.at("a").Health(), 5);
  EXPECT_EQ(two.AttackerSuperteam.Index, 0);
  EXPECT_EQ(two.Room, "hall");
  EXPECT_EQ(two.Encounters.at(0).Defenders.at(0).CharacterID, "a2");
}

TEST_F(ArenaTest, ABattleOfTheDesignCanBeMadeHere) {
  Hero("a");
  Load();
  files.AddCompiled(Files::protoDBFile, R"({"ScriptedBattle": {"first": {"Room": "court",
      "DefendingSuperteam": {"Heroes": ["x", "y"]}, "EncounterCharacters": [{"ID": "x"}, {"ID": "y"}],
      "Encounters": [{"Defenders": [{"CharacterID": "x", "SlotID": 2}]}, {"Defenders": [{"CharacterID": "y"}]}]}}})");
  protoDB.Load(files.Loader(), Files::protoDBFile, {});
  const auto make = [&](const std::string& id) {
    return BattleInstance::CreateFakeBattleFromScriptedBattle(
        Json::Parser::Parse(R"([{"ID": "a"}, {"ID": "b"}])"),
        CharacterControllerType::PlayerCharacterController, CharacterControllerType::AICharacterControllerV2,
        id, design);
  };
  const std::shared_ptr<BattleInstance> made = make("first");
  EXPECT_EQ(made->ID, "Fake_Battle_first");
  EXPECT_EQ(made->Room, "court");
  EXPECT_TRUE(made->IsFakeBattle && made->IsNPC);
  EXPECT_EQ(made->AttackerSuperteam.Heroes(), (std::vector<std::string>{"a", "b"}));
  EXPECT_EQ(made->DefenderSuperteamData.Heroes(), (std::vector<std::string>{"x", "y"}));
  EXPECT_EQ(made->Encounters.size(), 2);
  EXPECT_EQ(made->Encounters[0].Defenders[0].SlotID, 2);
  EXPECT_THROW(make("second"), std::invalid_argument);
}

TEST(BattleResultTest, StarsAndWhatTheyAreWorth) {
  const std::pair<int32_t, int32_t> stars[] = {{0, 3}, {1, 2}, {2, 1}, {5, 1}};
  for (const auto& [deaths, rating] : stars) {
    BattleResultData result;
    result.NumberOfDeath = deaths;
    EXPECT_EQ(result.CombatRating(), rating);
  }
  BattleResultData result;
  result.NumberOfDeath = 1;
  EXPECT_EQ(result.AttackerTotalBonusPoints(), 0);
  result.AttackerVictoryPointBonusList = {10, 20, 30, 40};
  EXPECT_EQ(result.AttackerTotalBonusPoints(), 30);
  EXPECT_EQ(
      Json::Writer::Write(BattleResultData().Store(), false),
      R"({"outpostId":"notused","conquered":false,"attackCharacterStatus":{},"defendCharacterStatus":{},)"
      R"("stayAndConquer":false,"battleReplayData":"","deathNumber":0,"AttackerName":"","DefenderName":"",)"
      R"("AttackerLevel":0,"DefenderLevel":0,"AttackerVictoryPointCount":0,"DefenderVictoryPointCount":0,)"
      R"("AttackerVictoryPointGain":0,"AttackerCharacterBonusPointGain":0,"DefenderVictoryPointGain":0,)"
      R"("AttackerPowerScore":0,"DefenderPowerScore":0,"NewLeagueName":""})");
}

}  // namespace
