#include "game/render/VFXBase.h"

#include "engine/base/Clock.h"
#include "engine/drawing/ParticleSystem.h"
#include "game/app/OstrelApp.h"
#include "game/app/phases/PhaseScenePlay.h"

static const Json::Registered<VFXBase> registered;

void VFXBase::Describe(Type<VFXBase>& type) {
  type.Base<Component>();
  type.Field("destroyWhenDead", &VFXBase::destroyWhenDead);
  type.Field("fadeOutWhenDead", &VFXBase::fadeOutWhenDead);
  type.Field("isLooping", &VFXBase::isLooping);
  type.Field("life", &VFXBase::life);
  type.Field("type", &VFXBase::type);
}

void VFXBase::OnCreated() {
  _startingLife = life;
  _mainParticleSystem = Owner().Get<ParticleSystem>();
  if (!_mainParticleSystem) {
    _mainParticleSystem = &Owner().Add<ParticleSystem>();
    _mainParticleSystem->emits = false;
  }
  SetTreeActive(false);
}

void VFXBase::SetTreeActive(bool active) {
  Owner().VisitTree([active](Object& object) {
    object.SetActive(active);
    return true;
  });
}

void VFXBase::SetMaxParticlesAndRate(int32_t maxParticles, float playbackRate) {
  _maxParticles = maxParticles;
  _playbackRate = playbackRate;
}

void VFXBase::SetAttactmentPoints(Ref<Object> start, Ref<Object> end) {
  _startAttatchment = std::move(start);
  _endAttatchment = std::move(end);
}

void VFXBase::StartEffect(Vec3 startPos, Vec3 endPos) {
  if (std::exchange(_hasStarted, true)) return;
  OstrelApp::Instance()->GetEventManager().AddListener(this, PhaseScenePlay::SceneStopEventName);
  Owner().SetParent(nullptr);
  Place(startPos, endPos);
  Owner().SetLocalPlace(Owner().LocalPosition(), Quat(1, 0, 0, 0), Vec3(1));
  for (const Ref<ParticleSystem>& particles : Owner().GetAllInTree<ParticleSystem>(true)) {
    particles->playbackSpeed = _playbackRate;
    particles->maximum = _maxParticles;
  }
  SetTreeActive(true);
  Owner().SendDown("OnEffectStarted", Ref<VFXBase>(this));
}

void VFXBase::Place(Vec3 start, Vec3 end) {
  const auto attachTo = [this](const Ref<Object>& attachment) {
    Owner().SetParent(attachment);
    Owner().SetLocalPosition(Vec3(0));
  };
  switch (type) {
    case VFXType::None:
      return;
    case VFXType::TargetedStart:
    case VFXType::ConnectedStartToEnd:
      return attachTo(_startAttatchment);
    case VFXType::TargetedEnd:
    case VFXType::ConnectedEndToStart:
      return attachTo(_endAttatchment);
    case VFXType::WorldStart:
      return Owner().SetPosition(start);
    case VFXType::WorldEnd:
      return Owner().SetPosition(end);
    case VFXType::GroundStart:
      return Owner().SetPosition({start.x, GroundPosition.y, start.z});
    case VFXType::GroundEnd:
      return Owner().SetPosition({end.x, GroundPosition.y, end.z});
  }
}

void VFXBase::EndEffect() {
  life = -1;
  _hasStarted = false;
}

void VFXBase::OnFrame() {
  if (_hasStarted && !isLooping) life -= Clock::FrameTime() * _playbackRate;
}

bool VFXBase::HandleEvent(const IEvent& event) {
  if (event.Is(PhaseScenePlay::SceneStopEventName)) {
    life = -1;
    destroyWhenDead = true;
    fadeOutWhenDead = false;
  }
  return false;
}

void VFXBase::OnDestroyed() {
  if (const Ref<OstrelApp> app = OstrelApp::Instance()) {
    app->GetEventManager().DetachListener(this, PhaseScenePlay::SceneStopEventName);
  }
  assetHandle.Release();
  Owner().SendDown("OnEffectDestroyed");
}
