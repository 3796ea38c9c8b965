#pragma once

#include "engine/toolkit/Atlas.h"
#include "game/assets/AssetHandle.h"

class AssetManager;

// The atlases that are in bundles. Each is loaded once, and stays until the scene ends.
class BundledAtlasManager : public Tracked {
 public:
  void Setup(AssetManager& assetManager) { _assetManager = &assetManager; }
  void Teardown();  // releases all, even those that are still loading

  // Null while it is loading. The first call for a name starts that.
  Ref<Atlas> TryGetAtlas(const std::string& assetName) { return LoadAtlas(assetName).Asset(); }
  const AssetHandle<Atlas>& LoadAtlas(const std::string& assetName);

 private:
  AssetManager* _assetManager = nullptr;
  std::map<std::string, AssetHandle<Atlas>> _loaded;
};
