#pragma once

#include "engine/objects/Layout.h"
#include "game/assets/AssetHandle.h"
#include "game/cellar/Fields.h"
#include "game/cellar/Listening.h"
#include "json/Enum.h"

class ParticleSystem;

// Where an effect is placed: attached to an object, at one of its points, or on the ground below.
JSON_ENUM(VFXType, None, TargetedStart, TargetedEnd, ConnectedStartToEnd, ConnectedEndToStart, WorldStart,
          WorldEnd, GroundStart, GroundEnd);

// The root of every effect's layout. The VFXManager creates it switched off. Its owner attaches it and starts
// it, and the manager removes it when its life is over.
class VFXBase : public Component {
 public:
  static void Describe(Type<VFXBase>& type);
  static inline Vec3 GroundPosition = Vec3(0);  // only the height is used

  // --- set by the layout
  bool destroyWhenDead = true;
  bool fadeOutWhenDead = false;  // existing particles finish first
  bool isLooping = false;        // lives until EndEffect is called
  float life = 1;                // remaining seconds
  VFXType type = VFXType::TargetedEnd;
  std::vector<AssetId> breakIntoVFXPrefabs;  // they start when this one dies

  // These keep the assets of the effect in memory.
  AssetHandle<Template> assetHandle;
  IAssetHandle bundleAssetHandle;

  void SetAttactmentPoints(Ref<Object> start, Ref<Object> end);
  void StartEffect(Vec3 startPos = Vec3(0), Vec3 endPos = Vec3(0));  // only once
  void EndEffect();
  void OverrideParticleSystemColor(Color color);  // also for beams and trails, at any time

  float Duration() const { return _startingLife; }
  bool HasStarted() const { return _hasStarted; }
  bool IsDead() const { return life <= 0; }
  Ref<ParticleSystem> MainParticleSystem() const { return _mainParticleSystem; }
  Ref<Object> StartAttachment() const { return _startAttatchment; }
  Ref<Object> EndAttachment() const { return _endAttatchment; }
  Vec3 StartPosition() const { return _startPosition; }
  Vec3 EndPosition() const { return _endPosition; }
  float CalculatedPlayBackRate() const { return _playbackRate * _playbackRateModifier; }

  // --- for the manager
  void SetMaxParticlesAndRate(int32_t maxParticles, float playbackRate, float playbackRateModifier);
  void UpdatePlaybackRate(float playbackRate);
  void UpdatePlaybackRateModifier(float playbackRateModifier);
  void OnDeath();

  // --- for the asset manager, on the template. The effects that follow stay loaded as long as it does.
  void OnAssetLoaded();
  void OnAssetUnloaded() { _breakIntoVFXPrefabsHandles.clear(); }

  void OnCreated() final;
  void OnFirstFrame() final { OnStart(); }
  void OnFrame() final;
  void OnDestroyed() final;

 protected:
  // --- for derived classes
  virtual void OnAwake() {}
  virtual void OnStart() {}
  virtual void OnStartEffect(Vec3 /*start*/, Vec3 /*end*/) {}
  virtual void OnUpdate() {}
  virtual void OnDestroyEffect() {}

 private:
  void Place();
  void SetTreeActive(bool active);
  void ApplyRates();
  void ApplyCap();
  void EndWithScene();

  float _startingLife = 0;
  bool _hasStarted = false;
  int32_t _maxParticles = 1000;
  float _playbackRate = 1, _playbackRateModifier = 1;
  Ref<ParticleSystem> _mainParticleSystem;
  Ref<Object> _startAttatchment, _endAttatchment;
  Vec3 _startPosition = Vec3(0), _endPosition = Vec3(0);
  std::vector<AssetHandle<Template>> _breakIntoVFXPrefabsHandles;
  Listening _heard;
};
