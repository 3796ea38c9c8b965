#include "engine/device/Preferences.h"

#include "engine/device/KeyValueFile.h"

namespace {

KeyValueFile file("preferences", 0644);

template <class T>
T Get(const std::string& key, const T& absent) {
  const KeyValueFile::Value* kept = file.Get(key);
  const T* value = kept ? std::get_if<T>(kept) : nullptr;
  return value ? *value : absent;
}

}  // namespace

int32_t Preferences::GetInt(const std::string& key, int32_t absent) {
  return Get(key, absent);
}
float Preferences::GetFloat(const std::string& key, float absent) {
  return Get(key, absent);
}
std::string Preferences::GetString(const std::string& key, const std::string& absent) {
  return Get(key, absent);
}
bool Preferences::Has(const std::string& key) {
  return file.Get(key) != nullptr;
}

void Preferences::SetInt(const std::string& key, int32_t value) {
  file.Set(key, value);
}
void Preferences::SetFloat(const std::string& key, float value) {
  file.Set(key, value);
}
void Preferences::SetString(const std::string& key, const std::string& value) {
  file.Set(key, value);
}
void Preferences::Delete(const std::string& key) {
  file.Delete(key);
}
void Preferences::DeleteAll() {
  file.DeleteAll();
}

void Preferences::Save() {
  file.Save();
}
void Preferences::Reload() {
  file.Reload();
}
