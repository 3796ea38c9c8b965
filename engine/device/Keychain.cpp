#include "engine/device/Keychain.h"

#include "engine/device/KeyValueFile.h"

namespace {

// Without its identity, a player could never return to his game. So each of two files replaces what the other
// has lost.
KeyValueFile file("keychain", 0600), copy("keychain.1", 0600);

const std::string* Find(KeyValueFile& in, const std::string& key) {
  const KeyValueFile::Value* kept = in.Get(key);
  return kept ? std::get_if<std::string>(kept) : nullptr;
}

}  // namespace

std::string Keychain::Get(const std::string& key) {
  const std::string* kept = Find(file, key);
  if (!kept) kept = Find(copy, key);
  if (!kept) return "";
  const std::string value = *kept;
  file.Set(key, value);
  copy.Set(key, value);
  return value;
}

void Keychain::Set(const std::string& key, const std::string& value) {
  for (KeyValueFile* each : {&file, &copy}) {
    each->Set(key, value);
    each->Save();
  }
}

void Keychain::Reload() {
  file.Reload();
  copy.Reload();
}
