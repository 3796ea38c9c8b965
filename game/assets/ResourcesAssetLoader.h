#pragma once

#include "game/assets/IAssetLoader.h"

// Loads the assets that are in the package.
class ResourcesAssetLoader final : public IAssetLoader {
 public:
  std::string_view Name() const override { return "Resources"; }
  Routine LoadAsset(std::shared_ptr<AssetRecord> asset, bool loadAll, Loaded loaded,
                    bool preloadOnly) override;
  void LoadAssetNow(AssetRecord& asset) override;
  void UnloadAsset(AssetRecord& asset) override;
};
