#pragma once

#include "engine/base/Tracked.h"

// The settings of this device. Those that are used often have a slot, which is kept in memory and saved every
// few seconds. All others are reached by their key, with the functions that end in Slow.
class OptionsManager : public Tracked {
 public:
  // Bool slots.
  static constexpr int32_t MusicKey = 0;
  static constexpr int32_t SoundKey = 1;
  static constexpr int32_t AutoPlayKey = 2;
  static constexpr int32_t ChatKey = 3;
  static constexpr int32_t ChatFeedKey = 4;
  static constexpr int32_t ChatCombatFeedKey = 5;
  static constexpr int32_t FastForwardToggledKey = 6;
  // Float slots.
  static constexpr int32_t MusicVolumeKey = 0;
  static constexpr int32_t SoundVolumeKey = 1;
  static constexpr int32_t AnimationSpeedKey = 2;
  // String slots.
  static constexpr int32_t LocaleKey = 0;
  // Int slots.
  static constexpr int32_t LastUsedSuperteam = 0;

  void Setup();  // discards unsaved changes
  void Teardown() { _isSetup = false; }
  bool IsSetup() const { return _isSetup; }
  void OnUpdate();
  void WriteDirtySettings();

  // The default counts only at the first read of a slot; after that, the slot keeps its value. For a slot
  // that does not exist, these return the default.
  bool GetBool(int32_t index, bool absent);
  int32_t GetInt(int32_t index, int32_t absent);
  float GetFloat(int32_t index, float absent);
  std::string GetString(int32_t index, const std::string& absent);
  void SetBool(int32_t index, bool value);
  void SetInt(int32_t index, int32_t value);
  void SetFloat(int32_t index, float value);
  void SetString(int32_t index, const std::string& value);

  bool GetBoolSlow(const std::string& key, bool absent) const;
  int32_t GetIntSlow(const std::string& key, int32_t absent) const;
  std::string GetStringSlow(const std::string& key, const std::string& absent) const;
  void SetBoolSlow(const std::string& key, bool value);
  void SetIntSlow(const std::string& key, int32_t value);
  void SetStringSlow(const std::string& key, const std::string& value);
  bool HasKey(const std::string& key) const;
  void Remove(const std::string& key);
  void Clear();  // all preferences, even those written by other code

 private:
  template <class T>
  struct PersistentSetting {
    std::string storeKey;
    T value{};
    bool mustSave = false;
    bool mustRead = true;
  };
  template <class T>
  using Settings = std::vector<PersistentSetting<T>>;

  template <class T>
  static T Get(Settings<T>& settings, int32_t index, const T& absent);
  template <class T>
  void Set(Settings<T>& settings, int32_t index, const T& value);
  template <class T>
  static void WriteDirty(Settings<T>& settings);

  Settings<bool> _bools;
  Settings<float> _floats;
  Settings<int32_t> _ints;
  Settings<std::string> _strings;
  bool _isSetup = false;
  bool _isDirty = false;
  float _untilSave = 0;
};
