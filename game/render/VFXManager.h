#pragma once

#include "game/render/VFXBase.h"

class OstrelApp;

// Makes effects from their templates, and clears away those that are over.
// later: clones of effects, the ground point, and the speed of a battle
class VFXManager : public Tracked {
 public:
  void Setup(const OstrelApp& app);
  void Teardown();
  void OnLateUpdate();

  // Calls back in a later frame with an effect that has not started; never for one that cannot be loaded.
  void CreateEffect(const std::string& effectPrefab, Action<VFXBase&> onCreated);

 private:
  void OnVFXLoaded(const std::string& effectPrefab, const AssetHandle<Template>& handle,
                   const Action<VFXBase&>& onCreated);
  static void DestroyVFX(VFXBase& effect);

  const OstrelApp* _app = nullptr;
  std::vector<Ref<VFXBase>> _runningEffects;
  int32_t _maxParticles = 100;
  float _playbackRate = 1;
};
