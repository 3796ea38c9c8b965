// How moves are shown: timelines, their timing and their nodes. Only the test decides which moves are used.
#include "game/cellar/OptionsManager.h"
#include "game/combat/rules/MoveModel.h"
#include "game/combat/view/TacticalEncounterLayout.h"
#include "game/combat/view/TacticalPerformer.h"
#include "game/combat/view/TacticalPerformerSpawner.h"
#include "game/combat/view/camera/CombatCamera.h"
#include "game/combat/view/choreography/ChoreographySequencer.h"
#include "game/combat/view/choreography/ChoreographyTimeline.h"
#include "game/combat/view/choreography/PerformancePlayerView.h"
#include "game/render/motion/CharacterAnimationController.h"
#include "game/render/vfx/VFXBase.h"
#include "tests/game/battle/Fixtures.h"
#include "tools/look/Rehearsal.h"

namespace {

using Cinematic = ChoreographyNodeCameraAnimation;

struct ChoreographyTest : FightTest, IEventListener {
  void SetUp() override {
    FightTest::SetUp();
    rehearsal.Begin({.attackers = {"selwyn", "brannoch", "ashka"}, .defenders = {"mire", "husk", "tallow"}});
    Model().Random().SetSeed(1);  // with this seed, every move here hits
    for (const std::string_view name :
         {Cinematic::CinematicCameraStartedEvent.name, BattleModel::UpdateHealthEvent.name,
          ChoreographySequencer::OnPlayHitReactEventName.name,
          ChoreographyNodeVisibility::PerformerVisibilityChangeEvent.name})
      Model().Events().AddListener(this, name);
  }
  bool HandleEvent(const IEvent& event) override {
    if (event.Is(Cinematic::CinematicCameraStartedEvent)) onCinematic();
    if (event.Is(ChoreographySequencer::OnPlayHitReactEventName)) ++reactions;
    if (event.Is(ChoreographyNodeVisibility::PerformerVisibilityChangeEvent)) ++shownOrHidden;
    if (const ShownHealthData* shown = event.Read(BattleModel::UpdateHealthEvent))
      shownHealth[shown->CombatantID] = shown->Value;
    return false;
  }

  static CombatantInstance& Hero(int32_t index) { return *Rehearsal::Team(true).at(index); }
  static CombatantInstance& Enemy(int32_t index) { return *Rehearsal::Team(false).at(index); }
  static TacticalPerformer& On(const CombatantInstance& combatant) {
    return *Stage().GetPerformerByIdInCurrentLayout(combatant.Id());
  }
  static bool IsHome(const CombatantInstance& combatant) {
    return Near(On(combatant).Owner().Position(), On(combatant).Config().OriginPoint);
  }

  // Returns how many seconds it took.
  float Play(ChoreographyTimeline& timeline, const CombatantInstance& actor, float speed = 1) {
    App().GetOptionsManager().SetFloat(OptionsManager::AnimationSpeedKey, speed);
    dynamic_cast<ChoreographySequencer&>(*App().GetBattleManager().View())
        .ExecuteChoreography(timeline, actor.Id(), {}, false);
    return static_cast<float>(rehearsal.AwaitRest()) * tick;
  }
  // The next move to be shown.
  static MoveHistory& Queued() {
    MoveHistoryList queued;
    Model().GetMovesHistory(queued);
    return *queued.at(0);
  }

  static constexpr float tick = 1 / 30.0f;
  Rehearsal rehearsal{[this] { Step(tick); }};
  std::function<void()> onCinematic = [] {};
  int32_t shownOrHidden = 0, reactions = 0;
  std::map<std::string, int32_t> shownHealth;
};

TEST_F(ChoreographyTest, ATimelineFollowsTheBattlesSpeedAndLeavesItAsItWas) {
  constexpr float ends = 4 * tick;  // the sequencer notices the end a little later
  ChoreographyTimeline timeline;
  timeline.characterAnimation.emplace_back().frames = 60;
  timeline.characterAnimation[0].attachment = CombatAttachment::Actor;
  EXPECT_NEAR(Play(timeline, Hero(0)), 2, ends);
  EXPECT_NEAR(Play(timeline, Hero(0), 2), 1, ends);

  ChoreographyNodeApplySpeedModifier& slow = timeline.applySpeedModifier.emplace_back();
  slow.frames = 60;
  slow.speedModifier = 0.5f;
  slow.instigator = SpeedModifierInstigator::PlayerControlTeam;
  EXPECT_NEAR(Play(timeline, Hero(0)), 4, ends);
  EXPECT_NEAR(Play(timeline, Enemy(0)), 2, ends);
  EXPECT_EQ(Model().AnimationSpeedModifier, 1);

  // Stops the timeline during the slow part, and before it.
  for (const int32_t begins : {0, 30}) {
    slow.startFrame = begins;
    PerformancePlayerView& player = *On(Hero(0)).Owner().Get<PerformancePlayerView>();
    player.Play(timeline,
                {.id = -1, .battleModel = &Model(), .stage = &Stage(), .sourcePerformerID = Hero(0).Id()},
                false);
    Pass(0.2f);
    EXPECT_EQ(Model().AnimationSpeedModifier, begins == 0 ? 0.5f : 1);
    player.StopAll();
    EXPECT_EQ(Model().AnimationSpeedModifier, 1);
  }
}

TEST_F(ChoreographyTest, EveryPlaybackCallsEachOfItsNodesOnce) {
  ChoreographyTimeline timeline;
  for (const int32_t begins : {0, 5, 12}) {
    timeline.visibility.emplace_back().startFrame = begins;
    timeline.visibility.back().visibility = true;
  }
  PerformancePlayerView& player = *On(Hero(0)).Owner().Get<PerformancePlayerView>();
  const Performance performance{
      .id = -1, .battleModel = &Model(), .stage = &Stage(), .sourcePerformerID = Hero(0).Id()};
  for (int32_t i = 0; i < 2; ++i) player.Play(timeline, performance, false);
  Step(0.3f);  // passes two of the nodes in one frame
  EXPECT_TRUE(player.IsPlaying());
  Pass(1);
  EXPECT_FALSE(player.IsPlaying());
  EXPECT_EQ(shownOrHidden, 6);
}

TEST_F(ChoreographyTest, ACinematicIsAboutItsCastAndEverybodyIsBackAfterwards) {
  const Ref<CombatCamera> camera = World::FindFirst<CombatCamera>();
  int32_t cinematics = 0;
  onCinematic = [&] {
    ++cinematics;
    const Vec3 hero = On(Hero(0)).Owner().Position(), enemy = On(Enemy(0)).Owner().Position();
    EXPECT_TRUE(Near(On(Hero(0)).Owner().Forward(), Normalize(enemy - hero)));
    EXPECT_TRUE(Near(On(Enemy(0)).Owner().Forward(), Normalize(hero - enemy)));
    EXPECT_FALSE(IsHome(Hero(0)));
    EXPECT_TRUE(IsHome(Enemy(0)));
    EXPECT_EQ(camera->Mode(), CombatCamera::Key::Procedural);
    for (const Ref<VFXBase>& earlier : World::FindAll<VFXBase>())
      EXPECT_TRUE(earlier->isLooping || earlier->IsDead()) << earlier->Owner().Name();
  };
  rehearsal.Cue("brannoch_closed_gate");  // its effects outlast it
  rehearsal.AwaitRest();
  rehearsal.Cue("selwyn_thunderhead");
  rehearsal.Await("the cinematic", [&] { return cinematics > 0; });
  EXPECT_TRUE(On(Hero(0)).IsVisible() && On(Enemy(0)).IsVisible());
  EXPECT_FALSE(On(Hero(1)).IsVisible() || On(Enemy(1)).IsVisible());

  rehearsal.AwaitRest();
  EXPECT_EQ(camera->Mode(), CombatCamera::Key::Tactical);
  for (const bool attackers : {true, false}) {
    for (const CombatantInstance* each : Rehearsal::Team(attackers))
      EXPECT_TRUE(IsHome(*each) && On(*each).IsVisible()) << each->ToString();
  }
}

TEST_F(ChoreographyTest, WhoeverIsStruckAfterACinematicFallsThen) {
  rehearsal.Cue("ashka_quick_step", 1, true);
  const std::shared_ptr<MoveHistory> second = Model().PopMoveHistory();
  rehearsal.Cue("selwyn_thunderhead");
  // Makes the second blow a part of this move.
  std::ranges::copy(second->abilityHistoryList, std::back_inserter(Queued().abilityHistoryList));
  std::ranges::copy(second->combatantSnapshots, std::back_inserter(Queued().combatantSnapshots));
  rehearsal.AwaitRest();
  EXPECT_TRUE(On(Enemy(1)).IsDead());
  EXPECT_FALSE(On(Enemy(1)).IsVisible());
}

TEST_F(ChoreographyTest, EveryMoveEndsWhereItBegan) {
  App().GetOptionsManager().SetFloat(OptionsManager::AnimationSpeedKey, 2);
  for (const std::string& file : Folder("content/data/people").Names()) {
    const std::string person = file.substr(0, file.find('.'));
    rehearsal.Begin(Rehearsal::CastFor(person));
    const bool isHero = Hero(0).ProtoId() == person;
    for (const auto& move : (isHero ? Hero(0) : Enemy(0)).MoveList()) {
      if (move->MoveData()->ExecutionType != MoveExecutionType::Selected) continue;
      SCOPED_TRACE(move->MoveData()->Id);
      rehearsal.Cue(move->MoveData()->Id);
      rehearsal.AwaitRest();
      for (const CombatantInstance* each : {&Hero(0), &Hero(1), &Enemy(0), &Enemy(1)}) {
        EXPECT_TRUE(IsHome(*each)) << each->ToString();
        EXPECT_GT(Dot(On(*each).Owner().Forward(), On(*each).Config().OriginFacing), 0.99f)
            << each->ToString();
      }
    }
  }
}

TEST_F(ChoreographyTest, WhoWasMissedStandsFirm) {
  for (const bool isMissed : {false, true}) {
    reactions = 0;
    rehearsal.Cue("ashka_quick_step");
    for (CombatantSnapshot& snapshot : Queued().combatantSnapshots) {
      for (CombatantExecutionResultSnapshot& result : snapshot.AbilityExecutionResults)
        if (isMissed) result.ExecutionResult = AbilityExecutionResultType::Miss;
    }
    rehearsal.AwaitRest();
    EXPECT_EQ(reactions > 0, !isMissed);
  }
}

TEST_F(ChoreographyTest, WhatCannotBeShownIsOverAtOnceWithItsOutcome) {
  rehearsal.Cue("ashka_quick_step");
  Queued().choreographyId = "nobody_has_staged_this";
  rehearsal.AwaitRest();
  EXPECT_LT(Enemy(0).CurrentHealth(), Enemy(0).MaxHealth());
  EXPECT_EQ(shownHealth[Enemy(0).Id()], Enemy(0).CurrentHealth());

  // Neither the attacker nor the target, who dies, has a figure on the stage.
  for (CombatantInstance* gone : {&Hero(2), &Enemy(0)})
    Stage().SelectedLayout()->TryGetNodeForCombatantID(gone->Id())->spawner->DespawnCombatant();
  rehearsal.Cue("ashka_quick_step", 0, true);
  rehearsal.AwaitRest();
  EXPECT_TRUE(Enemy(0).IsDead());
  EXPECT_LE(shownHealth[Enemy(0).Id()], 0);
}

TEST_F(ChoreographyTest, AnActionThatIsQueuedFollowsTheOneBeforeIt) {
  CharacterAnimationController& figure = *On(Hero(0)).Owner().Get<CharacterAnimationController>();
  std::vector<AnimationAction> played;
  figure.onTransitionComplete.Add(
      {this, [&](AnimationAction, AnimationAction entered) { played.push_back(entered); }});
  figure.ForceAction(AnimationAction::Move1);
  figure.QueueAction(AnimationAction::Victory);
  Pass(6);
  EXPECT_EQ(played,
            (std::vector{AnimationAction::Move1, AnimationAction::Victory, AnimationAction::IdleHeroic}));

  figure.ForceActionWithFrame(AnimationAction::Move1, 15);
  EXPECT_FLOAT_EQ(figure.anim->Current().normalizedTime, 0.5f / figure.anim->CurrentClip()->length);
}

}  // namespace
