#include "engine/web/BundleFetch.h"

#include <chrono>
#include <filesystem>

#include "engine/base/Log.h"
#include "engine/device/Device.h"

namespace {

namespace fs = std::filesystem;

const std::string arrived = ".arrived";  // and not yet checked

std::string Store() {
  return Device::CacheFolder() + "/bundles";
}

std::string PathOf(const std::string& url, int32_t version) {
  std::string name;
  for (const char c : url.substr(url.rfind('/') + 1)) {
    const bool plain = std::isalnum(uint8_t(c)) || c == '-' || c == '_' || c == '.';
    name += plain ? c : '_';
  }
  return Store() + "/" + name + "-" + std::to_string(version);
}

}  // namespace

bool BundleStore::Holds(const std::string& url, int32_t version) {
  std::error_code ignored;
  return fs::exists(PathOf(url, version), ignored);
}

void BundleStore::Forget(const std::string& url, int32_t version) {
  std::error_code ignored;
  fs::remove(PathOf(url, version), ignored);
}

void BundleStore::Clear() {
  std::error_code ignored;
  fs::remove_all(Store(), ignored);
}

void BundleStore::SetExpiry(int64_t seconds) {
  const auto oldest = fs::file_time_type::clock::now() - std::chrono::seconds(seconds);
  std::error_code error;
  for (const fs::directory_entry& file : fs::directory_iterator(Store(), error)) {
    if (file.last_write_time(error) < oldest) fs::remove(file, error);
  }
}

BundleFetch::BundleFetch(std::string url, int32_t version, uint32_t crc)
    : _url(std::move(url)), _version(version), _crc(crc) {
  const std::string path = PathOf(_url, _version);
  _bundle = Bundle::Open(path);
  if (_bundle && _crc != 0 && _bundle->Crc() != _crc) _bundle.reset();
  // Checks all files now, while fetching a damaged bundle again takes the player only a moment.
  if (_bundle && !_bundle->IsWhole()) _bundle.reset();
  if (_bundle) {
    std::error_code ignored;
    fs::last_write_time(path, fs::file_time_type::clock::now(), ignored);  // it is in use
    _done = true;
    return;
  }
  BundleStore::Forget(_url, _version);
  _request = std::make_unique<WebRequest>(_url);
  _request->Send();
}

// First writes what has arrived to a file, and then checks whether it is complete and the right one. Each of
// these may take a whole frame's time, so each gets its own frame.
bool BundleFetch::Done() {
  if (_done || !_request->Done()) return _done;
  _error = _request->Error();
  if (_error.empty() && !std::exchange(_written, true) && Write()) return false;
  if (_error.empty()) Check();
  return _done = true;
}

void BundleFetch::Cancel() {
  if (std::exchange(_done, true)) return;
  std::error_code ignored;
  fs::remove(PathOf(_url, _version) + arrived, ignored);
  _request->Abort();
  _error = _request->Failed() ? _request->Error() : "The fetch was cancelled";
}

bool BundleFetch::Write() {
  if (WriteFile(PathOf(_url, _version) + arrived, _request->TakeBody(), 0644, false)) return true;
  _error = "the bundle cannot be stored; is the disk full?";
  return false;
}

void BundleFetch::Check() {
  const std::string path = PathOf(_url, _version);
  const std::unique_ptr<Bundle> bundle = Bundle::Open(path + arrived);
  std::error_code error;
  if (!bundle || !bundle->IsWhole()) {
    _error = "what came is no whole bundle";
  } else if (_crc != 0 && bundle->Crc() != _crc) {
    _error = "the server sent another version of the bundle";
  } else {
    fs::rename(path + arrived, path, error);
    _bundle = Bundle::Open(path);
    if (!_bundle) _error = "the bundle cannot be stored: " + error.message();
  }
  fs::remove(path + arrived, error);
}
