#include "game/assets/BundledAtlasManager.h"

#include "game/assets/AssetManager.h"
#include "game/cellar/LoggingManager.h"

const AssetHandle<Atlas>& BundledAtlasManager::LoadAtlas(const std::string& assetName) {
  if (const auto known = _loaded.find(assetName); known != _loaded.end()) return known->second;
  if (!_assetManager) throw std::logic_error("There is no scene to hold the atlas " + assetName);
  LoggingManager::Log("BundledAtlasManager: Loading atlas " + assetName);
  const auto arrived = [assetName](const AssetHandle<Atlas>&) {
    LoggingManager::Log("BundledAtlasManager: Done loading atlas " + assetName);
  };
  return _loaded[assetName] = _assetManager->LoadAssetAsync<Atlas>(assetName, arrived);
}

void BundledAtlasManager::Teardown() {
  for (auto& [name, handle] : _loaded) handle.Release();
  _loaded.clear();
}
