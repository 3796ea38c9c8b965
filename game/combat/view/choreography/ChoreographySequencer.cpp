#include "game/combat/view/choreography/ChoreographySequencer.h"

#include "game/cellar/LoggingManager.h"
#include "game/combat/sim/BattleModel.h"
#include "game/combat/view/BattleManager.h"
#include "game/combat/view/BattleStage.h"
#include "game/combat/view/TacticalPerformer.h"
#include "game/combat/view/choreography/ChoreographyTimeline.h"
#include "game/combat/view/choreography/CommonChoreographies.h"
#include "game/combat/view/choreography/PerformancePlayerView.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"

namespace {

int64_t lastSequenceId = 0;  // shared by all sequencers, because they get each other's events

bool HasTimeline(const ChoreographySequenceStep& step) {
  return !step.choreographyID.empty() && step.choreographyID != CommonChoreographies::ApplyDamage;
}

}  // namespace

// Resets what another battle may have left behind, if it was canceled in the middle of a move.
ChoreographySequencer::ChoreographySequencer(OstrelApp& app, BattleModel& battleModel)
    : _battleModel(&battleModel), _stage(app.GetBattleManager().Stage()) {
  ChoreographyNodeCharacterAnimation::FacingOverride.reset();
  battleModel.ChoreographyForceInputDesired = false;
  battleModel.ResetAnimationSpeedModifier();
  battleModel.Events().TriggerEvent(BattleModel::CombatAnimationSpeedApplyModifierEventName, 1);
  Listen(battleModel.Events());
}

ChoreographySequencer::~ChoreographySequencer() {
  if (_loadingTask) _loadingTask->End();
}

void ChoreographySequencer::Listen(EventManager& events) {
  const auto markShown = [this](const ShownHealthData& shown) {
    if (_state == SequenceState::Running) std::erase(_unshown, shown.CombatantID);
  };
  using Player = PerformancePlayerView;
  _heard.On(events, Player::PerformanceCompletedEvent,
            {this, &ChoreographySequencer::OnPerformanceCompleted});
  _heard.On(events, Player::ChoreographyToolInterruptChoregraphy,
            {this, &ChoreographySequencer::StopAllChoreography});
  _heard.On(events, OnAnimationTriggerEventName, {this, &ChoreographySequencer::OnAnimationTrigger});
  _heard.On(events, OnPlayHitReactEventName, {this, &ChoreographySequencer::PlayHitReact});
  _heard.On(events, BattleModel::UpdateHealthEvent, {this, markShown});
}

// --- what to play

void ChoreographySequencer::ExecuteMove(const MoveHistory& moveHistory) {
  StopAllChoreography();
  GenerateMoveSequence(BattleSequenceFilter::FilterMoveHistory(moveHistory, *_battleModel, *_stage));
  _actor = moveHistory.actorId;
  for (const CombatantSnapshot& snapshot : moveHistory.combatantSnapshots)
    _unshown.push_back(snapshot.CombatantID);
  LoadChoreographies();
  Begin();
  if (BattleSequenceFilter::IsDeathCheck(moveHistory)) {
    _battleModel->Events().TriggerEvent(CombatantInstance::CharacterDeathCheckEvent,
                                        BattleSequenceFilter::GetMainTargetsOfMoveHistory(moveHistory));
  }
}

void ChoreographySequencer::BeginBulkExecuteChoreography() {
  StopAllChoreography();
  _state = SequenceState::BulkLoading;
}

void ChoreographySequencer::AddBulkExecuteChoreography(const std::string& choreographyID,
                                                       const std::string& sourcePerformerID,
                                                       const std::vector<std::string>& targetPerformerIDs,
                                                       bool useCinematicCameras) {
  GenerateMoveSequence({sourcePerformerID, targetPerformerIDs, choreographyID, "", {}, useCinematicCameras});
}

void ChoreographySequencer::EndBulkExecuteChoreography(bool runAllSequences) {
  if (!runAllSequences && !_allSequences.empty()) _allSequences.resize(1);
  LoadChoreographies();
  Begin();
}

void ChoreographySequencer::ExecuteChoreography(ChoreographyTimeline& timeline,
                                                const std::string& sourcePerformerID,
                                                const std::vector<std::string>& targetPerformerIDs,
                                                bool useCinematicCameras) {
  BeginBulkExecuteChoreography();
  AddBulkExecuteChoreography(timeline.Name(), sourcePerformerID, targetPerformerIDs, useCinematicCameras);
  _allSequences.back().timeline = &timeline;
  _state = SequenceState::LoadComplete;
  Begin();
}

ChoreographySequencer::MoveSequence& ChoreographySequencer::GenerateMoveSequence(
    ChoreographySequenceStep step, int64_t parent) {
  std::vector<ChoreographySequenceStep> children = std::exchange(step.children, {});
  MoveSequence& sequence =
      _allSequences.emplace_back(MoveSequence{++lastSequenceId, parent, std::move(step)});
  for (ChoreographySequenceStep& child : children) GenerateMoveSequence(std::move(child), sequence.id);
  return sequence;
}

void ChoreographySequencer::Begin() {
  _hasBegun = true;
  _battleModel->Events().TriggerEvent(BattleWords::SequenceBeginEventName);
}

// --- loading

void ChoreographySequencer::LoadChoreographies() {
  std::vector<std::string> ids;
  for (const MoveSequence& sequence : _allSequences) {
    if (HasTimeline(sequence.step) && !std::ranges::count(ids, sequence.step.choreographyID))
      ids.push_back(sequence.step.choreographyID);
  }
  _state = SequenceState::Loading;
  _loadingTask =
      App().GetPreloadManager().GetTask(App(), ids, {this, &ChoreographySequencer::OnChoreographiesLoaded});
}

void ChoreographySequencer::OnChoreographiesLoaded(const PreloadTask::Assets& handles) {
  _state = SequenceState::LoadComplete;
  for (MoveSequence& sequence : _allSequences) {
    if (!HasTimeline(sequence.step)) continue;
    const auto own = std::ranges::find(handles, sequence.step.choreographyID, &AssetHandle<Asset>::AssetName);
    if (own != handles.end()) sequence.choreo = own->Clone();
    sequence.timeline = As<ChoreographyTimeline>(sequence.choreo.Asset());
    if (!sequence.timeline)
      LoggingManager::LogWarning("There is no choreography " + sequence.step.choreographyID);
  }
}

// --- playing

void ChoreographySequencer::Update() {
  const auto isRunning = [](const MoveSequence& sequence) {
    return sequence.state == MoveSequence::State::Running;
  };
  if (_state == SequenceState::LoadComplete) {
    _state = SequenceState::Running;
    App().GetPreloadManager().DestroyTask(_loadingTask);
    RunChildren(0, "");
  } else if (_state == SequenceState::Running && std::ranges::none_of(_allSequences, isRunning)) {
    _state = SequenceState::Complete;
    ShowWhatIsLeft();
  } else if (_state == SequenceState::Complete) {
    StopAllChoreography();
  }
}

// By index, because those that start may add others.
void ChoreographySequencer::RunChildren(int64_t parent, std::string_view animationEvent) {
  for (size_t i = 0; i < _allSequences.size(); ++i) {
    MoveSequence& child = _allSequences[i];
    if (child.parent == parent && child.state == MoveSequence::State::Idle &&
        child.step.animationEvent == animationEvent) {
      RunMoveSequence(child);
    }
  }
}

void ChoreographySequencer::RunMoveSequence(MoveSequence& sequence) {
  const ChoreographySequenceStep& step = sequence.step;
  sequence.state = MoveSequence::State::Running;
  const Ref<TacticalPerformer> performer = _stage->GetPerformerByIdInCurrentLayout(step.sourcePerformerID);
  if (!performer || !sequence.timeline) return ShowOutcomeAtOnce(sequence);

  performer->Owner().Get<PerformancePlayerView>()->Play(
      *sequence.timeline,
      {sequence.id, _battleModel, _stage, step.sourcePerformerID, step.targetPerformerIDs,
       step.useCinematicCameras, sequence.choreo},
      step.forceSequence);
}

void ChoreographySequencer::ShowOutcomeAtOnce(const MoveSequence& sequence) {
  const int64_t id = sequence.id;
  // Without a move there is no outcome to show. The model still has that of the last move.
  const std::vector<std::string> targets =
      _actor.empty() ? std::vector<std::string>() : sequence.step.targetPerformerIDs;
  ChoreographyNodeApplyDamage().OnStart({id, _battleModel, _stage, sequence.step.sourcePerformerID, targets});
  _battleModel->Events().TriggerEvent(PerformancePlayerView::PerformanceCompletedEvent, id);
}

// Also starts the steps that waited for a blow, in case it never came.
void ChoreographySequencer::OnPerformanceCompleted(int64_t id) {
  if (_state != SequenceState::Running) return;
  const auto sequence = std::ranges::find(_allSequences, id, &MoveSequence::id);
  if (sequence == _allSequences.end()) return;
  sequence->state = MoveSequence::State::Complete;
  RunChildren(id, ChoreographyNodeApplyDamage::TypeID);
  RunChildren(id, ChoreographySequenceStep::ChoreographyComplete);
}

void ChoreographySequencer::OnAnimationTrigger(const AnimationEventData& trigger) {
  if (_state == SequenceState::Running && !trigger.animationEvent.empty())
    RunChildren(trigger.sequenceID, trigger.animationEvent);
}

void ChoreographySequencer::PlayHitReact(const PlayHitReactEventData& hit) {
  if (_state != SequenceState::Running || !hit.timeline) return;
  MoveSequence& reaction = GenerateMoveSequence({hit.targetPerformerID,
                                                 {hit.sourcePerformerID},
                                                 hit.timeline->Name(),
                                                 "",
                                                 {},
                                                 false,
                                                 hit.foreceSequence});
  reaction.timeline = hit.timeline;
  RunMoveSequence(reaction);
}

// --- the end

void ChoreographySequencer::ShowWhatIsLeft() {
  for (const std::string& target : std::exchange(_unshown, {}))
    _battleModel->UpdateCombatantView(_actor, target);
}

void ChoreographySequencer::StopAllChoreography() {
  if (_loadingTask) _loadingTask->End();
  App().GetPreloadManager().DestroyTask(_loadingTask);
  _allSequences.clear();
  _actor.clear();
  _unshown.clear();
  _state = SequenceState::Idle;
  if (std::exchange(_hasBegun, false))
    _battleModel->Events().TriggerEvent(BattleWords::SequenceCompleteEventName);
}
