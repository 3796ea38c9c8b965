#pragma once

#include "engine/drawing/Camera.h"

// Beside a camera: how the measuring tools have it draw, on black. The one that came last holds, and each ends
// only its own.
class CameraLooks final : public Component {
 public:
  static void Describe(Type<CameraLooks>& type) { type.Base<Component>(); }
  static CameraLooks& Of(const Camera& camera);

  void Begin(const Component& tool, Ref<Shader> shader);
  void End(const Component& tool);
  bool Holds(const Component& tool) const { return !_looks.empty() && _looks.back().tool == &tool; }

 private:
  struct Look {
    const Component* tool;
    Ref<Shader> shader;
  };
  void Show();

  std::vector<Look> _looks;
  CameraClear _ownClear = CameraClear::Sky;
  Color _ownBackground;
};
