#pragma once

#include "game/assets/quality/QualitySetting.h"
#include "game/cellar/DataLoader.h"
#include "game/cellar/EventManager.h"

// What the rendering code may ask of the quality settings.
class IQualitySettings {
 public:
  virtual ~IQualitySettings() = default;
  // An option of the present level; who asks has a default of its own.
  virtual std::optional<int32_t> GetExtra(std::string_view otherOption) const = 0;
};

// Chooses how richly the game renders on this device, applies it, and names the variant of the bundles that
// it downloads.
class QualitySettingsManager final : public Tracked, public IQualitySettings {
 public:
  static constexpr EventName<std::string> QualitySettingChangedEventName{"QualitySettingChanged"};
  static constexpr int32_t MinFrameRate = 30, MaxFrameRate = 60;
  static constexpr const char* DefaultDeviceName = "AndroidNotFound";
  static constexpr const char* DefaultAndroidPlayerType = "AndroidASTC6x6Full";
  static constexpr const char* LAST_PLAYER_TYPE_KEY = "LAST_PLAYER";

  void Setup(EventManager& eventManager);
  void Teardown();
  // Detects the device, then reads the levels and sets the richest one that suits it. One with little memory
  // gets the plainest, and somebody may ask the player whether to go on.
  void ReloadData(DataLoader load, const std::string& qualitySettingsFile, Action<> warnOfLittleMemory = {});
  bool IsLoaded() const { return _isLoaded; }

  // A level that the device does not support gives the richest one that it does.
  void SetQualityLevel(const std::string& qualityLevel);
  void ChooseQualityLevel(const std::string& qualityLevel);  // the player's choice, which outlives the run
  const std::string& QualitySettingsLevel() const { return _currentQualityLevel; }

  std::optional<int32_t> GetExtra(std::string_view otherOption) const override;
  const QualitySetting* GetCurrentQualitySetting() const { return GetQualitySetting(_currentQualityLevel); }
  const QualitySetting* GetQualitySetting(const std::string& qualityLevel) const;
  std::vector<std::string> GetSupportedQualityLevels() const;         // as the options offer them
  std::vector<std::string> GetOrderedSupportedQualityLevels() const;  // the richest last
  bool IsQualityLevelSupported(const std::string& qualityLevel) const;
  const std::string& DeviceName() const { return _deviceName; }
  int32_t FrameRate() const;

  // The bundles' variant. Until the levels are loaded it is that of the last run.
  std::string GetPlayerType() const;
  bool HasPlayerTypeChanged() const;
  void SetLastPlayerType(const std::string& type);

  // --- nobody asks these yet
  void IncrementQualitySetting() { Step(1); }
  void DecrementQualitySetting() { Step(-1); }
  bool GetExtraBool(std::string_view option) const { return GetExtra(option) != 0; }  // true without it
  std::vector<std::string> GetOrderedQualityLevels() const;  // all of the file, the richest last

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
