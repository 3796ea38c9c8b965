#include "game/cellar/OptionsManager.h"

#include "engine/base/Clock.h"
#include "engine/device/Preferences.h"

namespace {

constexpr float secondsBetweenSaves = 5;

bool Read(const std::string& key, bool absent) {
  return Preferences::GetInt(key, absent) == 1;
}
float Read(const std::string& key, float absent) {
  return Preferences::GetFloat(key, absent);
}
int32_t Read(const std::string& key, int32_t absent) {
  return Preferences::GetInt(key, absent);
}
std::string Read(const std::string& key, const std::string& absent) {
  return Preferences::GetString(key, absent);
}

void Write(const std::string& key, bool value) {
  Preferences::SetInt(key, value);
}
void Write(const std::string& key, float value) {
  Preferences::SetFloat(key, value);
}
void Write(const std::string& key, int32_t value) {
  Preferences::SetInt(key, value);
}
void Write(const std::string& key, const std::string& value) {
  Preferences::SetString(key, value);
}

}  // namespace

template <class T>
T OptionsManager::Get(Settings<T>& settings, int32_t index, const T& absent) {
  if (index < 0 || index >= std::ssize(settings)) return absent;
  PersistentSetting<T>& setting = settings[index];
  if (std::exchange(setting.mustRead, false)) setting.value = Read(setting.storeKey, absent);
  return setting.value;
}

template <class T>
void OptionsManager::Set(Settings<T>& settings, int32_t index, const T& value) {
  if (index < 0 || index >= std::ssize(settings)) return;
  settings[index].value = value;
  settings[index].mustSave = true;
  settings[index].mustRead = false;
  _isDirty = true;
}

template <class T>
void OptionsManager::WriteDirty(Settings<T>& settings) {
  for (PersistentSetting<T>& setting : settings) {
    if (std::exchange(setting.mustSave, false)) Write(setting.storeKey, setting.value);
  }
}

bool OptionsManager::GetBool(int32_t index, bool absent) {
  return Get(_bools, index, absent);
}
int32_t OptionsManager::GetInt(int32_t index, int32_t absent) {
  return Get(_ints, index, absent);
}
float OptionsManager::GetFloat(int32_t index, float absent) {
  return Get(_floats, index, absent);
}
std::string OptionsManager::GetString(int32_t index, const std::string& absent) {
  return Get(_strings, index, absent);
}

void OptionsManager::SetBool(int32_t index, bool value) {
  Set(_bools, index, value);
}
void OptionsManager::SetInt(int32_t index, int32_t value) {
  Set(_ints, index, value);
}
void OptionsManager::SetFloat(int32_t index, float value) {
  Set(_floats, index, value);
}
void OptionsManager::SetString(int32_t index, const std::string& value) {
  Set(_strings, index, value);
}

void OptionsManager::Setup() {
  _bools = {{"Music"},    {"Sound"},          {"AutoPlay"},          {"Chat"},
            {"ChatFeed"}, {"ChatCombatFeed"}, {"FastForwardToggled"}};
  _floats = {{"MusicVolume"}, {"SoundVolume"}, {"CombatAnimationSpeed"}};
  _ints = {{"LastUsedSuperteam"}};
  _strings = {{"Locale"}};
  _isSetup = true;
  _isDirty = false;
}

void OptionsManager::OnUpdate() {
  _untilSave -= Clock::FrameTime();
  if (_untilSave > 0) return;
  _untilSave = secondsBetweenSaves;
  if (_isDirty) WriteDirtySettings();
}

void OptionsManager::WriteDirtySettings() {
  _isDirty = false;
  WriteDirty(_bools);
  WriteDirty(_floats);
  WriteDirty(_ints);
  WriteDirty(_strings);
  Preferences::Save();
}

bool OptionsManager::GetBoolSlow(const std::string& key, bool absent) const {
  return Read(key, absent);
}
int32_t OptionsManager::GetIntSlow(const std::string& key, int32_t absent) const {
  return Read(key, absent);
}
std::string OptionsManager::GetStringSlow(const std::string& key, const std::string& absent) const {
  return Read(key, absent);
}

void OptionsManager::SetBoolSlow(const std::string& key, bool value) {
  Write(key, value);
  _isDirty = true;
}
void OptionsManager::SetIntSlow(const std::string& key, int32_t value) {
  Write(key, value);
  _isDirty = true;
}
void OptionsManager::SetStringSlow(const std::string& key, const std::string& value) {
  Write(key, value);
  _isDirty = true;
}

bool OptionsManager::HasKey(const std::string& key) const {
  return Preferences::Has(key);
}
void OptionsManager::Remove(const std::string& key) {
  Preferences::Delete(key);
  _isDirty = true;
}
void OptionsManager::Clear() {
  Preferences::DeleteAll();
  _isDirty = true;
}
