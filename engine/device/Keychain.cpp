#include "engine/device/Keychain.h"

#include "engine/device/KeyValueFile.h"

namespace {
KeyValueFile file("keychain", 0600);
}

std::string Keychain::Get(const std::string& key) {
  const KeyValueFile::Value* kept = file.Get(key);
  const std::string* value = kept ? std::get_if<std::string>(kept) : nullptr;
  return value ? *value : "";
}

void Keychain::Set(const std::string& key, const std::string& value) {
  file.Set(key, value);
  file.Save();
}

void Keychain::Reload() {
  file.Reload();
}
