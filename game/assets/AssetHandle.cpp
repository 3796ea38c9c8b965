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
  dependencies.reset();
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

std::shared_ptr<IAssetHandle::Dependencies> IAssetHandle::AwaitDependencies(size_t count,
                                                                            Action<> readyToLoad) {
  _state->dependencies = std::make_shared<Dependencies>(Dependencies{{}, count, std::move(readyToLoad)});
  return _state->dependencies;
}

void IAssetHandle::Dependencies::Arrived(const IAssetHandle& dependency) {
  arrived.push_back(dependency);
  if (--awaited == 0) std::exchange(readyToLoad, nullptr)();
}

IAssetHandle IAssetHandle::CloneUse() const {
  if (!_state) return {};
  IAssetHandle clone(_state->asset);
  clone._state->error = _state->error;
  clone._state->dependencies = _state->dependencies;
  return clone;
}
