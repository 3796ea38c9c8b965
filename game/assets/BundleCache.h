#pragma once

#include "engine/content/Bundle.h"

// All loaded bundles, with the number of assets that use each. An unused bundle is unloaded at the next
// update, unless it is used again before that.
class BundleCache {
 public:
  bool Contains(const std::string& path) const;  // false if the bundle is damaged
  const Bundle* GetCachedBundle(const std::string& path) const;
  void Add(const std::string& path, std::unique_ptr<Bundle> bundle);  // keeps an intact one that is there
  void IncRefCount(const std::string& path);
  void DecRefCount(const std::string& path);
  void Update();
  void Teardown();

 private:
  struct BundleInstance {
    std::unique_ptr<Bundle> bundle;
    std::vector<std::unique_ptr<Bundle>> replaced;  // damaged, but assets from them are still in use
    int32_t refCount = 0;
  };
  std::unordered_map<std::string, BundleInstance> _cachedBundles;
  std::vector<std::string> _unloadList;
};
