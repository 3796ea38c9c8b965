#pragma once

#include "json/Standard.h"

// Which variant of the bundles a device downloads: textures are packed for its graphics processor.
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

  // The player type, such as "AndroidASTC6x6Full": the platform, the variant for that vendor's processors,
  // and the suffix that the device's quality asks for.
  static std::string GetBundlePlatform(std::string_view assetPath);  // for this device
  static std::string GetBundlePlatform(std::string_view assetPath, std::string_view graphicsVendor);
  static std::string SavedBundleType;  // the last answer

  // For the pipeline: the number of the platform that runs what is built for a target.
  static int32_t GetPlatformByBuildTarget(int32_t buildTarget);
};
