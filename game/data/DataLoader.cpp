#include "game/data/DataLoader.h"

#include "game/assets/AssetManager.h"

DataLoader DataFilesOf(AssetManager& assets) {
  return [&assets](const std::string& name, const Action<const DataFile&>& loaded) {
    assets.LoadAssetAsync<TextAsset>(name, [loaded](AssetHandle<TextAsset> handle) {
      loaded({handle.AssetPath(), handle.AssetName(), handle.Asset()});
      handle.Release();
    });
  };
}
