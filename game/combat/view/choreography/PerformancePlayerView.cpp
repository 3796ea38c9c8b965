#include "game/combat/view/choreography/PerformancePlayerView.h"

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "game/combat/sim/BattleModel.h"
#include "game/combat/view/BattleStage.h"
#include "game/combat/view/TacticalEncounterLayout.h"
#include "game/combat/view/TacticalPerformer.h"
#include "game/combat/view/choreography/ChoreographyTimeline.h"
#include "game/render/motion/CharacterAnimationController.h"

namespace {

const Json::Registered<PerformancePlayerView> registered;

constexpr float framerate = CharacterAnimationController::AnimationFramerate;

int32_t BeginOf(const IChoreographyNode& node) {
  return node.StartFrame() + node.FrameOffsetFromStart();
}

bool Contains(const IChoreographyNode& node, int32_t frame) {
  return frame == node.StartFrame() || (frame > node.StartFrame() && frame < node.EndFrame());
}

// The node whose state the actor plays at this frame. A state goes on after its node has ended.
const IChoreographyNode* PosingAt(const ChoreographyTimeline& timeline, int32_t frame) {
  const IChoreographyNode* latest = nullptr;
  for (const ChoreographyNodeCharacterAnimation& node : timeline.characterAnimation) {
    const bool begun = node.state != AnimationAction::None && BeginOf(node) <= frame;
    if (begun && (!latest || BeginOf(node) >= BeginOf(*latest))) latest = &node;
  }
  return latest;
}

// The world's origin if there are none.
Vec3 CalculateTargetBarycenter(const Performance& performance) {
  const std::vector<Ref<TacticalPerformer>> targets = performance.Targets();
  Vec3 sum(0);
  for (const Ref<TacticalPerformer>& target : targets) sum += target->CurrentOriginPoint;
  return targets.empty() ? sum : sum / static_cast<float>(targets.size());
}

}  // namespace

void PerformancePlayerView::Describe(Type<PerformancePlayerView>& type) {
  type.Base<Component>();
  type.Operation(TacticalPerformer::LeavesMessage.data(), &PerformancePlayerView::StopAll);
}

float PerformancePlayerView::FrameTime() const {
  return _ticker * framerate;
}

template <class IsDue, class Call>
void PerformancePlayerView::Dispatch(const State& state, IsDue isDue, Call call) {
  for (IChoreographyNode* node : state->nodes) {
    if (!IsHead(state)) return;
    if (isDue(*node)) Guarded([&] { call(*node); }, [&] { return "a node of " + state->timeline->Name(); });
  }
}

// --- playing

void PerformancePlayerView::Play(ChoreographyTimeline& timeline, Performance performance, bool force) {
  Listen(performance.battleModel->Events());
  const auto state = std::make_shared<PerformerPlayerState>(PerformerPlayerState{
      std::move(performance), &timeline, timeline.Nodes(), {}, timeline.CalculateDuration()});
  if (!state->performance.useCinematicCameras)
    std::erase_if(state->nodes,
                  [](auto* node) { return node->Type() == ChoreographyNodeCameraAnimation::TypeID; });

  const bool cutsIn = force && IsPlaying();
  _states.insert(cutsIn ? _states.begin() + 1 : _states.end(), state);
  cutsIn ? OnEnd() : BeginHead();
}

void PerformancePlayerView::BeginHead() {
  if (!IsPlaying() || _states.front()->begun) return;
  const State state = _states.front();
  state->begun = true;
  _ticker = 0;
  Dispatch(
      state, [](const auto& node) { return BeginOf(node) == 0; },
      [&](auto& node) { node.OnStart(state->performance); });
  MovePerformer(state);
}

void PerformancePlayerView::OnFrame() {
  if (!IsPlaying()) return;
  const State state = _states.front();
  if (!state->timeline || !state->performance.battleModel) return OnEnd();
  const float speed = state->performance.battleModel->GetPlayerCalculatedAnimationSpeed();
  if (speed > 0) Advance(state, speed * Clock::FrameTime());
}

void PerformancePlayerView::Advance(const State& state, float seconds) {
  const Performance& performance = state->performance;
  const int32_t before = FloorToInt(FrameTime());
  _ticker += seconds;
  const float time = FrameTime();
  const int32_t now = FloorToInt(time);

  Dispatch(
      state, [=](const auto& node) { return before < BeginOf(node) && BeginOf(node) <= now; },
      [&](auto& node) { node.OnStart(performance); });
  Dispatch(
      state, [=](const auto& node) { return node.StartFrame() <= now && before < node.EndFrame(); },
      [&](auto& node) {
        node.OnUpdate(performance, now - node.StartFrame(), time - static_cast<float>(node.StartFrame()));
      });
  Dispatch(
      state, [=](const auto& node) { return before < node.EndFrame() && node.EndFrame() <= now; },
      [&](auto& node) { EndNode(*state, node); });
  MovePerformer(state);
  if (IsHead(state) && now >= state->duration) OnEnd();
}

// Runs after the nodes, because a cinematic shot that begins or ends changes the performer's origin.
void PerformancePlayerView::MovePerformer(const State& state) const {
  const Ref<TacticalEncounterLayout> layout = state->performance.stage->SelectedLayout();
  const Ref<TacticalPerformer> performer = state->performance.Source();
  if (!IsHead(state) || !layout || !performer) return;
  using Plan = ChoreographyTimelineHelpers;
  const Vec3 target = CalculateTargetBarycenter(state->performance);
  const Vec3 position =
      Plan::GetCharacterPositionDuringFrame(*layout, *performer, *state->timeline, target, FrameTime());
  performer->RequestMoveTo(
      position, Plan::GetCharacterFacingDuringFrame(*layout, *performer, *state->timeline, target, position,
                                                    FrameTime()));
  performer->RequestMoveToNext();
}

// --- ending

void PerformancePlayerView::EndNode(PerformerPlayerState& state, IChoreographyNode& node) {
  state.ended.push_back(&node);
  node.OnEnd(state.performance);
}

void PerformancePlayerView::OnEnd() {
  if (!IsPlaying()) return;
  const State state = _states.front();
  _states.pop_front();
  if (state->timeline && state->performance.battleModel) {
    for (IChoreographyNode* node : state->nodes) {
      if (node->EndFrame() > 0 && !std::ranges::count(state->ended, node)) EndNode(*state, *node);
    }
  }
  if (_events) _events->TriggerEvent(PerformanceCompletedEvent, state->performance.id);
  BeginHead();
}

// Timelines that are still waiting do not begin.
void PerformancePlayerView::StopAll() {
  while (IsPlaying()) {
    for (const State& state : _states) state->begun = true;
    OnEnd();
  }
}

// --- events

void PerformancePlayerView::Listen(EventManager& events) {
  if (std::exchange(_events, &events)) return;
  const auto scrub = [this](const ScrubInjection& to) { ForceUpdateToFrame(to.frame); };
  _heard.On(events, ChoreographyToolFrameBroadcast, {this, scrub});
  _heard.On(events, ChoreographyToolInterruptChoregraphy, {this, &PerformancePlayerView::StopAll});
  _heard.On(events, BattleWords::CombatFinishEvent, {this, &PerformancePlayerView::StopAll});
}

void PerformancePlayerView::ForceUpdateToFrame(int32_t frame) {
  const float time = (static_cast<float>(frame) + 0.001f) / framerate;  // safely inside the frame
  if (!IsPlaying() || _ticker == time) return;
  const State state = _states.front();
  const Performance& performance = state->performance;
  const int32_t before = FloorToInt(FrameTime());
  _ticker = time;
  state->ended.clear();

  Dispatch(
      state, [=](const auto& node) { return Contains(node, before) && !Contains(node, frame); },
      [&](auto& node) { node.OnEnd(performance); });
  Dispatch(
      state,
      [=](const auto& node) {
        return Contains(node, frame) && (!Contains(node, before) || frame + BeginOf(node) == 0);
      },
      [&](auto& node) { node.OnStart(performance); });
  const IChoreographyNode* posing = PosingAt(*state->timeline, frame);
  Dispatch(
      state,
      [=](const auto& node) { return &node == posing || (Contains(node, frame) && BeginOf(node) <= frame); },
      [&](auto& node) { node.ForceUpdate(performance, frame - node.StartFrame()); });
  MovePerformer(state);
}
