#pragma once

#include "engine/content/Bundle.h"
#include "engine/web/WebRequest.h"

// Bundles that were fetched before, in the device's cache folder. A bundle is identified by the last part of
// its address and its version, wherever it came from. Only complete bundles are kept.
class BundleStore {
 public:
  static bool Holds(const std::string& url, int32_t version);
  static void Forget(const std::string& url, int32_t version);
  static void Clear();
  // Removes at once all bundles that were not used for that long.
  static void SetExpiry(int64_t seconds);
};

// Gets one bundle, from the store or from its address. Call Done in each frame. Freeing this cancels it.
class BundleFetch {
 public:
  // If the crc is not 0, it must be that of the bundle.
  BundleFetch(std::string url, int32_t version, uint32_t crc = 0);
  ~BundleFetch() { Cancel(); }
  BundleFetch(const BundleFetch&) = delete;

  bool Done();
  void Cancel();  // done at once, with an error
  const std::string& Url() const { return _url; }
  const std::string& Error() const { return _error; }
  bool LineBroke() const { return _request && _request->Failed(); }  // so another try may work
  float Progress() const { return _done ? 1 : _request->DownloadProgress(); }
  int64_t Bytes() const { return _request ? _request->Downloaded() : 0; }
  std::unique_ptr<Bundle> TakeBundle() { return std::move(_bundle); }

 private:
  bool Write();
  void Check();

  std::string _url;
  int32_t _version;
  uint32_t _crc;
  std::unique_ptr<WebRequest> _request;  // null for a bundle of the store
  bool _written = false, _done = false;
  std::string _error;
  std::unique_ptr<Bundle> _bundle;
};
