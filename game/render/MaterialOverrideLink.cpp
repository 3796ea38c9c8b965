#include "game/render/MaterialOverrideLink.h"

#include "game/assets/AssetManager.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/render/GenericPrefabLoader.h"
#include "game/render/MaterialOverride.h"
#include "game/render/vfx/VFXSocketSpawner.h"

static const Json::Registered<MaterialOverrideLink> registered;

void MaterialOverrideLink::Describe(Type<MaterialOverrideLink>& type) {
  type.Base<Component>();
  JSON_FIELDS(MaterialOverrideLink, loadAsync, materialOverridePrefabName);
}

void MaterialOverrideLink::SetupAllBelow(const Object& model, bool alsoLoadVFX) {
  for (const Ref<MaterialOverrideLink>& link : model.GetAllInTree<MaterialOverrideLink>(true)) {
    link->SetupMaterialOverrides(App().GetAssetManager(), alsoLoadVFX);
  }
}

void MaterialOverrideLink::SetupMaterialOverrides(AssetManager& assets, bool alsoLoadVFX) {
  _alsoLoadVFX = alsoLoadVFX;
  if (IsSetup() || _isLoading) return;
  _isLoading = true;
  if (loadAsync) {
    assets.LoadAssetAsync<Template>(materialOverridePrefabName,
                                    {this, &MaterialOverrideLink::MaterialOverrideAssetLoaded});
  } else {
    MaterialOverrideAssetLoaded(assets.LoadAssetSync<Template>(materialOverridePrefabName));
  }
  for (const Ref<GenericPrefabLoader>& loader : Owner().GetAllInTree<GenericPrefabLoader>(true)) {
    loader->setupMaterialOverrides = true;
  }
}

void MaterialOverrideLink::MaterialOverrideAssetLoaded(AssetHandle<Template> handle) {
  _isLoading = false;
  if (!handle.IsLoaded()) return;
  _materialOverrideHandle = std::move(handle);
  if (const Ref<MaterialOverride> rules = _materialOverrideHandle.Asset()->Root().Get<MaterialOverride>()) {
    rules->ApplyOverrides(Owner());
  }
  if (_alsoLoadVFX) SetupVFX();
}

// Both the hero's record and its performer may call this.
void MaterialOverrideLink::SetupVFX() {
  if (!IsSetup() || std::exchange(_hasVFX, true)) return;
  if (const Ref<VFXSocketSpawner> spawner = _materialOverrideHandle.Asset()->Root().Get<VFXSocketSpawner>()) {
    VFXSocketSpawner::SpawnVFX(Owner(), *spawner);
  }
}
