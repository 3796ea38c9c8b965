#pragma once

#include "game/assets/AssetRecord.h"

// One use of an asset, and of the others that its bundle needs. Copies are the same use; Clone makes another
// one, also while the asset still loads. It is given back by Release, or when the last copy goes. An empty
// handle reads as nothing loaded.
class IAssetHandle {
 public:
  // What has to come, or fail to, before the asset itself is next.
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

  Ref<T> Asset() const { return As<T>(Resource()); }  // null while it is not loaded, or no T
  bool IsLoaded() const { return static_cast<bool>(Asset()); }
  AssetHandle Clone() const { return AssetHandle(CloneUse()); }
};
