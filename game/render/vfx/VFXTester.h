#pragma once

#include "engine/objects/Component.h"

class Template;
class VFXBase;

// For those who make effects: plays one between two points of a scene, without the game around it.
class VFXTester final : public Component {
 public:
  static void Describe(Type<VFXTester>& type);

  Ref<Template> vfxToTest;
  bool runTest = false, endRunningEffect = false;  // buttons: each is taken back when it has been obeyed
  Ref<Object> startPosition, endPosition;

  void RunTest();

  void OnFrame() override;
  void OnDestroyed() override;

 private:
  void DestroyEffect();

  Ref<VFXBase> _vfx;
};
