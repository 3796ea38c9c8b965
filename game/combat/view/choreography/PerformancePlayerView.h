#pragma once

#include <deque>

#include "game/cellar/Listening.h"
#include "game/combat/view/choreography/IChoreographyNode.h"

class ChoreographyTimeline;

// Plays timelines on a performer, one after the other, in battle time. It calls their nodes at the right
// frames, and moves the performer. Every playback, even an interrupted one, ends with a
// PerformanceCompletedEvent.
class PerformancePlayerView final : public Component {
 public:
  struct ScrubInjection {
    int32_t frame = 0;
  };
  static constexpr EventName<int64_t> PerformanceCompletedEvent{"PerformanceCompletedEvent"};
  // Sent by the developers' tool.
  static constexpr EventName<ScrubInjection> ChoreographyToolFrameBroadcast{"ChoreographyToolFrameBroadcast"};
  static constexpr EventName<> ChoreographyToolInterruptChoregraphy{"ChoreographyToolInterruptChoregraphy"};
  static void Describe(Type<PerformancePlayerView>& type);

  // With `force`, it first ends what is playing.
  void Play(ChoreographyTimeline& timeline, Performance performance, bool force);
  void ForceUpdateToFrame(int32_t frame);
  void StopAll();

  bool IsPlaying() const { return !_states.empty(); }
  float Ticker() const { return _ticker; }  // seconds since the start of what is playing

  void OnFrame() override;
  void OnDestroyed() override { StopAll(); }

 private:
  struct PerformerPlayerState {
    Performance performance;
    Ref<ChoreographyTimeline> timeline;
    std::vector<IChoreographyNode*> nodes;  // the ones to call
    std::vector<IChoreographyNode*> ended;
    int32_t duration = 0;
    bool begun = false;
  };
  using State = std::shared_ptr<PerformerPlayerState>;

  void Listen(EventManager& events);
  void BeginHead();
  void Advance(const State& state, float seconds);
  void OnEnd();
  void EndNode(PerformerPlayerState& state, IChoreographyNode& node);
  // Calls the nodes that are due. It stops if one of them ends the playback.
  template <class IsDue, class Call>
  void Dispatch(const State& state, IsDue isDue, Call call);
  bool IsHead(const State& state) const { return IsPlaying() && _states.front() == state && state->timeline; }
  void MovePerformer(const State& state) const;
  float FrameTime() const;

  Ref<EventManager> _events;
  std::deque<State> _states;
  float _ticker = 0;
  Listening _heard;
};
