#pragma once

#include <deque>

#include "game/cellar/Listening.h"
#include "game/combat/view/choreography/IChoreographyNode.h"

class ChoreographyTimeline;

// On a performer: plays timelines, one after the other, by a clock of battle time. It calls their nodes as
// the clock passes them and steers the performer. Every playback ends with a PerformanceCompletedEvent, also
// one that is cut short.
class PerformancePlayerView final : public Component {
 public:
  struct ScrubInjection {
    int32_t frame = 0;
  };
  static constexpr EventName<int64_t> PerformanceCompletedEvent{"PerformanceCompletedEvent"};
  // From the developers' tool.
  static constexpr EventName<ScrubInjection> ChoreographyToolFrameBroadcast{"ChoreographyToolFrameBroadcast"};
  static constexpr EventName<> ChoreographyToolInterruptChoregraphy{"ChoreographyToolInterruptChoregraphy"};
  static void Describe(Type<PerformancePlayerView>& type);

  // With force it ends what is playing first.
  void Play(ChoreographyTimeline& timeline, Performance performance, bool force);
  void ForceUpdateToFrame(int32_t frame);
  void StopAll();

  bool IsPlaying() const { return !_states.empty(); }
  float Ticker() const { return _ticker; }  // seconds into what is playing

  void OnFrame() override;
  void OnDestroyed() override { StopAll(); }

 private:
  struct PerformerPlayerState {
    Performance performance;
    Ref<ChoreographyTimeline> timeline;
    std::vector<IChoreographyNode*> nodes;  // those that it calls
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
  // For the nodes that are due, as long as the playback lasts: a node may end it.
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
