#include "game/assets/ResourcesAssetLoader.h"

#include "engine/content/Resources.h"
#include "engine/sound/AudioClip.h"

Routine ResourcesAssetLoader::LoadAsset(std::shared_ptr<AssetRecord> asset, bool, Loaded loaded, bool) {
  asset->loading = true;
  co_await NextFrame();
  if (!asset->dropped) LoadAssetNow(*asset);
  asset->loading = false;
  loaded(asset, "");
}

void ResourcesAssetLoader::LoadAssetNow(AssetRecord& asset) {
  asset.resource = Resources::Load(asset.assetPath, *asset.type);
}

void ResourcesAssetLoader::UnloadAsset(AssetRecord& asset) {
  // Templates and their parts may also be in use by code that loads them without a handle.
  if (As<TextAsset>(asset.resource) || As<AudioClip>(asset.resource)) Resources::Unload(asset.resource);
  asset.resource = nullptr;
}
