#include "game/assets/Platforms.h"

#include "engine/device/Device.h"
#include "engine/drawing/Graphics.h"
#include "game/cellar/LoggingManager.h"

using Bundles = Platforms::AssetBundleType;

std::string Platforms::SavedBundleType;

std::string_view Platforms::Description(AssetBundleType type) {
  constexpr std::pair<AssetBundleType, std::string_view> texts[] = {
      {Bundles::AssetBundleWithPVRTC, "PVRTC"},
      {Bundles::AssetBundleWithDXT, "DXT"},
      {Bundles::AssetBundleWithDXTCrunched, "DXTCrunched"},
      {Bundles::AssetBundleWithATC, "ATC"},
      {Bundles::AssetBundleWithASTC4x4, "ASTC4x4"},
      {Bundles::AssetBundleWithASTC6x6, "ASTC6x6"},
      {Bundles::AssetBundleWithASTC8x8, "ASTC8x8"},
      {Bundles::AssetBundleWithASTC10x10, "ASTC10x10"},
      {Bundles::AssetBundleWithASTC12x12, "ASTC12x12"},
  };
  const auto text = std::ranges::find(texts, type, &std::pair<AssetBundleType, std::string_view>::first);
  return text == std::end(texts) ? "" : text->second;
}

std::string Platforms::GetBundlePlatform(std::string_view assetPath) {
  LoggingManager::Log("Graphics device vendor " + Graphics::Vendor());
  LoggingManager::Log("Graphics device name " + Graphics::Renderer());
  return GetBundlePlatform(assetPath, Graphics::Vendor());
}

std::string Platforms::GetBundlePlatform(std::string_view assetPath, std::string_view graphicsVendor) {
  // Full textures have one variant that works on every processor. The others are compressed for each vendor.
  constexpr std::pair<std::string_view, AssetBundleType> packed[] = {
      {"Qualcomm", Bundles::AssetBundleWithATC},
      {"ARM", Bundles::AssetBundleWithASTC6x6},
      {"NVIDIA", Bundles::AssetBundleWithDXT},
      {"Imagination Technologies", Bundles::AssetBundleWithPVRTC},
      {"Hisilicon Technologies", Bundles::AssetBundleWithASTC6x6},
      {"Vivante", Bundles::AssetBundleWithDXT},
      {"Intel", Bundles::AssetBundleWithDXT},
  };
  AssetBundleType type = Bundles::AssetBundleWithASTC6x6;
  const auto vendor = std::ranges::find_if(
      packed, [&](const auto& entry) { return graphicsVendor.find(entry.first) != std::string_view::npos; });
  if (assetPath != "Full" && vendor != std::end(packed)) type = vendor->second;
  SavedBundleType = std::string(Device::Platform());
  return SavedBundleType.append(Description(type)).append(assetPath);
}

int32_t Platforms::GetPlatformByBuildTarget(int32_t buildTarget) {
  // The editors of macOS and Windows, the iPhone, Android.
  constexpr std::pair<int32_t, int32_t> platforms[] = {{2, 0}, {5, 7}, {9, 8}, {13, 11}};
  for (const auto& [target, platform] : platforms) {
    if (target == buildTarget) return platform;
  }
  LoggingManager::LogError("Unknown build target enum type: " + std::to_string(buildTarget));
  return 0;
}
