#pragma once

#include "engine/objects/Routine.h"
#include "game/assets/AssetRecord.h"

// Loads and unloads assets from one kind of place.
class IAssetLoader : public Tracked {
 public:
  // Gets the asset, or null with an error text. There may also be an asset without a resource and without an
  // error, if the name does not exist or nothing waits for the asset any more.
  using Loaded = Action<const std::shared_ptr<AssetRecord>&, const std::string&>;

  virtual std::string_view Name() const = 0;
  // Calls back once, at the end. With `preloadOnly`, it downloads the bundle but loads nothing from it.
  virtual Routine LoadAsset(std::shared_ptr<AssetRecord> asset, bool loadAll, Loaded loaded,
                            bool preloadOnly) = 0;
  // Loads an asset that needs no download before the call returns.
  virtual void LoadAssetNow(AssetRecord& asset) = 0;
  virtual void UnloadAsset(AssetRecord& asset) = 0;
};
