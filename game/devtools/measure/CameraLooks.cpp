#include "game/devtools/measure/CameraLooks.h"

static const Json::Registered<CameraLooks> registered;

CameraLooks& CameraLooks::Of(const Camera& camera) {
  const Ref<CameraLooks> known = camera.Owner().Get<CameraLooks>();
  return known ? *known : camera.Owner().Add<CameraLooks>();
}

void CameraLooks::Begin(const Component& tool, Ref<Shader> shader) {
  Camera& camera = *Owner().Get<Camera>();
  if (_looks.empty()) {
    _ownClear = camera.clear;
    _ownBackground = std::exchange(camera.background, Color(0, 0, 0, 1));
    if (camera.clear == CameraClear::Sky) camera.clear = CameraClear::Color;
  }
  _looks.push_back({&tool, std::move(shader)});
  Show();
}

void CameraLooks::End(const Component& tool) {
  std::erase_if(_looks, [&tool](const Look& look) { return look.tool == &tool; });
  Show();
}

void CameraLooks::Show() {
  const Ref<Camera> camera = Owner().Get<Camera>();
  if (!camera) return;
  camera->SetReplacement(_looks.empty() ? nullptr : _looks.back().shader);
  if (!_looks.empty()) return;
  camera->clear = _ownClear;
  camera->background = _ownBackground;
}
