#include "game/combat/view/choreography/ChoreographyTimeline.h"

#include "engine/objects/DescribedAsset.h"
#include "game/combat/view/TacticalPerformer.h"

namespace {

const DescribedAsset::Loader<ChoreographyTimeline> loader(ChoreographyTimeline::Extension);

float Eased(CombatActionMotion motion, float t) {
  switch (motion) {
    case CombatActionMotion::MoveSmooth:
      return t * t * (3 - 2 * t);
    case CombatActionMotion::MoveQuadEaseIn:
      return t * t;
    case CombatActionMotion::MoveQuadEaseOut:
      return -t * (t - 2);
    case CombatActionMotion::MoveCubicEaseIn:
      return t * t * t;
    case CombatActionMotion::MoveCubicEaseOut:
      return (t - 1) * (t - 1) * (t - 1) + 1;
    default:
      return t;
  }
}

template <class EndOf>
Vec3 Follow(const ChoreographyTimeline& timeline, float frameTime, Vec3 value, const EndOf& endOf) {
  const int32_t frame = FloorToInt(frameTime);
  for (const ChoreographyNodeCharacterAnimation& node : timeline.characterAnimation) {
    if (node.startFrame > frame) continue;
    const bool onItsWay = frame < node.EndFrame() && node.motion != CombatActionMotion::Instant;
    value = onItsWay ? ChoreographyTimelineHelpers::LerpMovement(frameTime, value, endOf(node), node)
                     : endOf(node);
  }
  return value;
}

}  // namespace

void ChoreographyTimeline::Describe(Type<ChoreographyTimeline>& type) {
  JSON_FIELDS(ChoreographyTimeline, characterAnimation, cameraAnimation, cameraShake, hitReact, applyDamage,
              textEffect, vfx, visibility, gameEvent, applySpeedModifier);
}

std::vector<IChoreographyNode*> ChoreographyTimeline::Nodes() {
  std::vector<IChoreographyNode*> nodes;
  const auto append = [&nodes](auto&... lists) {
    (std::ranges::transform(lists, std::back_inserter(nodes), [](IChoreographyNode& node) { return &node; }),
     ...);
  };
  append(characterAnimation, cameraAnimation, cameraShake, hitReact, applyDamage, textEffect, vfx, visibility,
         gameEvent, applySpeedModifier);
  return nodes;
}

int32_t ChoreographyTimeline::CalculateDuration() {
  int32_t duration = 0;
  for (const IChoreographyNode* node : Nodes()) duration = std::max(duration, node->EndFrame());
  return duration;
}

bool ChoreographyTimeline::ValidateApplyDamageAfterHitReact() const {
  if (hitReact.empty()) return true;
  const int32_t firstFlinch = std::ranges::min(hitReact, {}, &IChoreographyNode::startFrame).startFrame;
  return std::ranges::any_of(applyDamage,
                             [&](const auto& damage) { return damage.startFrame >= firstFlinch; });
}

// --- movement

Vec3 ChoreographyTimelineHelpers::LerpMovement(float frameTime, Vec3 origin, Vec3 target,
                                               const ChoreographyNodeCharacterAnimation& node) {
  const float t = (frameTime - static_cast<float>(node.startFrame)) / static_cast<float>(node.frames);
  return Lerp(origin, target, Eased(node.motion, t));
}

Vec3 ChoreographyTimelineHelpers::GetCharacterPositionDuringFrame(const TacticalEncounterLayout& layout,
                                                                  const TacticalPerformer& performer,
                                                                  const ChoreographyTimeline& timeline,
                                                                  Vec3 targetPoint, float frameTime) {
  const Vec3 origin = performer.CurrentOriginPoint;
  return Follow(timeline, frameTime, origin, [&](const ChoreographyNodeCharacterAnimation& node) {
    return node.CalculateEndPoint(layout, performer.Config().FactionID, origin, targetPoint);
  });
}

// Directions are normalized before blending, or a distant target would turn the figure abruptly.
Vec3 ChoreographyTimelineHelpers::GetCharacterFacingDuringFrame(const TacticalEncounterLayout& layout,
                                                                const TacticalPerformer& performer,
                                                                const ChoreographyTimeline& timeline,
                                                                Vec3 targetPoint, Vec3 position,
                                                                float frameTime) {
  const Vec3 origin = performer.CurrentOriginPoint;
  if (Near(origin, targetPoint)) return performer.CurrentOriginFacing;
  return Follow(timeline, frameTime, performer.CurrentOriginFacing, [&](const auto& node) {
    return Normalize(
        node.CalculateEndFacing(layout, performer.Config().FactionID, origin, targetPoint, position));
  });
}
