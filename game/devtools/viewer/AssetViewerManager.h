#pragma once

#include "engine/content/Bundle.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Texture.h"

// For the camera of the viewer's scene: shows the model that an artist has published under a name of their
// choice, and loads new versions within seconds. The folder with that name contains a bundle, "ViewerTarget",
// and a file "ViewerTarget.txt" such as {"version": 7}. The build publishes each figure under its own name.
class AssetViewerManager final : public Component {
 public:
  static constexpr const char* assetViewerFilename = "ViewerTarget";
  static constexpr const char* namespacePlayerPrefKey = "AssetViewerLastUsedNamespace";
  static constexpr const char* lightRigPlayerPrefKey = "AssetViewerLastUsedLightRigId";
  static constexpr const char* skyboxPlayerPrefKey = "AssetViewerLastUsedSkyboxId";
  static constexpr float pollVersionDelay = 2.5f;
  static void Describe(Type<AssetViewerManager>& type);

  const std::string& CurrentNamespace() const { return _currentNamespace; }
  void SetCurrentNamespace(const std::string& name);  // looks for the model at once
  bool ValidUrl() const { return _validUrl; }         // something is published under this name
  Ref<Object> AssetInstance() const { return _assetInstance; }
  Ref<Object> ActiveLightRig() const { return _activeLightRig; }

  // --- around the model; null for an empty entry
  Ref<CubeTexture> CurrentSkybox() const { return skyboxes.at(_currentSkyboxId); }
  Ref<Object> CurrentLightRig() const { return lightRigs.at(_currentLightRigId); }
  void ToggleSkybox();
  void ToggleLightRig();
  void ApplySkybox();
  void ApplyLightRig();

  Ref<Object> SpawnAndCenterPrefab(const Object& prefab);
  void ResetAssetTransform();

  void OnFirstFrame() override;
  void OnFrame() override;

 private:
  Routine PollAssetVersion();
  Routine LoadAsset(int32_t version);
  void Show(std::unique_ptr<Bundle> bundle, int32_t version);
  std::string AddressOfBundle() const;
  std::string AddressOfVersion() const;

  Ref<Camera> mainCamera;
  Ref<Material> cubemapMaterial;
  std::vector<Ref<CubeTexture>> skyboxes;
  std::vector<Ref<Object>> lightRigs;

  std::unique_ptr<Bundle> _previousAssetBundle;
  std::unique_ptr<Material> _skyMaterial;
  int32_t _currentSkyboxId = 1, _currentLightRigId = 1;
  int32_t _currentAssetVersion = -1;
  RoutineHandle _polling;
  float _pollVersionTicker = 0;
  std::string _baseUrl, _currentNamespace;
  Vec3 _assetInitialPosition = Vec3(0);
  bool _validUrl = false;
  Ref<Object> _assetInstance, _activeLightRig;
};
