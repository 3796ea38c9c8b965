#pragma once

#include "json/Value.h"

// One level of quality, as the data file describes it.
struct QualitySetting {
  std::string Name;
  int32_t Order = 0;  // higher means better quality
  int32_t ShaderLOD = 0;
  int32_t AntiAliasing = 0;
  int32_t BlendWeigths = 0;
  int32_t PixelLights = 0;
  int32_t VSync = 0;
  int32_t FPS = 0;
  int32_t MaxTextureMip = 0;
  bool AnisotropicEnabled = false;
  std::map<std::string, int32_t, std::less<>> Extra;

  static constexpr const char* PROP_EXTRA_SHADOWS = "Shadows";  // 0 none, 1 blob, 2 spheres, 3 shadow slot
  static constexpr const char* PROP_EXTRA_CAMERA_BLOOM = "CameraBloom";
  static constexpr const char* PROP_EXTRA_EDGE_FILTER = "EdgeFilter";
  static constexpr const char* PROP_EXTRA_RESOLUTION_SCALE = "ResolutionScale";  // in percent
  static constexpr const char* PROP_EXTRA_MAX_VFX_PARTICLES = "MaxVFXParticles";
  static constexpr const char* PROP_EXTRA_MAX_ENV_PARTICLES = "MaxEnvParticles";
  static constexpr const char* PROP_EXTRA_ALLOW_LOCAL_BUNDLES = "allowLocalBundles";
  static constexpr const char* PROP_EXTRA_ALLOW_PERSISTENT_ASSETS = "allowPersistentAssets";

  static QualitySetting FromJson(const Json::Value& value);
  std::optional<int32_t> GetExtra(std::string_view otherOption) const;
  void SetExtra(std::string otherOption, int32_t value) { Extra[std::move(otherOption)] = value; }

  // The last requested level, which is stored in the preferences.
  static void StoreAsLastUsed(const std::string& settingName, const QualitySetting& setting);
  static bool RemembersLastUsed();
  static std::optional<std::pair<std::string, QualitySetting>> GetLastUsed();
};
