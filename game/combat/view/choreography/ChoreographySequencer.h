#pragma once

#include <deque>

#include "game/assets/PreloadManager.h"
#include "game/cellar/Listening.h"
#include "game/combat/view/choreography/BattleSequenceFilter.h"
#include "game/combat/view/choreography/IChoreographySequencer.h"

class ChoreographyTimeline;
class OstrelApp;

// The battle's view. It cuts a move into steps (BattleSequenceFilter), loads their timelines and has the
// performers play them: each when its parent is over or has landed its blow. The host hears
// SequenceBeginEventName and SequenceCompleteEventName around that.
//
// A step whose timeline or performer is missing shows its outcome at once, and whatever no step has shown of
// a move is shown at its end: at rest the bars say what the simulation holds.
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

  // For a timeline that is in memory already. Whoever owns it keeps it until it has been played.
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
  bool _hasBegun = false;  // the host waits for the end
  std::unique_ptr<PreloadTask> _loadingTask;
  std::deque<MoveSequence> _allSequences;  // it grows while one of them is being started

  std::string _actor;
  std::vector<std::string> _unshown;  // whom the move has reached
  Listening _heard;
};
