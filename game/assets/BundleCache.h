#pragma once

#include "engine/content/Bundle.h"

// Every loaded bundle once, with the number of assets that use it. One that nobody uses is unloaded at the
// next update, unless it is taken again before.
class BundleCache {
 public:
  bool Contains(const std::string& path) const;  // and it has not turned out damaged
  const Bundle* GetCachedBundle(const std::string& path) const;
  void Add(const std::string& path, std::unique_ptr<Bundle> bundle);  // keeps a sound one that is there
  void IncRefCount(const std::string& path);
  void DecRefCount(const std::string& path);
  void Update();
  void Teardown();

 private:
  struct BundleInstance {
    std::unique_ptr<Bundle> bundle;
    std::vector<std::unique_ptr<Bundle>> replaced;  // damaged, but what was loaded from them is still in use
    int32_t refCount = 0;
  };
  std::unordered_map<std::string, BundleInstance> _cachedBundles;
  std::vector<std::string> _unloadList;
};
