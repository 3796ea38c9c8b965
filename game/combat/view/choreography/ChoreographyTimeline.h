#pragma once

#include "engine/content/Asset.h"
#include "game/combat/view/choreography/BattleNodes.h"
#include "game/combat/view/choreography/CameraNodes.h"
#include "game/combat/view/choreography/PerformerNodes.h"

// How one action is shown: nodes on an axis of frames. An asset ("NAME.timeline.json") whose name is the id
// that moves and abilities know it by. The pack makes them of stagings (tools/pack/Staging.h).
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
  bool ValidateApplyDamageAfterHitReact() const;  // not all damage comes before the first flinch
  void DeepCopyFrom(const ChoreographyTimeline& source) { *this = source; }
};

// Where the nodes of a timeline have their actor stand and look, so many frames in. Each node goes on from
// where those before it have left the actor.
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
