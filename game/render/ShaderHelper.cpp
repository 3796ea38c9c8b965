#include "game/render/ShaderHelper.h"

ShaderHelper::Renderers ShaderHelper::BodyOf(const Object& object) {
  Renderers renderers = object.GetAllInTree<Renderer>();
  std::erase_if(renderers, [](const Ref<Renderer>& renderer) {
    return !(As<MeshRenderer>(renderer) || As<SkinnedRenderer>(renderer)) ||
           renderer->Owner().Name() == Contact;
  });
  return renderers;
}

Bounds ShaderHelper::BoundsOf(const Renderers& renderers) {
  Bounds bounds;
  for (const Ref<Renderer>& renderer : renderers) {
    if (renderer && renderer->Enabled()) bounds.Grow(renderer->WorldBounds());
  }
  return bounds;
}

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
