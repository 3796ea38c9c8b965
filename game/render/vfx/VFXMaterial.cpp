#include "game/render/vfx/VFXMaterial.h"

#include "engine/drawing/Renderer.h"
#include "engine/objects/World.h"

static const Json::Registered<VFXMaterialManager> registeredManager;
static const Json::Registered<VFXMaterial> registered;

void VFXMaterialManager::VFXMaterialPair::Describe(Type<VFXMaterialPair>& type) {
  JSON_FIELDS(VFXMaterialPair, materialName, material);
}

void VFXMaterialManager::Describe(Type<VFXMaterialManager>& type) {
  type.Base<Component>();
  JSON_FIELDS(VFXMaterialManager, pairs);
}

Ref<Material> VFXMaterialManager::TryGetMaterial(std::string_view name) const {
  const auto pair = std::ranges::find(pairs, name, &VFXMaterialPair::materialName);
  return pair == pairs.end() ? nullptr : pair->material;
}

void VFXMaterial::Describe(Type<VFXMaterial>& type) {
  type.Base<Component>();
  JSON_FIELDS(VFXMaterial, materialName, materialIndex, targetRenderer);
}

void VFXMaterial::OnFirstFrame() {
  if (materialName.empty() || materialIndex < 0) return;
  const Ref<VFXMaterialManager> manager = World::FindFirst<VFXMaterialManager>();
  const Ref<Material> material = manager ? manager->TryGetMaterial(materialName) : nullptr;
  if (!targetRenderer) targetRenderer = Owner().Get<Renderer>();
  if (!material || !targetRenderer) return;
  std::vector<Ref<Material>> materials = targetRenderer->SharedMaterials();
  if (materials.empty()) return;
  materials[std::min<size_t>(materialIndex, materials.size() - 1)] = material;
  targetRenderer->SetSharedMaterials(std::move(materials));
}
