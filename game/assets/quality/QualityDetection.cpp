#include "game/assets/quality/QualityDetection.h"

#include "engine/content/FileSet.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"
#include "engine/drawing/Graphics.h"
#include "game/app/LoggingManager.h"
#include "json/Parser.h"
#include "json/Text.h"

using Class = QualityDefines::QualitySetting;

namespace {

std::string Lower(std::string text) {
  std::ranges::transform(text, text.begin(), [](uint8_t c) { return static_cast<char>(std::tolower(c)); });
  return text;
}

// The first run of digits; -1 without one.
int64_t FirstNumber(std::string_view text) {
  const size_t begin = text.find_first_of("0123456789");
  if (begin == std::string_view::npos) return -1;
  const size_t end = text.find_first_not_of("0123456789", begin);
  return Json::ParseInteger(text.substr(begin, end - begin), 0, std::numeric_limits<int64_t>::max())
      .value_or(-1);
}

// What a phone with that vendor's processor says of its clock.
int32_t MaxFrequency() {
  const std::optional<std::string> text = ReadFile("/sys/devices/system/cpu/cpu0/cpufreq/cpuinfo_max_freq");
  if (!text) return 1000000;
  const std::optional<int64_t> number = Json::ParseInteger(*text, 0, std::numeric_limits<int32_t>::max());
  if (!number) LoggingManager::LogError("Failed parse. Source string: " + *text);
  return static_cast<int32_t>(number.value_or(0));
}

bool Fits(const Json::Value& profile, const QualityDetection::GPUDescription& device) {
  const auto hasWord = [&](const char* key, const std::string& value) {
    return !profile.Has(key) || QualityDetection::DoesKeywordMatch(value, profile[key].Text(), false);
  };
  const auto compares = [&](const char* key, const std::string& value) {
    return !profile.Has(key) || QualityDetection::CheckComparisonSymbols(value, profile[key].Text());
  };
  return hasWord("Vendor", device.gpu_vendor) && compares("GPU", device.gpu_name) &&
         compares("CPUFrequency", std::to_string(device.cpu_frequency)) &&
         compares("Memory", std::to_string(device.memory_size)) &&
         compares("CPUCores", std::to_string(device.cpu_cores)) &&
         hasWord("DeviceModel", device.deviceModel) && hasWord("DeviceName", device.deviceName);
}

}  // namespace

std::string QualityDetection::GPUDescription::Text() const {
  return "GPU: " + gpu_name + ". Vendor: " + gpu_vendor + ". CPU Freq: " + std::to_string(cpu_frequency) +
         ". Memory: " + std::to_string(memory_size) + ". Device Model: " + deviceModel +
         ". Device Name: " + deviceName;
}

QualityDetection::GPUDescription QualityDetection::GetGPUDescription() {
  GPUDescription device;
  device.gpu_name = Lower(Graphics::Renderer());
  device.gpu_vendor = Lower(Graphics::Vendor());
  device.cpu_cores = Device::Cores();
  device.memory_size = Device::MemoryMegabytes();
  device.deviceModel = Device::Model();
  device.deviceName = Device::Name();
  if (Graphics::Vendor().find("NVIDIA") != std::string::npos) device.cpu_frequency = MaxFrequency();
  return device;
}

void QualityDetection::ReloadData(const DataLoader& load, Action<> onLoadCallback) {
  load(QualityDefines::AndroidQualitySettingsFile, [onLoadCallback](const DataFile& file) {
    try {
      const GPUDescription device = GetGPUDescription();
      const Class found = DetermineQualitySetting(Json::Parser::Parse(file.asset->Text()), device);
      Preferences::SetString(QualityDefines::PlayerPrefKey, std::string(Json::NameOf(found)));
    } catch (const std::exception& exception) {
      LoggingManager::LogError("Unable to load android quality settings file: " +
                               std::string(exception.what()));
    }
    onLoadCallback();
  });
}

Class QualityDetection::GetQualitySettingCached() {
  const std::string name = Preferences::GetString(QualityDefines::PlayerPrefKey);
  for (const Class known :
       {Class::Low, Class::MediumLow, Class::MediumNoShadow, Class::Medium, Class::High, Class::Ultra}) {
    if (Json::NameOf(known) == name) return known;
  }
  return Class::NotFound;
}

Class QualityDetection::DetermineQualitySetting(const Json::Value& root, const GPUDescription& device) {
  for (const Json::Value family : root.Elements()) {
    if (family.Has("GPU") && !DoesKeywordMatch(device.gpu_name, family["GPU"].Text(), false)) continue;
    if (family.Has("Vendor") && !DoesKeywordMatch(device.gpu_vendor, family["Vendor"].Text(), false))
      continue;
    for (const Json::Value profile : family["Profiles"].Elements()) {
      if (!Fits(profile, device)) continue;
      // later: a profile with "Tracking" has its match reported to AnalyticsManager, once for an installation
      LoggingManager::Log(device.Text());
      const Class quality = Json::EnumFromName<Class>(profile["Quality"].Text());
      if (quality == Class::NotFound) throw std::invalid_argument("a profile assigns no class");
      return quality;
    }
  }
  return Class::NotFound;
}

bool QualityDetection::DoesKeywordMatch(std::string_view searchValue, const std::string& descriptors,
                                        bool MatchAll) {
  const std::string words = Lower(descriptors);
  for (size_t begin = 0; begin <= words.size();) {
    const size_t end = std::min(words.find(' ', begin), words.size());
    const bool contained = searchValue.find(words.substr(begin, end - begin)) != std::string_view::npos;
    if (contained != MatchAll) return contained;
    begin = end + 1;
  }
  return MatchAll;
}

bool QualityDetection::CheckComparisonSymbols(const std::string& value, const std::string& descriptor) {
  if (descriptor.empty()) return true;
  const bool greater = FirstNumber(value) > FirstNumber(descriptor);
  if (descriptor.find('+') != std::string::npos) return greater;
  if (descriptor.find('-') != std::string::npos) return !greater;
  return DoesKeywordMatch(value, descriptor, true);
}
