#pragma once

#include "game/cellar/Event.h"
#include "game/combat/view/camera/CameraShakeEvent.h"
#include "game/combat/view/choreography/IChoreographyNode.h"

class ChoreographyCamera;
class CombatCamera;

// Timeline nodes that control the camera.

// A cinematic shot: puts the actor in front of its targets, hides everybody else, and flies the camera along
// its curves. They are relative to the point between the two attachments, with z in the blow's direction.
// With the source attachment IgnoreTargetRotation, they are relative to the actor, and move with it.
class ChoreographyNodeCameraAnimation final : public IChoreographyNode {
 public:
  struct CinematicCameraStartEventData {
    std::string sourcePerformerID;
    std::vector<std::string> targetPerformerIDs;
  };
  static constexpr std::string_view TypeID = "CameraAnimation";
  static constexpr EventName<CinematicCameraStartEventData> CinematicCameraStartedEvent{
      "CinematicCameraStartedEvent"};
  static constexpr EventName<> CinematicCameraEndedEvent{"CinematicCameraEndedEvent"};
  static void Describe(Json::Type<ChoreographyNodeCameraAnimation>& type);

  int32_t frames = 0;
  int32_t frameOffsetFromStart = 0;  // the curves start that far in, too
  Ref<ChoreographyCamera> cameraPrefab;
  std::optional<float> distance;  // between the actor and its targets, if not the default
  CombatAttachment sourceAttachment = CombatAttachment::Actor, targetAttachment = CombatAttachment::Target;

  std::string_view Type() const override { return TypeID; }
  int32_t Frames() const override { return frames; }
  int32_t FrameOffsetFromStart() const override { return frameOffsetFromStart; }
  void OnStart(const Performance& performance) override;
  void ForceUpdate(const Performance& performance, int32_t framesSinceStart) override;
  void OnEnd(const Performance& performance) override;

 private:
  void SetupCamera(const Performance& performance, TacticalPerformer& source, Vec3 targetPoint);

  std::optional<int64_t> _playing;  // the playback that has the camera
  Ref<CombatCamera> _combatCamera;
};

// Shakes the camera at its usual place. Cinematic shots are not affected.
class ChoreographyNodeCameraShake final : public IChoreographyNode {
 public:
  using ShakeData = CameraShakeEvent::ShakeData;
  struct ForcedShakeData {
    int32_t currentFrame = 0;
    ShakeData data;
  };
  static constexpr std::string_view TypeID = "CameraShake";
  static void Describe(Json::Type<ChoreographyNodeCameraShake>& type);

  int32_t frames = 0;
  ShakeData data;

  std::string_view Type() const override { return TypeID; }
  int32_t Frames() const override { return frames; }
  void OnStart(const Performance& performance) override;
  void ForceUpdate(const Performance& performance, int32_t framesSinceStart) override;
};
