#pragma once

#include "engine/drawing/Renderer.h"

// Materials of several renderers at once.
class ShaderHelper {
 public:
  using Renderers = std::vector<Ref<Renderer>>;

  // A further one: their last part is drawn again with it.
  static void AddMaterialToRenderers(const Renderers& renderers, const Ref<Material>& material);
  static void RemoveMaterialFromRenderers(const Renderers& renderers, const Ref<Material>& material);

  // --- nobody asks these yet
  // The copies that belong to each mesh of the object and of what stands below it.
  static std::vector<Ref<Material>> GetAllMeshMaterials(const Object& object);
  static void SetFloatUniforms(std::string_view property, const std::vector<Ref<Material>>& materials,
                               float value);
};
