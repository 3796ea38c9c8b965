#pragma once

#include "json/Standard.h"

// Which variant of the bundles a device downloads. Textures are compressed for its graphics processor.
class Platforms {
 public:
  enum class AssetBundleType : int32_t {
    None = 0,
    AssetBundleWithATC = 1,
    AssetBundleWithASTC4x4 = 2,
    AssetBundleWithASTC5x5 = 3,
    AssetBundleWithASTC6x6 = 4,
    AssetBundleWithASTC8x8 = 5,
    AssetBundleWithASTC10x10 = 6,
    AssetBundleWithASTC12x12 = 7,
    AssetBundleWithPVRTC = 8,
    AssetBundleWithDXT = 9,
    AssetBundleWithDXTCrunched = 10,
  };

  static std::string_view Description(AssetBundleType type);  // "ASTC6x6"; "" for None

  // The player type, such as "AndroidASTC6x6Full": the platform, the variant for this vendor's processors,
  // and the suffix for the device's quality.
  static std::string GetBundlePlatform(std::string_view assetPath);  // for this device
  static std::string GetBundlePlatform(std::string_view assetPath, std::string_view graphicsVendor);
  static std::string SavedBundleType;  // the last result

  // For the content pipeline: the number of the platform that a build target is for.
  static int32_t GetPlatformByBuildTarget(int32_t buildTarget);
};
