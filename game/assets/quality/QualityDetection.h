#pragma once

#include "engine/base/HandlerList.h"
#include "json/Enum.h"
#include "json/Value.h"

struct QualityDefines {
  JSON_MEMBER_ENUM(QualitySetting, Low, MediumLow, MediumNoShadow, Medium, High, Ultra, NotFound);

  static constexpr const char* AndroidQualitySettingsFile = "AndroidQualityProfiles";
  static constexpr const char* PlayerPrefKey = "QualityDetection::QualitySetting";

  static std::optional<QualitySetting> QualityNamed(std::string_view name);  // empty for "NotFound"
  static std::string JsonFileLocation();                                     // of the rules in the package
};

// Finds the quality class of the device, with rules from a data file about the device's properties.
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
  static inline HandlerList<const std::string&> TrackingCallback;  // the device, if its rule asks for this
  static inline QualityDefines::QualitySetting CachedQualitySetting =
      QualityDefines::QualitySetting::NotFound;

  // The class that was found last, either in this run or in an earlier one.
  static QualityDefines::QualitySetting GetQualitySettingCached();
  // Finds the class of this device with these rules, and stores it. Throws like DetermineQualitySetting.
  static void CacheQualitySettingFromDataBundle(const Json::Value& root);
  // The same with the rules of the package. If a class is already stored, subscribers get that one first.
  static void GetAndCacheQualitySetting();
  static void FileDownloaded(const std::string& rawTextFile);

  static GPUDescription GetGPUDescription();
  // NotFound if no rule matches. Throws if the matching rule has no valid class.
  static QualityDefines::QualitySetting DetermineQualitySetting(const Json::Value& root,
                                                                const GPUDescription& device);

  // Whether the value contains any of the words, or all of them. The words are converted to lower case.
  static bool DoesKeywordMatch(std::string_view searchValue, const std::string& descriptors, bool MatchAll);
  // Compares the first number in each text; a text without a number counts as -1.
  static bool IsGPUValueGreaterThanDescriptor(std::string_view value, std::string_view descriptor);
  // "500+": the value's first number is greater. "500-": it is not. Other texts: it contains all words.
  static bool CheckComparisonSymbols(const std::string& value, const std::string& descriptor);
};
