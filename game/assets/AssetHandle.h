#pragma once

#include "game/assets/AssetRecord.h"

// One use of an asset, and of the others that its bundle needs. Copies share the same use; Clone adds another
// one, even while the asset is loading. The use ends with Release, or with the last copy. An empty handle
// acts like an asset that is not loaded.
class IAssetHandle {
 public:
  // What must have loaded, or failed, before the asset itself can load.
  struct Dependencies {
    void Arrived(const IAssetHandle& dependency);
    std::vector<IAssetHandle> arrived;
    size_t awaited = 0;
    Action<> readyToLoad;
  };

  IAssetHandle() = default;
  explicit IAssetHandle(std::shared_ptr<AssetRecord> asset);

  void Release();
  explicit operator bool() const { return _state != nullptr; }

  std::string AssetName() const;
  std::string AssetPath() const;
  const std::string& Error() const;
  void SetError(const std::string& error);
  Ref<::Asset> Resource() const;

  std::shared_ptr<Dependencies> AwaitDependencies(size_t count, Action<> readyToLoad);

 protected:
  IAssetHandle CloneUse() const;

 private:
  struct Use {
    ~Use() { Release(); }
    void Release();
    std::shared_ptr<AssetRecord> asset;
    std::string error;
    std::shared_ptr<Dependencies> dependencies;  // shared by all clones
  };
  std::shared_ptr<Use> _state;
};

template <class T>
class AssetHandle final : public IAssetHandle {
 public:
  AssetHandle() = default;
  explicit AssetHandle(IAssetHandle handle) : IAssetHandle(std::move(handle)) {}

  Ref<T> Asset() const { return As<T>(Resource()); }  // null if it is not loaded, or not a T
  bool IsLoaded() const { return static_cast<bool>(Asset()); }
  AssetHandle Clone() const { return AssetHandle(CloneUse()); }
};
