#include "game/combat/view/choreography/CameraNodes.h"

#include "engine/objects/References.h"
#include "engine/objects/World.h"
#include "game/combat/sim/BattleModel.h"
#include "game/combat/view/BattleStage.h"
#include "game/combat/view/TacticalEncounterLayout.h"
#include "game/combat/view/TacticalPerformer.h"
#include "game/combat/view/camera/ChoreographyCamera.h"
#include "game/combat/view/camera/CombatCamera.h"
#include "game/combat/view/camera/CombatCameraProceduralStrategy.h"
#include "game/combat/view/choreography/PerformerNodes.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/render/vfx/VFXBase.h"

namespace {

using Performers = std::vector<Ref<TacticalPerformer>>;

// The world's origin if there are none.
Vec3 MiddleOfEnemies(const TacticalPerformer& source, const Performers& targets) {
  Vec3 sum(0);
  float count = 0;
  for (const Ref<TacticalPerformer>& target : targets) {
    if (target->Config().FactionID == source.Config().FactionID) continue;
    sum += target->CurrentOriginPoint;
    ++count;
  }
  return count > 0 ? sum / count : sum;
}

// Returns the direction of the blow.
Vec3 SetupSourcePerformer(TacticalPerformer& source, Vec3 targetPoint, float distance) {
  const Vec3 direction = Normalize(targetPoint - source.NextOriginPoint());
  if (direction == Vec3(0)) return source.CurrentOriginFacing;
  source.CurrentOriginPoint = targetPoint - direction * distance;
  source.CurrentOriginFacing = direction;
  source.RequestMoveTo(source.CurrentOriginPoint, direction);
  source.RequestMoveToNext();
  return direction;
}

// An actor who is among its own targets stays where it has just been put.
void SetupTargetPerformers(const TacticalPerformer& source, const Performers& targets, Vec3 direction) {
  for (const Ref<TacticalPerformer>& target : targets) {
    if (target == &source) continue;
    target->ResetOrigin();
    if (target->Config().FactionID != source.Config().FactionID) target->CurrentOriginFacing = -direction;
    target->RequestMoveToOrigin();
  }
}

Vec3 GetAttachement(const TacticalEncounterLayout& layout, const TacticalPerformer& source, Vec3 targetPoint,
                    CombatAttachment attachment) {
  switch (attachment) {
    case CombatAttachment::Actor:
      return source.NextOriginPoint();
    case CombatAttachment::Target:
      return targetPoint;
    case CombatAttachment::ActorTeamCenter:
      return layout.GetTeamCenter(source.Config().FactionID);
    case CombatAttachment::TargetTeamCenter:
      return layout.GetTeamCenter(TacticalEncounterLayout::OtherTeam(source.Config().FactionID));
    case CombatAttachment::EncounterCenter:
      return layout.GetBattleCenter();
    default:
      return Vec3(0);
  }
}

// Effects of earlier moves would hang in the air, some of them larger than the actor.
void EndEarlierEffects() {
  for (const Ref<VFXBase>& effect : World::FindAll<VFXBase>()) {
    if (!effect->isLooping) effect->EndEffect();
  }
}

Ref<CombatCameraProceduralStrategy> PlayerOf(const Ref<CombatCamera>& camera) {
  return camera ? As<CombatCameraProceduralStrategy>(camera->CurrentStrategy()) : nullptr;
}

}  // namespace

// --- the cinematic

void ChoreographyNodeCameraAnimation::Describe(Json::Type<ChoreographyNodeCameraAnimation>& type) {
  type.Base<IChoreographyNode>();
  JSON_FIELDS(ChoreographyNodeCameraAnimation, frames, frameOffsetFromStart, cameraPrefab, distance,
              sourceAttachment, targetAttachment);
}

void ChoreographyNodeCameraAnimation::OnStart(const Performance& performance) {
  const Ref<TacticalPerformer> source = performance.Source();
  if (!source || !cameraPrefab || frames <= frameOffsetFromStart || _playing) return;
  _playing = performance.id;

  BattleModel& battle = *performance.battleModel;
  const Performers targets = performance.Targets();
  const Vec3 targetPoint = MiddleOfEnemies(*source, targets);
  const Vec3 direction = SetupSourcePerformer(*source, targetPoint,
                                              distance.value_or(battle.GlobalConfig().cameraAbilityDistance));
  SetupTargetPerformers(*source, targets, direction);
  SetupCamera(performance, *source, targetPoint);
  EndEarlierEffects();

  ChoreographyNodeCharacterAnimation::FacingOverride = CombatActionFacing::Target;
  battle.Events().TriggerEvent(CinematicCameraStartedEvent,
                               {performance.sourcePerformerID, performance.targetPerformerIDs});
}

void ChoreographyNodeCameraAnimation::SetupCamera(const Performance& performance, TacticalPerformer& source,
                                                  Vec3 targetPoint) {
  _combatCamera = World::FindFirst<CombatCamera>();
  if (!_combatCamera || !_combatCamera->SwitchMode(CombatCamera::Key::Procedural)) return;

  const BattleModel& battle = *performance.battleModel;
  const auto pointOf = [&](CombatAttachment attachment) {
    return GetAttachement(*performance.stage->SelectedLayout(), source, targetPoint, attachment);
  };
  const bool followsActor = sourceAttachment == CombatAttachment::IgnoreTargetRotation;
  PlayerOf(_combatCamera)
      ->Activate(*cameraPrefab, {battle.GetPlayerPrefsAnimationSpeed(), battle.AnimationSpeedModifier},
                 (pointOf(sourceAttachment) + pointOf(targetAttachment)) * 0.5f,
                 followsActor ? Quat(1, 0, 0, 0) : LookRotation(source.NextOriginFacing()),
                 static_cast<float>(frameOffsetFromStart), followsActor ? &source.Owner() : nullptr);
}

void ChoreographyNodeCameraAnimation::ForceUpdate(const Performance&, int32_t framesSinceStart) {
  if (const auto player = PlayerOf(_combatCamera))
    player->currentFrame = static_cast<float>(frameOffsetFromStart + framesSinceStart);
}

void ChoreographyNodeCameraAnimation::OnEnd(const Performance& performance) {
  if (_playing != performance.id) return;
  _playing.reset();
  ChoreographyNodeCharacterAnimation::FacingOverride.reset();

  Performers cast = performance.Targets();
  if (const Ref<TacticalPerformer> source = performance.Source()) cast.push_back(source);
  for (const Ref<TacticalPerformer>& performer : cast) {
    performer->ResetOrigin();
    performer->RequestMoveToOrigin();
  }
  if (const Ref<CombatCamera> camera = std::exchange(_combatCamera, nullptr))
    camera->SwitchMode(CombatCamera::Key::Tactical);
  performance.battleModel->Events().TriggerEvent(CinematicCameraEndedEvent);
}

// --- the shake

void ChoreographyNodeCameraShake::Describe(Json::Type<ChoreographyNodeCameraShake>& type) {
  type.Base<IChoreographyNode>();
  JSON_FIELDS(ChoreographyNodeCameraShake, frames, data);
}

void ChoreographyNodeCameraShake::OnStart(const Performance& performance) {
  data.frames = frames;
  performance.battleModel->Events().QueueEvent(
      ObjectEvent(std::string(CombatCamera::CameraShakeEvent.name), data));
}

void ChoreographyNodeCameraShake::ForceUpdate(const Performance& performance, int32_t framesSinceStart) {
  data.frames = frames;
  performance.battleModel->Events().QueueEvent(ObjectEvent(
      std::string(CombatCamera::ForceCameraShakeEvent.name), ForcedShakeData{framesSinceStart, data}));
}
