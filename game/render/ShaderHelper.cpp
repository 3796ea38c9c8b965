#include "game/render/ShaderHelper.h"

void ShaderHelper::AddMaterialToRenderers(const Renderers& renderers, const Ref<Material>& material) {
  for (const Ref<Renderer>& renderer : renderers) {
    std::vector<Ref<Material>> materials = renderer->SharedMaterials();
    materials.push_back(material);
    renderer->SetSharedMaterials(std::move(materials));
  }
}

void ShaderHelper::RemoveMaterialFromRenderers(const Renderers& renderers, const Ref<Material>& material) {
  for (const Ref<Renderer>& renderer : renderers) {
    if (!renderer) continue;
    std::vector<Ref<Material>> materials = renderer->SharedMaterials();
    if (std::erase(materials, material) > 0) renderer->SetSharedMaterials(std::move(materials));
  }
}

std::vector<Ref<Material>> ShaderHelper::GetAllMeshMaterials(const Object& object) {
  std::vector<Ref<Material>> materials;
  for (const Ref<MeshRenderer>& renderer : object.GetAllInTree<MeshRenderer>())
    std::ranges::copy(renderer->OwnMaterials(), std::back_inserter(materials));
  return materials;
}

void ShaderHelper::SetFloatUniforms(std::string_view property, const std::vector<Ref<Material>>& materials,
                                    float value) {
  for (const Ref<Material>& material : materials) material->SetFloat(property, value);
}
