#include "game/render/vfx/VFXBase.h"

#include "engine/base/Clock.h"
#include "engine/drawing/ParticleSystem.h"
#include "game/assets/AssetManager.h"
#include "game/common/OstrelApp.h"
#include "game/render/vfx/VFXManager.h"

static const Json::Registered<VFXBase> registered;

void VFXBase::Describe(Type<VFXBase>& type) {
  type.Base<Component>();
  JSON_FIELDS(VFXBase, destroyWhenDead, fadeOutWhenDead, isLooping, life, type, breakIntoVFXPrefabs);
  type.Operation("OnAssetLoaded", &VFXBase::OnAssetLoaded);
  type.Operation("OnAssetUnloaded", &VFXBase::OnAssetUnloaded);
}

void VFXBase::OnCreated() {
  _startingLife = life;
  _mainParticleSystem = Owner().Get<ParticleSystem>();
  if (!_mainParticleSystem) {
    _mainParticleSystem = &Owner().Add<ParticleSystem>();
    _mainParticleSystem->emits = false;
  }
  SetTreeActive(false);
  OnAwake();
}

void VFXBase::SetAttactmentPoints(Ref<Object> start, Ref<Object> end) {
  _startAttatchment = std::move(start);
  _endAttatchment = std::move(end);
}

void VFXBase::StartEffect(Vec3 startPos, Vec3 endPos) {
  if (std::exchange(_hasStarted, true)) return;
  if (const Ref<OstrelApp> app = OstrelApp::Instance())
    _heard.On(app->GetEventManager(), BaseApp::SceneStopEventName, {this, &VFXBase::EndWithScene});
  _startPosition = startPos;
  _endPosition = endPos;
  Place();
  ApplyCap();  // before the first particles are born
  SetTreeActive(true);
  OnStartEffect(startPos, endPos);
  ApplyRates();
  Owner().SendDown("OnEffectStarted", Ref<Component>(this));
}

void VFXBase::Place() {
  Object& effect = Owner();
  const auto attach = [&](const Ref<Object>& parent) {
    effect.SetParent(parent);
    effect.SetLocalPosition(Vec3(0));
  };
  if (type == VFXType::GroundStart) _startPosition.y = GroundPosition.y;
  if (type == VFXType::GroundEnd) _endPosition.y = GroundPosition.y;

  effect.SetParent(nullptr);
  switch (type) {
    case VFXType::TargetedStart:
    case VFXType::ConnectedStartToEnd:
      attach(_startAttatchment);
      break;
    case VFXType::TargetedEnd:
    case VFXType::ConnectedEndToStart:
      attach(_endAttatchment);
      break;
    case VFXType::WorldStart:
    case VFXType::GroundStart:
      effect.SetPosition(_startPosition);
      break;
    case VFXType::WorldEnd:
    case VFXType::GroundEnd:
      effect.SetPosition(_endPosition);
      break;
    case VFXType::None:
      break;
  }
  effect.SetLocalPlace(effect.LocalPosition(), Quat(1, 0, 0, 0), Vec3(1));
}

void VFXBase::SetTreeActive(bool active) {
  Owner().VisitTree([active](Object& object) {
    object.SetActive(active);
    return true;
  });
}

void VFXBase::OnFrame() {
  if (!_hasStarted) return;
  if (!isLooping) life -= Clock::FrameTime() * CalculatedPlayBackRate();
  OnUpdate();
}

// --- particles

void VFXBase::OverrideParticleSystemColor(Color color) {
  Owner().SendDown("Dye", color);
}

void VFXBase::SetMaxParticlesAndRate(int32_t maxParticles, float playbackRate, float playbackRateModifier) {
  _maxParticles = maxParticles;
  _playbackRate = playbackRate;
  _playbackRateModifier = playbackRateModifier;
}

void VFXBase::UpdatePlaybackRate(float playbackRate) {
  _playbackRate = playbackRate;
  ApplyRates();
}

void VFXBase::UpdatePlaybackRateModifier(float playbackRateModifier) {
  _playbackRateModifier = playbackRateModifier;
  ApplyRates();
}

void VFXBase::ApplyRates() {
  for (const Ref<ParticleSystem>& particles : Owner().GetAllInTree<ParticleSystem>(true)) {
    particles->playbackSpeed = CalculatedPlayBackRate();
  }
}

void VFXBase::ApplyCap() {
  for (const Ref<ParticleSystem>& particles : Owner().GetAllInTree<ParticleSystem>(true)) {
    particles->maximum = _maxParticles;
  }
}

// --- the end

void VFXBase::EndEffect() {
  life = -1;
  _hasStarted = false;
}

void VFXBase::EndWithScene() {
  life = -1;
  destroyWhenDead = true;
  fadeOutWhenDead = false;
}

void VFXBase::OnDeath() {
  _heard.End();
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (!app) return;
  // This effect is gone by the time the next ones have been loaded.
  const auto follow = [start = _startAttatchment, end = _endAttatchment](VFXBase& next) {
    next.SetAttactmentPoints(start, end);
    next.StartEffect(start ? start->Position() : Vec3(0), end ? end->Position() : Vec3(0));
  };
  for (const std::string& name : breakIntoVFXPrefabs) app->GetVFXManager().CreateEffect(name, follow);
}

void VFXBase::OnDestroyed() {
  OnDestroyEffect();
  assetHandle = {};
  bundleAssetHandle = {};
  Owner().SendDown("OnEffectDestroyed");
}

void VFXBase::OnAssetLoaded() {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (!app) return;
  for (const std::string& name : breakIntoVFXPrefabs) {
    _breakIntoVFXPrefabsHandles.push_back(app->GetAssetManager().LoadAssetAsync<Template>(name));
  }
}
