#pragma once

#include "game/data/DataLoader.h"
#include "json/Enum.h"
#include "json/Value.h"

struct QualityDefines {
  JSON_MEMBER_ENUM(QualitySetting, Low, MediumLow, MediumNoShadow, Medium, High, Ultra, NotFound);

  static constexpr const char* AndroidQualitySettingsFile = "AndroidQualityProfiles";
  static constexpr const char* PlayerPrefKey = "QualityDetection::QualitySetting";
};

// Sorts the device into a class of quality, by rules from a data file about what it says of itself.
class QualityDetection {
 public:
  struct GPUDescription {
    std::string gpu_name, gpu_vendor;  // in lower case
    int32_t cpu_frequency = 2144500;
    int32_t cpu_cores = 1;
    int32_t memory_size = 0;  // in megabytes
    std::string deviceModel, deviceName;

    std::string Text() const;
  };

  // Finds the class of this device by the file and remembers it. A file that cannot be used is an error in
  // the log, and the class found earlier stays. Calls back in every case.
  static void ReloadData(const DataLoader& load, Action<> onLoadCallback);
  static QualityDefines::QualitySetting GetQualitySettingCached();

  static GPUDescription GetGPUDescription();
  // NotFound when no rule fits. Throws when the rule that fits names no class.
  static QualityDefines::QualitySetting DetermineQualitySetting(const Json::Value& root,
                                                                const GPUDescription& device);

  // Whether one of the words, or all of them, stand in the value. They are read in lower case.
  static bool DoesKeywordMatch(std::string_view searchValue, const std::string& descriptors, bool MatchAll);
  // "500+": the value's first number is greater; "500-": it is not; otherwise all words stand in it.
  static bool CheckComparisonSymbols(const std::string& value, const std::string& descriptor);
};
