#pragma once

#include "engine/drawing/Renderer.h"

// A further material for renderers: their last part is drawn again with it.
class ShaderHelper {
 public:
  using Renderers = std::vector<Ref<Renderer>>;

  static void AddMaterialToRenderers(const Renderers& renderers, const Ref<Material>& material);
  static void RemoveMaterialFromRenderers(const Renderers& renderers, const Ref<Material>& material);
};
