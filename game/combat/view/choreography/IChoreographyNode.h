#pragma once

#include "engine/objects/Object.h"
#include "game/assets/AssetHandle.h"

class BattleModel;
class BattleStage;
class TacticalPerformer;

// The point that a node's positions are relative to.
JSON_ENUM(CombatAttachment, Actor, Target, ActorTeamCenter, TargetTeamCenter, EncounterCenter,
          IgnoreTargetRotation);

// One playback of a timeline, as its nodes see it.
struct Performance {
  int64_t id = 0;  // of its sequence
  Ref<BattleModel> battleModel;
  Ref<BattleStage> stage;
  std::string sourcePerformerID;
  std::vector<std::string> targetPerformerIDs;
  bool useCinematicCameras = false;
  AssetHandle<Asset> choreoHandle;  // keeps the timeline and its effects in memory; may be empty

  Ref<TacticalPerformer> Source() const;                // null if it has left the stage
  std::vector<Ref<TacticalPerformer>> Targets() const;  // those who are still on it
};

// Something that happens in a timeline, at one frame or during several; a second of battle time has 30
// frames. A node is started at StartFrame + FrameOffsetFromStart, updated from StartFrame on, and ended at
// EndFrame. A playback that is interrupted also ends the nodes that it never started. All playbacks of a
// timeline share its nodes.
class IChoreographyNode {
 public:
  virtual ~IChoreographyNode() = default;
  static void Describe(Json::Type<IChoreographyNode>& type) { JSON_FIELDS(IChoreographyNode, startFrame); }

  int32_t startFrame = 0;

  virtual std::string_view Type() const = 0;
  int32_t StartFrame() const { return startFrame; }
  virtual int32_t Frames() const { return 0; }
  virtual int32_t FrameOffsetFromStart() const { return 0; }
  int32_t EndFrame() const { return startFrame + Frames(); }

  virtual void OnStart(const Performance&) {}
  virtual void OnUpdate(const Performance&, int32_t /*framesSinceStart*/, float /*frameTimeSinceStart*/) {}
  virtual void ForceUpdate(const Performance&, int32_t /*framesSinceStart*/) {}  // the clock was set by hand
  virtual void OnEnd(const Performance&) {}
};
