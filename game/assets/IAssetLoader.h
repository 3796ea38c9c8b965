#pragma once

#include "engine/objects/Routine.h"
#include "game/assets/AssetRecord.h"

// Brings assets from one kind of place and takes them back.
class IAssetLoader : public Tracked {
 public:
  // The asset, or null with an error text. An asset may also come without a resource and without an error:
  // there is none of that name, or nobody waits for it any more.
  using Loaded = Action<const std::shared_ptr<AssetRecord>&, const std::string&>;

  virtual std::string_view Name() const = 0;
  // Calls back once, at its end. With `preloadOnly` the bundle is fetched and nothing taken from it.
  virtual Routine LoadAsset(std::shared_ptr<AssetRecord> asset, bool loadAll, Loaded loaded,
                            bool preloadOnly) = 0;
  // Loads inside the call what needs no download.
  virtual void LoadAssetNow(AssetRecord& asset) = 0;
  virtual void UnloadAsset(AssetRecord& asset) = 0;
};
