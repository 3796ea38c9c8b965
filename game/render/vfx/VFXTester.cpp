#include "game/render/vfx/VFXTester.h"

#include "engine/objects/References.h"
#include "game/render/vfx/VFXManager.h"

static const Json::Registered<VFXTester> registered;

void VFXTester::Describe(Type<VFXTester>& type) {
  type.Base<Component>();
  JSON_FIELDS(VFXTester, vfxToTest, runTest, endRunningEffect, startPosition, endPosition);
  type.Operation("RunTest", &VFXTester::RunTest);
}

void VFXTester::OnFrame() {
  if (std::exchange(runTest, false)) RunTest();
  if (std::exchange(endRunningEffect, false) && _vfx) _vfx->EndEffect();
  if (_vfx && _vfx->IsDead()) DestroyEffect();
}

void VFXTester::RunTest() {
  if (!vfxToTest || !startPosition || !endPosition) return;
  DestroyEffect();
  if (!vfxToTest->Root().Get<VFXBase>()) return;
  _vfx = Object::Copy(vfxToTest->Root())->Get<VFXBase>();
  _vfx->SetAttactmentPoints(startPosition, endPosition);
  _vfx->StartEffect(startPosition->Position(), endPosition->Position());
}

void VFXTester::OnDestroyed() {
  if (_vfx) Object::Destroy(&_vfx->Owner());
}

void VFXTester::DestroyEffect() {
  if (_vfx) VFXManager::DestroyVFX(*std::exchange(_vfx, nullptr));
}
