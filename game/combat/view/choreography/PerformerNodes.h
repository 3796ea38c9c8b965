#pragma once

#include "game/combat/sim/CombatUtils.h"
#include "game/combat/view/choreography/IChoreographyNode.h"
#include "game/render/motion/AnimationAction.h"

class ChoreographyTimeline;
class TacticalEncounterLayout;
class VFXBase;

// Timeline nodes that control the figures.

JSON_ENUM(CombatActionMotion, Instant, Move, MoveSmooth, MoveQuadEaseIn, MoveQuadEaseOut, MoveCubicEaseIn,
          MoveCubicEaseOut);
JSON_ENUM(CombatActionOffset, OnTopOf, Closest, Close, Far, Furthest);
JSON_ENUM(CombatActionFacing, TeamFacing, Target, Origin, Center);

// Makes the actor play an animation state, and says where it stands and looks at the end of the node: at some
// distance from the attachment, on the side of its own usual place.
class ChoreographyNodeCharacterAnimation final : public IChoreographyNode {
 public:
  static constexpr std::string_view TypeID = "CharacterAnimation";
  static inline std::optional<CombatActionFacing> FacingOverride;  // for everybody, during a cinematic shot
  static void Describe(Json::Type<ChoreographyNodeCharacterAnimation>& type);

  int32_t frames = 0, frameOffsetFromStart = 0;
  CombatActionMotion motion = CombatActionMotion::Instant;
  CombatAttachment attachment = CombatAttachment::Target;
  CombatActionOffset offset = CombatActionOffset::OnTopOf;
  float extraOffset = 0;
  CombatActionFacing facing = CombatActionFacing::TeamFacing;
  AnimationAction state = AnimationAction::None;  // None keeps the present animation
  float crossFadeDuration = 0.1f;

  std::string_view Type() const override { return TypeID; }
  int32_t Frames() const override { return frames; }
  int32_t FrameOffsetFromStart() const override { return frameOffsetFromStart; }
  void OnStart(const Performance& performance) override;
  void ForceUpdate(const Performance& performance, int32_t framesSinceStart) override;

  Vec3 CalculateEndPoint(const TacticalEncounterLayout& layout, int32_t factionId, Vec3 originPoint,
                         Vec3 targetPoint) const;
  Vec3 CalculateEndFacing(const TacticalEncounterLayout& layout, int32_t factionId, Vec3 originPoint,
                          Vec3 targetPoint, Vec3 endPoint) const;  // not normalized
};

// Makes the targets play a timeline of their own, whatever they were doing.
class ChoreographyNodeHitReact final : public IChoreographyNode {
 public:
  static constexpr std::string_view TypeID = "HitReact";
  static void Describe(Json::Type<ChoreographyNodeHitReact>& type);

  Ref<ChoreographyTimeline> hitReactOverridePrefab;
  ChoreoTargetPosition positionIndex = ChoreoTargetPosition::All;

  std::string_view Type() const override { return TypeID; }
  void OnStart(const Performance& performance) override;
};

// Starts effects. If the two attachments differ, there is one from the actor to each target. Otherwise there
// is one at each place that the attachment stands for.
class ChoreographyNodeVFX final : public IChoreographyNode {
 public:
  static constexpr std::string_view TypeID = "VFX";
  static void Describe(Json::Type<ChoreographyNodeVFX>& type);

  Ref<VFXBase> prefab;
  std::optional<Color> colorTint;
  int32_t arrivesIn = 0;  // how many frames a missile needs to reach its target, whatever the distance
  CombatAttachment startAttachment = CombatAttachment::Actor, endAttachment = CombatAttachment::Actor;
  std::string startBone, endBone;  // if empty, the root of the figure
  ChoreoTargetPosition positionIndex = ChoreoTargetPosition::All;

  std::string_view Type() const override { return TypeID; }
  void OnStart(const Performance& performance) override;

 private:
  void CreateVFX(const Performance& performance, const TacticalPerformer& source,
                 const TacticalPerformer& target) const;
};
