#include "game/render/vfx/VFXSocketSpawner.h"

#include "game/common/OstrelApp.h"
#include "game/render/motion/CharacterAnimationController.h"
#include "game/render/vfx/VFXManager.h"

static const Json::Registered<VFXSocketSpawner> registered;

void VFXSocketSpawner::VFXSocketElement::Describe(Type<VFXSocketElement>& type) {
  JSON_FIELDS(VFXSocketElement, socketName, vfxPrefab);
}

void VFXSocketSpawner::Describe(Type<VFXSocketSpawner>& type) {
  type.Base<Component>();
  JSON_FIELDS(VFXSocketSpawner, sockets);
}

void VFXSocketSpawner::SpawnVFX(Object& figure, const VFXSocketSpawner& spawner) {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (spawner.sockets.empty() || !app) return;
  const Ref<CharacterAnimationController> bones = figure.GetInParents<CharacterAnimationController>();
  Ref<VFXTracker> tracker = figure.Get<VFXTracker>();
  if (!tracker) tracker = &figure.Add<VFXTracker>();

  for (const VFXSocketElement& socket : spawner.sockets) {
    const Ref<Object> anchor = bones ? bones->GetBoneTransform(socket.socketName) : &figure;
    app->GetVFXManager().CreateEffect(socket.vfxPrefab, [tracker, anchor](VFXBase& effect) {
      if (!tracker || !anchor) return Object::Destroy(&effect.Owner());  // the figure is gone already
      effect.Owner().SetLayerOfTree(tracker->Owner().Layer());
      tracker->TrackVFX(effect);
      effect.SetAttactmentPoints(anchor, anchor);
      effect.StartEffect(anchor->Position(), anchor->Position());
    });
  }
}

void VFXTracker::TrackVFX(VFXBase& effect) {
  _spawnedVFX.emplace_back(&effect);
}

void VFXTracker::OnDestroyed() {
  for (const Ref<VFXBase>& effect : std::exchange(_spawnedVFX, {})) {
    if (effect) effect->EndEffect();
  }
}
