#include "game/assets/BundleCache.h"

#include "engine/content/Resources.h"

bool BundleCache::Contains(const std::string& path) const {
  const Bundle* bundle = GetCachedBundle(path);
  return bundle && !bundle->Damaged();
}

const Bundle* BundleCache::GetCachedBundle(const std::string& path) const {
  const auto known = _cachedBundles.find(path);
  return known == _cachedBundles.end() ? nullptr : known->second.bundle.get();
}

void BundleCache::Add(const std::string& path, std::unique_ptr<Bundle> bundle) {
  if (Contains(path)) return;
  BundleInstance& instance = _cachedBundles[path];
  if (instance.bundle) Resources::Close(*instance.replaced.emplace_back(std::move(instance.bundle)));
  instance.bundle = std::move(bundle);
}

void BundleCache::IncRefCount(const std::string& path) {
  ++_cachedBundles.at(path).refCount;
  std::erase(_unloadList, path);
}

void BundleCache::DecRefCount(const std::string& path) {
  const auto known = _cachedBundles.find(path);
  if (known == _cachedBundles.end() || known->second.refCount == 0) return;
  if (--known->second.refCount == 0) _unloadList.push_back(path);
}

void BundleCache::Update() {
  for (const std::string& path : std::exchange(_unloadList, {})) _cachedBundles.erase(path);
}

void BundleCache::Teardown() {
  _cachedBundles.clear();
  _unloadList.clear();
}
