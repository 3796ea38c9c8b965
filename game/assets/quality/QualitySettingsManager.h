#pragma once

#include "game/assets/quality/QualitySetting.h"
#include "game/cellar/DataLoader.h"
#include "game/cellar/EventManager.h"

// The quality settings that rendering code can read.
class IQualitySettings {
 public:
  virtual ~IQualitySettings() = default;
  // An option of the current level. If it is missing, the caller uses its own default.
  virtual std::optional<int32_t> GetExtra(std::string_view otherOption) const = 0;
};

// Chooses and applies the quality level for this device. Also decides which variant of the bundles it
// downloads.
class QualitySettingsManager final : public Tracked, public IQualitySettings {
 public:
  static constexpr EventName<std::string> QualitySettingChangedEventName{"QualitySettingChanged"};
  static constexpr int32_t MinFrameRate = 30, MaxFrameRate = 60;
  static constexpr const char* DefaultDeviceName = "AndroidNotFound";
  static constexpr const char* DefaultAndroidPlayerType = "AndroidASTC6x6Full";
  static constexpr const char* LAST_PLAYER_TYPE_KEY = "LAST_PLAYER";

  void Setup(EventManager& eventManager);
  void Teardown();
  // Detects the device, loads the levels and sets the best one for it. A device with little memory gets the
  // lowest level, and `warnOfLittleMemory` can ask the player whether to continue.
  void ReloadData(DataLoader load, const std::string& qualitySettingsFile, Action<> warnOfLittleMemory = {});
  bool IsLoaded() const { return _isLoaded; }

  // If the device does not support the level, the best supported one is set.
  void SetQualityLevel(const std::string& qualityLevel);
  void ChooseQualityLevel(const std::string& qualityLevel);  // the player's choice, which is stored
  const std::string& QualitySettingsLevel() const { return _currentQualityLevel; }

  std::optional<int32_t> GetExtra(std::string_view otherOption) const override;
  const QualitySetting* GetCurrentQualitySetting() const { return GetQualitySetting(_currentQualityLevel); }
  const QualitySetting* GetQualitySetting(const std::string& qualityLevel) const;
  std::vector<std::string> GetSupportedQualityLevels() const;         // in the order of the options
  std::vector<std::string> GetOrderedSupportedQualityLevels() const;  // best last
  bool IsQualityLevelSupported(const std::string& qualityLevel) const;
  const std::string& DeviceName() const { return _deviceName; }
  int32_t FrameRate() const;

  // The variant of the bundles. Before the levels have loaded, this is the one from the last run.
  std::string GetPlayerType() const;
  bool HasPlayerTypeChanged() const;
  void SetLastPlayerType(const std::string& type);

  // --- used only by tests so far
  void IncrementQualitySetting() { Step(1); }
  void DecrementQualitySetting() { Step(-1); }
  bool GetExtraBool(std::string_view option) const { return GetExtra(option) != 0; }  // true if it is missing
  std::vector<std::string> GetOrderedQualityLevels() const;  // all levels in the file, best last

 private:
  struct DeviceQuality {
    std::string AssetPath;
    std::vector<std::string> SupportedLevels;
  };

  void OnQualitySettingsFileLoaded(const DataFile& file);
  void ReadTables(const Json::Value& root);
  std::vector<std::string> Ordered(std::vector<std::string> levels) const;
  void SetupQualityLevel(const QualitySetting& setting) const;
  void Step(int32_t steps);

  Ref<EventManager> _eventManager;
  Action<> _warnOfLittleMemory;
  std::map<std::string, QualitySetting> _qualities;
  std::map<std::string, DeviceQuality> _devices;
  std::string _currentQualityLevel;
  std::string _deviceName = DefaultDeviceName;
  bool _isLoaded = false;
};
