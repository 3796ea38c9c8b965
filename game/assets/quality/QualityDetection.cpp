#include "game/assets/quality/QualityDetection.h"

#include "engine/content/FileSet.h"
#include "engine/content/Resources.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"
#include "engine/drawing/Graphics.h"
#include "engine/objects/Object.h"
#include "game/assets/DownloadHelper.h"
#include "game/cellar/LoggingManager.h"
#include "json/Parser.h"
#include "json/Text.h"

using Class = QualityDefines::QualitySetting;

namespace {

// The first number in the text; -1 if there is none.
int64_t FirstNumber(std::string_view text) {
  const size_t begin = text.find_first_of("0123456789");
  if (begin == std::string_view::npos) return -1;
  const size_t end = text.find_first_not_of("0123456789", begin);
  return Json::ParseInteger(text.substr(begin, end - begin), 0, std::numeric_limits<int64_t>::max())
      .value_or(-1);
}

// The clock rate that phones with this vendor's processors report.
int32_t MaxFrequency() {
  const std::optional<std::string> text = ReadFile("/sys/devices/system/cpu/cpu0/cpufreq/cpuinfo_max_freq");
  if (!text) return 1000000;
  const std::optional<int64_t> number = Json::ParseInteger(*text, 0, std::numeric_limits<int32_t>::max());
  if (!number) LoggingManager::LogError("Failed parse. Source string: " + *text);
  return static_cast<int32_t>(number.value_or(0));
}

// If a rule has no such key, it always matches.
bool HasWord(const Json::Value& rule, const char* key, const std::string& value) {
  return !rule.Has(key) || QualityDetection::DoesKeywordMatch(value, rule[key].Text(), false);
}

bool Fits(const Json::Value& profile, const QualityDetection::GPUDescription& device) {
  const auto compares = [&](const char* key, const std::string& value) {
    return !profile.Has(key) || QualityDetection::CheckComparisonSymbols(value, profile[key].Text());
  };
  if (!HasWord(profile, "Vendor", device.gpu_vendor)) return false;
  if (profile.Has("GPU")) LoggingManager::Log("Checking Profile GPU: " + profile["GPU"].Text());
  return compares("GPU", device.gpu_name) && compares("CPUFrequency", std::to_string(device.cpu_frequency)) &&
         compares("Memory", std::to_string(device.memory_size)) &&
         compares("CPUCores", std::to_string(device.cpu_cores)) &&
         HasWord(profile, "DeviceModel", device.deviceModel) &&
         HasWord(profile, "DeviceName", device.deviceName);
}

void LogForDevelopers([[maybe_unused]] const std::string& text) {
#ifndef NDEBUG
  LoggingManager::Log(text);
#endif
}

std::string Spaced(const Json::Value& rule, const char* key) {
  return rule.Has(key) ? rule[key].Text() + " " : "";
}

void ReportMatch(const Json::Value& family, const Json::Value& profile,
                 const QualityDetection::GPUDescription& device) {
  LogForDevelopers("QualityDetection::DetermineQualitySetting. Found in (" + Spaced(family, "Vendor") +
                   Spaced(family, "GPU") + "). Profile: " + Spaced(profile, "Vendor") +
                   (profile["GPU"].IsEmpty() ? "Default " : Spaced(profile, "GPU")) +
                   Spaced(profile, "CPUFrequency") + Spaced(profile, "DeviceModel") +
                   profile["DeviceName"].Text());
  if (profile.Has("Tracking") && !QualityDetection::TrackingCallback.IsEmpty())
    QualityDetection::TrackingCallback(device.Text());
  else
    LogForDevelopers(device.Text());
}

std::optional<Class> StoredClass() {
  return QualityDefines::QualityNamed(Preferences::GetString(QualityDefines::PlayerPrefKey));
}

Class DetermineAndStore(const Json::Value& root) {
  const Class found = QualityDetection::DetermineQualitySetting(root, QualityDetection::GetGPUDescription());
  Preferences::SetString(QualityDefines::PlayerPrefKey, std::string(Json::NameOf(found)));
  return found;
}

}  // namespace

std::optional<Class> QualityDefines::QualityNamed(std::string_view name) {
  const std::optional<int32_t> value = EnumTableOf(Class()).Find(name);
  if (!value || static_cast<Class>(*value) == Class::NotFound) return std::nullopt;
  return static_cast<Class>(*value);
}

std::string QualityDefines::JsonFileLocation() {
  return Resources::Package() + "/StreamingAssets/" + AndroidQualitySettingsFile + ".json";
}

std::string QualityDetection::GPUDescription::Text() const {
  return "GPU: " + gpu_name + ". Vendor: " + gpu_vendor + ". CPU Freq: " + std::to_string(cpu_frequency) +
         ". Memory: " + std::to_string(memory_size) + ". Device Model: " + deviceModel +
         ". Device Name: " + deviceName;
}

QualityDetection::GPUDescription QualityDetection::GetGPUDescription() {
  GPUDescription device;
  device.gpu_name = Json::AsciiLower(Graphics::Renderer());
  device.gpu_vendor = Json::AsciiLower(Graphics::Vendor());
  device.cpu_cores = Device::Cores();
  device.memory_size = Device::MemoryMegabytes() + Graphics::MemoryMegabytes();
  device.deviceModel = Device::Model();
  device.deviceName = Device::Name();
  if (Graphics::Vendor().find("NVIDIA") != std::string::npos) device.cpu_frequency = MaxFrequency();
  return device;
}

Class QualityDetection::GetQualitySettingCached() {
  return CachedQualitySetting != Class::NotFound ? CachedQualitySetting
                                                 : StoredClass().value_or(Class::NotFound);
}

void QualityDetection::CacheQualitySettingFromDataBundle(const Json::Value& root) {
  DetermineAndStore(root);
}

void QualityDetection::GetAndCacheQualitySetting() {
  if (const std::optional<Class> stored = StoredClass()) {
    CachedQualitySetting = *stored;
    QualitySettingDeterminedCallback(*stored);
  }
  Object::Create("DownloadHandler")
      ->Add<DownloadHelper>()
      .DownloadFile(QualityDefines::JsonFileLocation(), &FileDownloaded);
}

void QualityDetection::FileDownloaded(const std::string& rawTextFile) {
  CachedQualitySetting = DetermineAndStore(Json::Parser::Parse(rawTextFile));
  QualitySettingDeterminedCallback(CachedQualitySetting);
}

Class QualityDetection::DetermineQualitySetting(const Json::Value& root, const GPUDescription& device) {
  for (const Json::Value family : root.Elements()) {
    if (family.Has("GPU")) LoggingManager::Log("Checking GPU: " + family["GPU"].Text());
    if (!HasWord(family, "GPU", device.gpu_name) || !HasWord(family, "Vendor", device.gpu_vendor)) continue;
    for (const Json::Value profile : family["Profiles"].Elements()) {
      if (!Fits(profile, device)) continue;
      ReportMatch(family, profile, device);
      const std::optional<Class> quality = QualityDefines::QualityNamed(profile["Quality"].Text());
      if (!quality) throw std::invalid_argument("there is no class \"" + profile["Quality"].Text() + "\"");
      return *quality;
    }
  }
  return Class::NotFound;
}

bool QualityDetection::DoesKeywordMatch(std::string_view searchValue, const std::string& descriptors,
                                        bool MatchAll) {
  const std::string words = Json::AsciiLower(descriptors);
  for (size_t begin = 0; begin <= words.size();) {
    const size_t end = std::min(words.find(' ', begin), words.size());
    const bool contained = searchValue.find(words.substr(begin, end - begin)) != std::string_view::npos;
    if (contained != MatchAll) return contained;
    begin = end + 1;
  }
  return MatchAll;
}

bool QualityDetection::IsGPUValueGreaterThanDescriptor(std::string_view value, std::string_view descriptor) {
  return FirstNumber(value) > FirstNumber(descriptor);
}

bool QualityDetection::CheckComparisonSymbols(const std::string& value, const std::string& descriptor) {
  if (descriptor.empty()) return true;
  const bool greater = IsGPUValueGreaterThanDescriptor(value, descriptor);
  if (descriptor.find('+') != std::string::npos) return greater;
  if (descriptor.find('-') != std::string::npos) return !greater;
  return DoesKeywordMatch(value, descriptor, true);
}
