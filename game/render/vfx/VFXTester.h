#pragma once

#include "engine/objects/Component.h"

class Template;
class VFXBase;

// For creating effects: plays one between two points of a scene, without the rest of the game.
class VFXTester final : public Component {
 public:
  static void Describe(Type<VFXTester>& type);

  Ref<Template> vfxToTest;
  bool runTest = false, endRunningEffect = false;  // act as buttons: each is reset after use
  Ref<Object> startPosition, endPosition;

  void RunTest();

  void OnFrame() override;
  void OnDestroyed() override;

 private:
  void DestroyEffect();

  Ref<VFXBase> _vfx;
};
