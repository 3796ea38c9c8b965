#pragma once

#include <deque>

#include "game/assets/PreloadManager.h"
#include "game/cellar/Listening.h"
#include "game/combat/view/choreography/BattleSequenceFilter.h"
#include "game/combat/view/choreography/IChoreographySequencer.h"

class ChoreographyTimeline;
class OstrelApp;

// The battle's view. It splits a move into steps (BattleSequenceFilter), loads their timelines, and lets the
// performers play them. A step starts when its parent is over or has landed its blow. The BattleManager gets
// SequenceBeginEventName before all this, and SequenceCompleteEventName after it.
//
// If a step has no timeline or performer, its outcome is shown at once. Whatever the steps have not shown is
// shown at the end of the move, so that the bars then match the simulation.
class ChoreographySequencer : public Tracked, public IChoreographySequencer {
 public:
  struct AnimationEventData {
    int64_t sequenceID = 0;
    std::string animationEvent;
  };
  struct PlayHitReactEventData {
    Ref<ChoreographyTimeline> timeline;
    std::string sourcePerformerID;
    std::string targetPerformerID;  // who plays it
    bool foreceSequence = false;
  };
  static constexpr EventName<AnimationEventData> OnAnimationTriggerEventName{"OnAnimationTrigger"};
  static constexpr EventName<PlayHitReactEventData> OnPlayHitReactEventName{"OnPlayHitReact"};

  ChoreographySequencer(OstrelApp& app, BattleModel& battleModel);
  ~ChoreographySequencer() override;

  void Update() override;
  bool CanExecuteMove() const override { return _state == SequenceState::Idle; }
  void ExecuteMove(const MoveHistory& moveHistory) override;

  void BeginBulkExecuteChoreography() override;
  void AddBulkExecuteChoreography(const std::string& choreographyID, const std::string& sourcePerformerID,
                                  const std::vector<std::string>& targetPerformerIDs,
                                  bool useCinematicCameras) override;
  void EndBulkExecuteChoreography(bool runAllSequences) override;

  // For a timeline that is already in memory. Its owner must keep it until it has been played.
  void ExecuteChoreography(ChoreographyTimeline& timeline, const std::string& sourcePerformerID,
                           const std::vector<std::string>& targetPerformerIDs, bool useCinematicCameras);
  void StopAllChoreography();

 private:
  enum class SequenceState { Idle, BulkLoading, Loading, LoadComplete, Running, Complete };
  struct MoveSequence {
    enum class State { Idle, Running, Complete };

    int64_t id = 0;
    int64_t parent = 0;             // 0 for none
    ChoreographySequenceStep step;  // without its children
    State state = State::Idle;
    Ref<ChoreographyTimeline> timeline;
    AssetHandle<Asset> choreo;
  };

  void Listen(EventManager& events);
  MoveSequence& GenerateMoveSequence(ChoreographySequenceStep step, int64_t parent = 0);
  void Begin();
  void LoadChoreographies();
  void OnChoreographiesLoaded(const PreloadTask::Assets& handles);
  void RunMoveSequence(MoveSequence& sequence);
  void ShowOutcomeAtOnce(const MoveSequence& sequence);
  void RunChildren(int64_t parent, std::string_view animationEvent);
  void OnPerformanceCompleted(int64_t id);
  void OnAnimationTrigger(const AnimationEventData& trigger);
  void PlayHitReact(const PlayHitReactEventData& hit);
  void ShowWhatIsLeft();

  const Ref<BattleModel> _battleModel;
  const Ref<BattleStage> _stage;
  SequenceState _state = SequenceState::Idle;
  bool _hasBegun = false;  // the BattleManager waits for the end
  std::unique_ptr<PreloadTask> _loadingTask;
  std::deque<MoveSequence> _allSequences;  // it grows while one of them is being started

  std::string _actor;
  std::vector<std::string> _unshown;  // targets of the move whose new state has not been shown
  Listening _heard;
};
