#pragma once

#include "engine/objects/Object.h"

class OstrelApp;
class VFXBase;

// Plays an effect at the position of an object. The next effect replaces it.
class VFXCoordinator final : public Tracked {
 public:
  VFXCoordinator(const OstrelApp& app, Ref<Object> referenceObject)
      : _app(app), _reference(std::move(referenceObject)) {}

  // Does nothing if this effect was the last one requested and has not been stopped since.
  void PlayEffect(const std::string& name, Action<VFXBase&> onCreate = {});
  void StopEffect();

 private:
  const OstrelApp& _app;
  Ref<Object> _reference;
  std::string _currentEffectName;
  Ref<VFXBase> _currentEffect;
};
