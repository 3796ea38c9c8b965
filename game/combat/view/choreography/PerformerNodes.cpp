#include "game/combat/view/choreography/PerformerNodes.h"

#include "engine/objects/References.h"
#include "game/combat/sim/BattleModel.h"
#include "game/combat/view/BattleStage.h"
#include "game/combat/view/TacticalEncounterLayout.h"
#include "game/combat/view/TacticalPerformer.h"
#include "game/combat/view/choreography/ChoreographySequencer.h"
#include "game/combat/view/choreography/ChoreographyTimeline.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/render/motion/CharacterAnimationController.h"
#include "game/render/vfx/VFXManager.h"
#include "game/render/vfx/VFXProjectile.h"

bool CombatUtils::AppliesToPerformerPosition(int32_t positionIndex, ChoreoTargetPosition position,
                                             int32_t sourceFaction) {
  if (position == ChoreoTargetPosition::All) return true;
  const auto counted = static_cast<int32_t>(position);
  return positionIndex == (sourceFaction == BattleWords::DefenderFactionID ? 5 - counted : counted);
}

namespace {

std::vector<Ref<TacticalPerformer>> TargetsAt(ChoreoTargetPosition position, const Performance& performance,
                                              const TacticalPerformer& source) {
  std::vector<Ref<TacticalPerformer>> targets = performance.Targets();
  std::erase_if(targets, [&](const Ref<TacticalPerformer>& target) {
    return !CombatUtils::AppliesToPerformerPosition(target->Config().PositionIndex, position,
                                                    source.Config().FactionID);
  });
  return targets;
}

struct EffectEnd {
  Ref<Object> follows;
  Vec3 position = Vec3(0);
};

EffectEnd GetAttachmentAndPosition(const TacticalEncounterLayout& layout, CombatAttachment attachment,
                                   const std::string& bone, const TacticalPerformer& source,
                                   const TacticalPerformer& target) {
  switch (attachment) {
    case CombatAttachment::Actor:
    case CombatAttachment::Target: {
      const Ref<Object> node = (attachment == CombatAttachment::Actor ? source : target).Bone(bone);
      return {node, node->Position()};
    }
    case CombatAttachment::ActorTeamCenter:
      return {nullptr, layout.GetTeamCenter(source.Config().FactionID)};
    case CombatAttachment::TargetTeamCenter:
      return {nullptr, layout.GetTeamCenter(target.Config().FactionID)};
    case CombatAttachment::EncounterCenter:
      return {nullptr, layout.GetBattleCenter()};
    default:
      return {};
  }
}

}  // namespace

// --- the actor

void ChoreographyNodeCharacterAnimation::Describe(Json::Type<ChoreographyNodeCharacterAnimation>& type) {
  type.Base<IChoreographyNode>();
  JSON_FIELDS(ChoreographyNodeCharacterAnimation, frames, frameOffsetFromStart, motion, attachment, offset,
              extraOffset, facing, state, crossFadeDuration);
}

void ChoreographyNodeCharacterAnimation::OnStart(const Performance& performance) {
  const Ref<TacticalPerformer> source = performance.Source();
  if (source && state != AnimationAction::None) source->RequestAnimationState(state, crossFadeDuration);
}

void ChoreographyNodeCharacterAnimation::ForceUpdate(const Performance& performance,
                                                     int32_t framesSinceStart) {
  const Ref<TacticalPerformer> source = performance.Source();
  if (!source || state == AnimationAction::None) return;
  source->Owner().Get<CharacterAnimationController>()->ForceActionWithFrame(state, framesSinceStart);
}

Vec3 ChoreographyNodeCharacterAnimation::CalculateEndPoint(const TacticalEncounterLayout& layout,
                                                           int32_t factionId, Vec3 originPoint,
                                                           Vec3 targetPoint) const {
  float distance = extraOffset;
  if (offset != CombatActionOffset::OnTopOf)
    distance += GlobalConfigManager::rpgNodeAttackPointDistances.at(static_cast<size_t>(offset) - 1);
  const Vec3 away = Normalize(originPoint - targetPoint) * distance;
  switch (attachment) {
    case CombatAttachment::Actor:
      return originPoint + away;
    case CombatAttachment::Target:
      return targetPoint + away;
    case CombatAttachment::ActorTeamCenter:
      return layout.GetTeamCenter(factionId) + away;
    case CombatAttachment::TargetTeamCenter:
      return layout.GetTeamCenter(TacticalEncounterLayout::OtherTeam(factionId)) + away;
    case CombatAttachment::EncounterCenter:
      return layout.GetBattleCenter() + away;
    default:
      return Vec3(0);
  }
}

Vec3 ChoreographyNodeCharacterAnimation::CalculateEndFacing(const TacticalEncounterLayout& layout,
                                                            int32_t factionId, Vec3 originPoint,
                                                            Vec3 targetPoint, Vec3 endPoint) const {
  switch (FacingOverride.value_or(facing)) {
    case CombatActionFacing::TeamFacing:
      return layout.GetTeamFacing(factionId);
    case CombatActionFacing::Target:
      return targetPoint - endPoint;
    case CombatActionFacing::Origin:
      return originPoint - endPoint;
    case CombatActionFacing::Center:
      return layout.GetBattleCenter() - endPoint;
  }
  return Vec3(0);
}

// --- the targets

void ChoreographyNodeHitReact::Describe(Json::Type<ChoreographyNodeHitReact>& type) {
  type.Base<IChoreographyNode>();
  JSON_FIELDS(ChoreographyNodeHitReact, hitReactOverridePrefab, positionIndex);
}

// Those who were missed do not react. Neither do the dead, because that would interrupt their fall.
void ChoreographyNodeHitReact::OnStart(const Performance& performance) {
  const Ref<TacticalPerformer> source = performance.Source();
  if (!hitReactOverridePrefab || !source) return;
  for (const Ref<TacticalPerformer>& target : TargetsAt(positionIndex, performance, *source)) {
    if (target == source || target->IsDead()) continue;
    if (performance.battleModel->WasMissed(target->Config().CombatantID)) continue;
    performance.battleModel->Events().TriggerEvent(ChoreographySequencer::OnPlayHitReactEventName,
                                                   {.timeline = hitReactOverridePrefab,
                                                    .sourcePerformerID = performance.sourcePerformerID,
                                                    .targetPerformerID = target->Config().CombatantID,
                                                    .foreceSequence = true});
  }
}

// --- effects

void ChoreographyNodeVFX::Describe(Json::Type<ChoreographyNodeVFX>& type) {
  type.Base<IChoreographyNode>();
  JSON_FIELDS(ChoreographyNodeVFX, prefab, colorTint, arrivesIn, startAttachment, endAttachment, startBone,
              endBone, positionIndex);
}

void ChoreographyNodeVFX::OnStart(const Performance& performance) {
  using enum CombatAttachment;
  const Ref<TacticalPerformer> source = performance.Source();
  if (!prefab || !source) return;
  const bool atOnePlace = startAttachment == endAttachment;
  if (atOnePlace && startAttachment == IgnoreTargetRotation) return;
  if (atOnePlace && startAttachment != Target && startAttachment != TargetTeamCenter)
    return CreateVFX(performance, *source, *source);

  std::vector<int32_t> factions;
  for (const Ref<TacticalPerformer>& target : TargetsAt(positionIndex, performance, *source)) {
    // Whoever dies of a wound has fallen before its effect begins.
    if (target->IsDead() && target == source) continue;
    // Fallen enemies are hidden, but the ground can still show what brings them back.
    if (target->IsDead() && !target->IsVisible() && prefab->type != VFXType::GroundEnd) continue;
    const bool oneForTeam = atOnePlace && startAttachment == TargetTeamCenter;
    if (oneForTeam && std::ranges::count(factions, target->Config().FactionID)) continue;
    factions.push_back(target->Config().FactionID);
    CreateVFX(performance, *source, *target);
  }
}

void ChoreographyNodeVFX::CreateVFX(const Performance& performance, const TacticalPerformer& source,
                                    const TacticalPerformer& target) const {
  const TacticalEncounterLayout& layout = *performance.stage->SelectedLayout();
  const EffectEnd start = GetAttachmentAndPosition(layout, startAttachment, startBone, source, target);
  const EffectEnd end = GetAttachmentAndPosition(layout, endAttachment, endBone, source, target);
  const Ref<VFXBase> effect = App().GetVFXManager().CloneEffectFromObject(*prefab, start.position);
  if (!effect) return;
  if (performance.choreoHandle) effect->bundleAssetHandle = performance.choreoHandle.Clone();
  if (colorTint) effect->OverrideParticleSystemColor(*colorTint);
  if (const Ref<VFXProjectile> missile = As<VFXProjectile>(effect); missile && arrivesIn > 0) {
    const float seconds = static_cast<float>(arrivesIn) / CharacterAnimationController::AnimationFramerate;
    missile->velocity = (Distance(start.position, end.position) + std::abs(missile->arcHeight) / 2) / seconds;
  }
  effect->SetAttactmentPoints(start.follows, end.follows);
  effect->StartEffect(start.position, end.position);
}
