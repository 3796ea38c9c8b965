#pragma once

#include "engine/drawing/Camera.h"

// Changes how a camera draws for the measuring tools, on a black background. The tool that began last
// decides. Each tool ends only its own change.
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
