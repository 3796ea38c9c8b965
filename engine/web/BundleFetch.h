#pragma once

#include "engine/content/Bundle.h"
#include "engine/web/WebRequest.h"

// The bundles that were fetched before, below the device's cache folder. Each is known by the last part of
// its address and its version, wherever it came from. Only whole ones are kept.
class BundleStore {
 public:
  static bool Holds(const std::string& url, int32_t version);
  static void Forget(const std::string& url, int32_t version);
  static void Clear();
  // Removes at once what was not used for so long.
  static void SetExpiry(int64_t seconds);
};

// Brings one bundle, from the store or from its address. Ask Done each frame; freeing it cancels.
class BundleFetch {
 public:
  // A crc other than 0 must be the bundle's.
  BundleFetch(std::string url, int32_t version, uint32_t crc = 0);
  ~BundleFetch() { Cancel(); }
  BundleFetch(const BundleFetch&) = delete;

  bool Done();
  void Cancel();  // done at once, with an error
  const std::string& Url() const { return _url; }
  const std::string& Error() const { return _error; }
  bool LineBroke() const { return _request && _request->Failed(); }  // and the next try may go better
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
