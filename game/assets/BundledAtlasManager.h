#pragma once

#include "engine/toolkit/Atlas.h"
#include "game/assets/AssetHandle.h"

class AssetManager;

// The atlases that live in bundles. Each is loaded once, for whoever asks, and stays as long as the scene.
class BundledAtlasManager : public Tracked {
 public:
  void Setup(AssetManager& assetManager) { _assetManager = &assetManager; }
  void Teardown();  // gives all of them back, those too that are still on their way

  // Null while it is loading; the first call for a name starts that.
  Ref<Atlas> TryGetAtlas(const std::string& assetName) { return LoadAtlas(assetName).Asset(); }
  const AssetHandle<Atlas>& LoadAtlas(const std::string& assetName);

 private:
  AssetManager* _assetManager = nullptr;
  std::map<std::string, AssetHandle<Atlas>> _loaded;
};
