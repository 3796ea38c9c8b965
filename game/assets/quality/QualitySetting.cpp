#include "game/assets/quality/QualitySetting.h"

#include "engine/device/Preferences.h"

namespace {

const std::string Prefix = "PLAYER_PREF_";
const std::string FriendlyNameKey = Prefix + "FRIENDLY_QS_NAME";
const std::string IsStoredKey = Prefix + "LAST_QS_IS_STORED";

constexpr std::pair<const char*, int32_t QualitySetting::*> Numbers[] = {
    {"ShaderLOD", &QualitySetting::ShaderLOD},
    {"AntiAliasing", &QualitySetting::AntiAliasing},
    {"BlendWeigths", &QualitySetting::BlendWeigths},
    {"PixelLights", &QualitySetting::PixelLights},
    {"VSync", &QualitySetting::VSync},
    {"FPS", &QualitySetting::FPS},
    {"MaxTextureMip", &QualitySetting::MaxTextureMip},
};
constexpr const char* Extras[] = {
    QualitySetting::PROP_EXTRA_SHADOWS,
    QualitySetting::PROP_EXTRA_CAMERA_BLOOM,
    QualitySetting::PROP_EXTRA_RESOLUTION_SCALE,
    QualitySetting::PROP_EXTRA_MAX_VFX_PARTICLES,
    QualitySetting::PROP_EXTRA_MAX_ENV_PARTICLES,
    QualitySetting::PROP_EXTRA_ALLOW_LOCAL_BUNDLES,
    QualitySetting::PROP_EXTRA_ALLOW_PERSISTENT_ASSETS,
};

}  // namespace

QualitySetting QualitySetting::FromJson(const Json::Value& value) {
  QualitySetting setting;
  setting.Name = value["Name"].Text();
  setting.Order = value["Order"].AsInt();
  for (const auto& [key, field] : Numbers) setting.*field = value[key].AsInt();
  setting.AnisotropicEnabled = value["AnisotropicEnabled"].AsBoolean();
  for (const auto& [name, extra] : value["Extra"].Members())
    setting.SetExtra(std::string(name), extra.AsInt());
  return setting;
}

std::optional<int32_t> QualitySetting::GetExtra(std::string_view otherOption) const {
  const auto extra = Extra.find(otherOption);
  return extra == Extra.end() ? std::nullopt : std::optional(extra->second);
}

void QualitySetting::StoreAsLastUsed(const std::string& settingName, const QualitySetting& setting) {
  Preferences::SetString(FriendlyNameKey, settingName);
  Preferences::SetInt(IsStoredKey, 1);
  Preferences::SetString(Prefix + "Name", setting.Name);
  for (const auto& [key, field] : Numbers) Preferences::SetInt(Prefix + key, setting.*field);
  Preferences::SetInt(Prefix + "AnisotropicEnabled", setting.AnisotropicEnabled);
  for (const std::string extra : Extras) {
    if (const std::optional<int32_t> value = setting.GetExtra(extra)) {
      Preferences::SetInt(Prefix + extra, *value);
    } else {
      Preferences::Delete(Prefix + extra);
    }
  }
}

bool QualitySetting::RemembersLastUsed() {
  return Preferences::GetInt(IsStoredKey) == 1;
}

std::optional<std::pair<std::string, QualitySetting>> QualitySetting::GetLastUsed() {
  if (!RemembersLastUsed()) return std::nullopt;
  QualitySetting setting;
  setting.Name = Preferences::GetString(Prefix + "Name");
  setting.Order = 200;
  for (const auto& [key, field] : Numbers) setting.*field = Preferences::GetInt(Prefix + key);
  setting.AnisotropicEnabled = Preferences::GetInt(Prefix + "AnisotropicEnabled") == 1;
  for (const std::string extra : Extras) {
    if (Preferences::Has(Prefix + extra)) setting.SetExtra(extra, Preferences::GetInt(Prefix + extra));
  }
  return std::pair(Preferences::GetString(FriendlyNameKey), setting);
}
