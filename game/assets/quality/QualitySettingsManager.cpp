#include "game/assets/quality/QualitySettingsManager.h"

#include "engine/device/Device.h"
#include "engine/device/Preferences.h"
#include "engine/drawing/Graphics.h"
#include "engine/drawing/Quality.h"
#include "engine/drawing/Shader.h"
#include "engine/objects/World.h"
#include "game/assets/Platforms.h"
#include "game/assets/quality/AndroidQualitySettings.h"
#include "game/assets/quality/QualityDetection.h"
#include "game/cellar/EventManager.h"
#include "game/cellar/LocalizationManager.h"
#include "game/cellar/LoggingManager.h"
#include "game/data/config/ConfigFile.h"
#include "json/Text.h"

namespace {

constexpr const char* LowMemoryLevel = "androidlow";  // for devices of all classes
constexpr float LeastGigabytes = 0.9f;
constexpr const char* ChosenLevelKey = "ChosenQualityLevel";  // in the preferences

}  // namespace

void QualitySettingsManager::Setup(EventManager& eventManager) {
  _eventManager = &eventManager;
  _deviceName = DefaultDeviceName;
  _currentQualityLevel.clear();
}

void QualitySettingsManager::Teardown() {
  _eventManager = nullptr;
  _qualities.clear();
  _devices.clear();
  _isLoaded = false;
}

void QualitySettingsManager::ReloadData(DataLoader load, const std::string& qualitySettingsFile,
                                        Action<> warnOfLittleMemory) {
  _warnOfLittleMemory = std::move(warnOfLittleMemory);
  const Action<> detected(this, [this, load, qualitySettingsFile] {
    load(qualitySettingsFile, {this, &QualitySettingsManager::OnQualitySettingsFileLoaded});
  });
  AndroidQualitySettings::ReloadData(load, detected);
}

void QualitySettingsManager::OnQualitySettingsFileLoaded(const DataFile& file) {
  const Json::Value root = ReadDataFile(file, "Unable to load quality settings file: ");
  if (root.IsNull()) return;
  ReadTables(root);

  const std::string profile =
      "Android" + std::string(Json::NameOf(QualityDetection::GetQualitySettingCached()));
  const int32_t memory = Device::MemoryMegabytes();
  LoggingManager::Log("======> Device Model name: " + Device::Model() +
                      "\n======> Device QualitySettings profile: " + profile +
                      "\n======> Memory: " + std::to_string(memory) + " MB");
  if (_devices.contains(profile)) _deviceName = profile;

  const bool hasLittleMemory = static_cast<float>(memory) / 1024 < LeastGigabytes;
  if (hasLittleMemory) _warnOfLittleMemory();
  SetQualityLevel(hasLittleMemory
                      ? LowMemoryLevel
                      : Preferences::GetString(ChosenLevelKey, GetOrderedSupportedQualityLevels().back()));
  _isLoaded = true;
}

void QualitySettingsManager::ReadTables(const Json::Value& root) {
  _devices.clear();
  _qualities.clear();
  for (const auto& [name, device] : root["Devices"].Members()) {
    DeviceQuality& quality = _devices[std::string(name)];
    quality.AssetPath = device["AssetPath"].Text();
    for (const Json::Value level : device["SupportedLevels"].Elements()) {
      quality.SupportedLevels.push_back(level.Text());
    }
  }
  for (const auto& [name, level] : root["Qualities"].Members()) {
    _qualities[std::string(name)] = QualitySetting::FromJson(level);
  }
}

// --- levels

void QualitySettingsManager::SetQualityLevel(const std::string& qualityLevel) {
  if (qualityLevel != _currentQualityLevel) {
    const bool possible = IsQualityLevelSupported(qualityLevel) || qualityLevel == LowMemoryLevel;
    _currentQualityLevel = possible ? qualityLevel : GetOrderedSupportedQualityLevels().back();
    if (const QualitySetting* setting = GetCurrentQualitySetting()) SetupQualityLevel(*setting);
    if (_eventManager) _eventManager->QueueEvent(QualitySettingChangedEventName, _currentQualityLevel);
    LoggingManager::Log(_deviceName + " Quality set to " + _currentQualityLevel);
  }
  if (const QualitySetting* asked = GetQualitySetting(qualityLevel)) {
    QualitySetting::StoreAsLastUsed(qualityLevel, *asked);
  }
}

void QualitySettingsManager::ChooseQualityLevel(const std::string& qualityLevel) {
  Preferences::SetString(ChosenLevelKey, qualityLevel);
  SetQualityLevel(qualityLevel);
}

void QualitySettingsManager::SetupQualityLevel(const QualitySetting& setting) const {
  const bool isWeak = QualityDetection::GetQualitySettingCached() == QualityDefines::QualitySetting::Low;
  if (isWeak && Graphics::Renderer().find("Adreno") != std::string::npos)
    Shader::SetKeyword("LOW_SPECULAR_INTENSITY_ON", true);

  Quality quality;
  quality.shaderDetail = std::max(setting.ShaderLOD, 0);
  const bool smooth = setting.AntiAliasing == 2 || setting.AntiAliasing == 4 || setting.AntiAliasing == 8;
  quality.samples = smooth ? setting.AntiAliasing : 0;
  quality.bonesPerVertex = setting.BlendWeigths == 4 || setting.BlendWeigths == 2 ? setting.BlendWeigths : 1;
  quality.pixelLights = std::clamp(setting.PixelLights, 0, 8);
  quality.verticalSyncs = std::clamp(setting.VSync, 0, 2);
  quality.droppedMips = std::clamp(setting.MaxTextureMip, 0, 8);
  quality.anisotropic = setting.AnisotropicEnabled;
  quality.frameRate = std::clamp(setting.FPS, MinFrameRate, MaxFrameRate);
  quality.filtersEdges = setting.GetExtra(QualitySetting::PROP_EXTRA_EDGE_FILTER) == 1;
  Quality::Set(quality);

  if (const std::optional<int32_t> percent = setting.GetExtra(QualitySetting::PROP_EXTRA_RESOLUTION_SCALE)) {
    const float scale = Clamp01(static_cast<float>(*percent) / 100);
    Graphics::SetResolution(scale);
    LoggingManager::Log("Adjusting resolution by scale " + Json::FormatFloat(scale) + " to: " +
                        std::to_string(Graphics::Width()) + "x" + std::to_string(Graphics::Height()));
  }
}

void QualitySettingsManager::Step(int32_t steps) {
  const std::vector<std::string> levels = GetOrderedSupportedQualityLevels();
  const auto current = std::ranges::find(levels, _currentQualityLevel);
  if (current == levels.end()) return;
  const auto index = static_cast<int32_t>(current - levels.begin());
  const int32_t next = std::clamp(index + steps, 0, static_cast<int32_t>(levels.size()) - 1);
  if (next != index) SetQualityLevel(levels[static_cast<size_t>(next)]);
}

// --- information

std::optional<int32_t> QualitySettingsManager::GetExtra(std::string_view otherOption) const {
  const QualitySetting* setting = GetCurrentQualitySetting();
  return setting ? setting->GetExtra(otherOption) : std::nullopt;
}

const QualitySetting* QualitySettingsManager::GetQualitySetting(const std::string& qualityLevel) const {
  const auto setting = _qualities.find(qualityLevel);
  return setting == _qualities.end() ? nullptr : &setting->second;
}

std::vector<std::string> QualitySettingsManager::GetSupportedQualityLevels() const {
  const auto device = _devices.find(_deviceName);
  if (device == _devices.end() || device->second.SupportedLevels.empty()) return {DefaultDeviceName};
  return device->second.SupportedLevels;
}

std::vector<std::string> QualitySettingsManager::GetOrderedSupportedQualityLevels() const {
  return Ordered(GetSupportedQualityLevels());
}

std::vector<std::string> QualitySettingsManager::GetOrderedQualityLevels() const {
  std::vector<std::string> levels;
  for (const auto& [name, setting] : _qualities) levels.push_back(name);
  return Ordered(std::move(levels));
}

std::vector<std::string> QualitySettingsManager::Ordered(std::vector<std::string> levels) const {
  std::ranges::stable_sort(levels, {}, [&](const std::string& level) {
    const QualitySetting* setting = GetQualitySetting(level);
    return setting ? setting->Order : 0;
  });
  return levels;
}

bool QualitySettingsManager::IsQualityLevelSupported(const std::string& qualityLevel) const {
  const auto device = _devices.find(_deviceName);
  return device != _devices.end() && std::ranges::find(device->second.SupportedLevels, qualityLevel) !=
                                         device->second.SupportedLevels.end();
}

int32_t QualitySettingsManager::FrameRate() const {
  return Quality::Now().frameRate;
}

// --- the variant of the bundles

std::string QualitySettingsManager::GetPlayerType() const {
  const auto device = _devices.find(_deviceName);
  const std::string type =
      device == _devices.end() ? "" : Platforms::GetBundlePlatform(device->second.AssetPath);
  LoggingManager::Log("Bundles type : " + type);
  if (!type.empty()) return type;
  const std::string last = Preferences::GetString(LAST_PLAYER_TYPE_KEY);
  return last.empty() || last == "AndroidATCFull" ? DefaultAndroidPlayerType : last;
}

bool QualitySettingsManager::HasPlayerTypeChanged() const {
  return GetPlayerType() != Preferences::GetString(LAST_PLAYER_TYPE_KEY);
}
void QualitySettingsManager::SetLastPlayerType(const std::string& type) {
  Preferences::SetString(LAST_PLAYER_TYPE_KEY, type);
}
