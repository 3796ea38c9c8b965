#pragma once

#include "engine/drawing/Renderer.h"

// Changes the materials of several renderers at once.
class ShaderHelper {
 public:
  using Renderers = std::vector<Ref<Renderer>>;

  // Adds one more material. The last part of each mesh is drawn again with it.
  static void AddMaterialToRenderers(const Renderers& renderers, const Ref<Material>& material);
  static void RemoveMaterialFromRenderers(const Renderers& renderers, const Ref<Material>& material);

  // --- used only by tests so far
  // The materials that belong only to the meshes at and below the object.
  static std::vector<Ref<Material>> GetAllMeshMaterials(const Object& object);
  static void SetFloatUniforms(std::string_view property, const std::vector<Ref<Material>>& materials,
                               float value);
};
