#include "game/render/StatusEffectMaterialOverride.h"

#include <bit>

#include "game/render/Body.h"

namespace {

const Json::Registered<StatusEffectMaterialOverride> registered;

std::vector<std::unique_ptr<Material>> CopiesOf(const std::vector<Ref<Material>>& materials) {
  std::vector<std::unique_ptr<Material>> copies;
  for (const Ref<Material>& material : materials) {
    copies.push_back(material ? std::make_unique<Material>(*material) : nullptr);
  }
  return copies;
}

}  // namespace

void StatusEffectMaterialOverride::Describe(Type<StatusEffectMaterialOverride>& type) {
  type.Base<Component>();
  JSON_FIELDS(StatusEffectMaterialOverride, overrideLayer, overrideMaterial);
  type.Operation("SetOverrideEnabled", &StatusEffectMaterialOverride::SetOverrideEnabled);
}

void StatusEffectMaterialOverride::SetOverrideEnabled(bool enabled) {
  if (std::exchange(_on, enabled) != enabled) enabled ? EnableOverride() : DisableOverride();
}

// Stores the materials now, not earlier, because another look may have been loaded since.
void StatusEffectMaterialOverride::EnableOverride() {
  for (const Ref<Renderer>& renderer : Body::Of(Owner())) {
    const std::vector<Ref<Material>> used = renderer->UsedMaterials();
    _before.push_back({renderer, CopiesOf(used), renderer->Owner().Layer()});
    renderer->SetOwnMaterials(CopiesOf(std::vector(used.size(), overrideMaterial)));
    if (overrideLayer.bits)
      renderer->Owner().SetLayer(static_cast<int32_t>(std::bit_width(overrideLayer.bits)) - 1);
  }
}

void StatusEffectMaterialOverride::DisableOverride() {
  for (Before& before : std::exchange(_before, {})) {
    if (!before.renderer) continue;
    before.renderer->SetOwnMaterials(std::move(before.materials));
    before.renderer->Owner().SetLayer(before.layer);
  }
}
