#pragma once

#include "engine/content/Asset.h"
#include "game/combat/view/choreography/BattleNodes.h"
#include "game/combat/view/choreography/CameraNodes.h"
#include "game/combat/view/choreography/PerformerNodes.h"

// How one action is shown: a list of nodes at certain frames. It is an asset ("NAME.timeline.json") whose
// name is the id for moves and abilities. It is made from a staging (tools/pack/Staging.h).
class ChoreographyTimeline final : public Asset {
 public:
  static constexpr const char* Extension = ".timeline.json";
  static void Describe(Type<ChoreographyTimeline>& type);

  // In the order in which they are called within a frame.
  std::vector<ChoreographyNodeCharacterAnimation> characterAnimation;
  std::vector<ChoreographyNodeCameraAnimation> cameraAnimation;
  std::vector<ChoreographyNodeCameraShake> cameraShake;
  std::vector<ChoreographyNodeHitReact> hitReact;
  std::vector<ChoreographyNodeApplyDamage> applyDamage;
  std::vector<ChoreographyNodeTextEffect> textEffect;
  std::vector<ChoreographyNodeVFX> vfx;
  std::vector<ChoreographyNodeVisibility> visibility;
  std::vector<ChoreographyNodeEvent> gameEvent;
  std::vector<ChoreographyNodeApplySpeedModifier> applySpeedModifier;

  std::vector<IChoreographyNode*> Nodes();
  int32_t CalculateDuration();                    // in frames
  bool ValidateApplyDamageAfterHitReact() const;  // some damage comes with or after the first flinch
  void DeepCopyFrom(const ChoreographyTimeline& source) { *this = source; }
};

// Where the actor stands and looks at a certain frame of a timeline. Each node continues from where those
// before it have left the actor.
class ChoreographyTimelineHelpers {
 public:
  static Vec3 LerpMovement(float frameTime, Vec3 origin, Vec3 target,
                           const ChoreographyNodeCharacterAnimation& node);
  static Vec3 GetCharacterPositionDuringFrame(const TacticalEncounterLayout& layout,
                                              const TacticalPerformer& performer,
                                              const ChoreographyTimeline& timeline, Vec3 targetPoint,
                                              float frameTime);
  static Vec3 GetCharacterFacingDuringFrame(const TacticalEncounterLayout& layout,
                                            const TacticalPerformer& performer,
                                            const ChoreographyTimeline& timeline, Vec3 targetPoint,
                                            Vec3 position, float frameTime);
};
