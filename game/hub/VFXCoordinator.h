#pragma once

#include "engine/objects/Object.h"

class OstrelApp;
class VFXBase;

// Keeps one effect playing where an object stands; the next one takes its place.
class VFXCoordinator final : public Tracked {
 public:
  VFXCoordinator(const OstrelApp& app, Ref<Object> referenceObject)
      : _app(app), _reference(std::move(referenceObject)) {}

  // Nothing happens for the one that was asked for last, unless it has been stopped since.
  void PlayEffect(const std::string& name, Action<VFXBase&> onCreate = {});
  void StopEffect();

 private:
  const OstrelApp& _app;
  Ref<Object> _reference;
  std::string _currentEffectName;
  Ref<VFXBase> _currentEffect;
};
