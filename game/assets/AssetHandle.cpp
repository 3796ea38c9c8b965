#include "game/assets/AssetHandle.h"

#include "engine/web/BundleFetch.h"

bool AssetRecord::IsInCache() const {
  return BundleStore::Holds(url, version);
}

IAssetHandle::IAssetHandle(std::shared_ptr<AssetRecord> asset) : _state(std::make_shared<Use>()) {
  if (asset) asset->AddRef();
  _state->asset = std::move(asset);
}

void IAssetHandle::Use::Release() {
  if (const std::shared_ptr<AssetRecord> given = std::move(asset)) given->Unref();
  asset.reset();
  dependencies.clear();
}

void IAssetHandle::Release() {
  if (_state) _state->Release();
}

std::string IAssetHandle::AssetName() const {
  return _state && _state->asset ? _state->asset->assetName : "";
}
std::string IAssetHandle::AssetPath() const {
  return _state && _state->asset ? _state->asset->assetPath : "";
}
const std::string& IAssetHandle::Error() const {
  static const std::string none;
  return _state ? _state->error : none;
}
void IAssetHandle::SetError(const std::string& error) {
  if (_state) _state->error = error;
}
Ref<Asset> IAssetHandle::Resource() const {
  return _state && _state->asset ? _state->asset->resource : nullptr;
}

void IAssetHandle::AwaitDependencies(size_t count, Action<> readyToLoad) {
  _state->awaited = count;
  _state->readyToLoad = std::move(readyToLoad);
}

void IAssetHandle::DependencyLoaded(const IAssetHandle& dependency) {
  if (_state->asset) _state->dependencies.push_back(dependency);  // not released meanwhile
  if (--_state->awaited == 0) std::exchange(_state->readyToLoad, nullptr)();
}

IAssetHandle IAssetHandle::CloneUse() const {
  if (!_state) return {};
  IAssetHandle clone(_state->asset);
  clone._state->error = _state->error;
  for (const IAssetHandle& dependency : _state->dependencies) {
    clone._state->dependencies.push_back(dependency.CloneUse());
  }
  return clone;
}
