#include "game/render/GenericPrefabLoader.h"

#include "game/assets/AssetManager.h"
#include "game/common/OstrelApp.h"
#include "game/render/MaterialOverrideLink.h"

static const Json::Registered<GenericPrefabLoader> registered;

void GenericPrefabLoader::Describe(Type<GenericPrefabLoader>& type) {
  type.Base<Component>();
  type.Field("prefabName", &GenericPrefabLoader::prefabName);
  type.Field("setupMaterialOverrides", &GenericPrefabLoader::setupMaterialOverrides);
}

void GenericPrefabLoader::OnFrame() {
  if (_isLoaded) return;
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (!app || !app->GetAssetManager().IsSetup()) return;
  _isLoaded = true;
  if (prefabName.empty()) return;
  app->GetAssetManager().LoadAssetAsync<Template>(prefabName, {this, &GenericPrefabLoader::OnLoaded});
}

void GenericPrefabLoader::OnLoaded(AssetHandle<Template> handle) {
  if (!handle.IsLoaded()) return handle.Release();
  _handle = std::move(handle);
  const Ref<Object> copy = Object::Copy(_handle.Asset()->Root(), &Owner());
  copy->ResetLocalPlace();
  if (setupMaterialOverrides) MaterialOverrideLink::SetupAllBelow(*copy, false);
}
