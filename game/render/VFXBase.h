#pragma once

#include "engine/objects/Layout.h"
#include "game/app/Event.h"
#include "game/assets/AssetHandle.h"

class ParticleSystem;

// Where an effect stands when it starts: below one of its attachments, at one of its positions, or on the
// ground under it.
JSON_ENUM(VFXType, None, TargetedStart, TargetedEnd, ConnectedStartToEnd, ConnectedEndToStart, WorldStart,
          WorldEnd, GroundStart, GroundEnd);

// The root of every effect. It is made switched off, plays from StartEffect on, and is cleared away by the
// VFXManager when its life has run out.
// later: the hooks for beams and projectiles, and the effects that follow one that dies
class VFXBase : public Component, public IEventListener {
 public:
  static void Describe(Type<VFXBase>& type);

  static inline Vec3 GroundPosition = Vec3(0);

  AssetHandle<Template> assetHandle;
  bool destroyWhenDead = true;
  bool fadeOutWhenDead = false;  // what is in the air plays out
  bool isLooping = false;
  float life = 1;
  VFXType type = VFXType::TargetedEnd;

  float Duration() const { return _startingLife; }
  bool HasStarted() const { return _hasStarted; }
  bool IsDead() const { return life <= 0; }
  Ref<ParticleSystem> MainParticleSystem() const { return _mainParticleSystem; }

  void SetMaxParticlesAndRate(int32_t maxParticles, float playbackRate);  // they hold from the start on
  void SetAttactmentPoints(Ref<Object> start, Ref<Object> end);
  void StartEffect(Vec3 startPos, Vec3 endPos);
  void EndEffect();

  bool HandleEvent(const IEvent& event) override;
  void OnCreated() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  void Place(Vec3 start, Vec3 end);
  void SetTreeActive(bool active);

  float _startingLife = 1;
  bool _hasStarted = false;
  int32_t _maxParticles = 1000;
  float _playbackRate = 1;
  Ref<ParticleSystem> _mainParticleSystem;
  Ref<Object> _startAttatchment, _endAttatchment;
};
