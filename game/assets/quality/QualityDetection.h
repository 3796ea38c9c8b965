#pragma once

#include "engine/base/HandlerList.h"
#include "json/Enum.h"
#include "json/Value.h"

struct QualityDefines {
  JSON_MEMBER_ENUM(QualitySetting, Low, MediumLow, MediumNoShadow, Medium, High, Ultra, NotFound);

  static constexpr const char* AndroidQualitySettingsFile = "AndroidQualityProfiles";
  static constexpr const char* PlayerPrefKey = "QualityDetection::QualitySetting";

  static std::optional<QualitySetting> QualityNamed(std::string_view name);  // "NotFound" names none
  static std::string JsonFileLocation();  // of the rules that ship in the package
};

// Sorts the device into a class of quality, by rules from a data file about what it says of itself.
class QualityDetection {
 public:
  struct GPUDescription {
    std::string gpu_name, gpu_vendor;  // in lower case
    int32_t cpu_frequency = 2144500;
    int32_t cpu_cores = 1;
    int32_t memory_size = 0;  // in megabytes, with that of the graphics card
    std::string deviceModel, deviceName;

    std::string Text() const;
  };

  static inline HandlerList<QualityDefines::QualitySetting> QualitySettingDeterminedCallback;
  static inline HandlerList<const std::string&> TrackingCallback;  // the device, when its rule asks for that
  static inline QualityDefines::QualitySetting CachedQualitySetting =
      QualityDefines::QualitySetting::NotFound;

  // The class that was found last, in this run or an earlier one.
  static QualityDefines::QualitySetting GetQualitySettingCached();
  // Finds the class of this device by these rules and stores it. Throws as DetermineQualitySetting does.
  static void CacheQualitySettingFromDataBundle(const Json::Value& root);
  // The same by the rules of the package. Subscribers hear of the stored class first, if there is one.
  static void GetAndCacheQualitySetting();
  static void FileDownloaded(const std::string& rawTextFile);

  static GPUDescription GetGPUDescription();
  // NotFound when no rule fits. Throws when the rule that fits names no class.
  static QualityDefines::QualitySetting DetermineQualitySetting(const Json::Value& root,
                                                                const GPUDescription& device);

  // Whether one of the words, or all of them, stand in the value. They are read in lower case.
  static bool DoesKeywordMatch(std::string_view searchValue, const std::string& descriptors, bool MatchAll);
  // Compares the first numbers in both; a text without one counts as -1.
  static bool IsGPUValueGreaterThanDescriptor(std::string_view value, std::string_view descriptor);
  // "500+": the value's first number is greater; "500-": it is not; otherwise all words stand in it.
  static bool CheckComparisonSymbols(const std::string& value, const std::string& descriptor);
};
