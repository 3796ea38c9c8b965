#include "game/render/image/BaseImageEffect.h"

#include "game/cellar/LoggingManager.h"

void BaseImageEffect::Describe(Type<BaseImageEffect>& type) {
  type.Base<Component>();
  type.Operation("OnQualitySettingsChanged", &BaseImageEffect::OnQualitySettingsChanged);
}

void BaseImageEffect::OnSwitchedOn() {
  _isSupported = CheckResources();
  if (!_isSupported) {
    LoggingManager::LogWarning("Failed to load resources of image effect " + std::string(Class().Name()));
  }
}

bool BaseImageEffect::CheckMaterialAndShader(std::optional<Material>& material, const Ref<Shader>& shader) {
  if (!shader) {
    LoggingManager::LogWarning("No shader provided");
    return false;
  }
  if (!shader->Supported()) {
    LoggingManager::LogWarning("Shader not supported: " + shader->FullName());
    return false;
  }
  if (!material) {
    material.emplace(shader);
  } else if (material->UsedShader() != shader) {
    material->SetShader(shader);
  }
  return true;
}
