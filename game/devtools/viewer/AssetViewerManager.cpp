#include "game/devtools/viewer/AssetViewerManager.h"

#include "engine/base/Clock.h"
#include "engine/content/Resources.h"
#include "engine/drawing/Light.h"
#include "engine/drawing/Renderer.h"
#include "engine/objects/Layout.h"
#include "engine/web/BundleFetch.h"
#include "game/cellar/FileUtils.h"
#include "game/cellar/LoggingManager.h"
#include "game/cellar/OptionsManager.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "json/Parser.h"

namespace {

const Json::Registered<AssetViewerManager> registered;

OptionsManager& Options() {
  return App().GetOptionsManager();
}

int32_t IndexWithin(int32_t index, size_t count) {
  return count > 0 ? std::max(index, 0) % static_cast<int32_t>(count) : 0;
}

std::optional<int32_t> VersionIn(const std::string& file) {
  try {
    return Json::Parser::Parse(file)["version"].AsInt();
  } catch (const Json::ParseException&) {
    return std::nullopt;  // perhaps it is just being written
  }
}

// The layout at the top of the bundle. Layouts in folders below are its parts and other looks.
Ref<Template> MainAssetOf(const Bundle& bundle) {
  constexpr std::string_view layout = ".layout.json";
  std::string main;
  for (const std::string& name : bundle.Names()) {
    if (name.ends_with(layout) &&
        (main.empty() || std::ranges::count(name, '/') < std::ranges::count(main, '/')))
      main = name;
  }
  if (main.empty()) return nullptr;
  return As<Template>(
      Resources::LoadFrom(bundle, main.substr(0, main.size() - layout.size()), typeid(Template)));
}

}  // namespace

void AssetViewerManager::Describe(Type<AssetViewerManager>& type) {
  type.Base<Component>();
  JSON_FIELDS(AssetViewerManager, mainCamera, cubemapMaterial, skyboxes, lightRigs);
}

void AssetViewerManager::OnFirstFrame() {
  const GlobalConfigManager& config = App().GetGlobalConfig();
  SetCurrentNamespace(Options().GetStringSlow(namespacePlayerPrefKey, config.assetViewerUploadNamespace));
  _currentSkyboxId = IndexWithin(Options().GetIntSlow(skyboxPlayerPrefKey, 1), skyboxes.size());
  ApplySkybox();
  _currentLightRigId = IndexWithin(Options().GetIntSlow(lightRigPlayerPrefKey, 1), lightRigs.size());
  ApplyLightRig();
}

// --- the published model

std::string AssetViewerManager::AddressOfBundle() const {
  return FileUtils::MakeFilePath({_baseUrl, assetViewerFilename});
}

// Each name has its own versions, so the same number can mean another model there.
void AssetViewerManager::SetCurrentNamespace(const std::string& name) {
  if (name == _currentNamespace) return;
  _currentNamespace = name;
  _currentAssetVersion = -1;
  Options().SetStringSlow(namespacePlayerPrefKey, name);
  _baseUrl =
      FileUtils::MakeFilePath({App().GetGlobalConfig().assetViewerDownloadBaseURL, WebRequest::Escape(name)});
  _polling.Stop();
  _polling = Start(PollAssetVersion());
}

void AssetViewerManager::OnFrame() {
  if (_polling.Running() || _currentNamespace.empty()) return;
  _pollVersionTicker += Clock::FrameTime();
  if (_pollVersionTicker <= pollVersionDelay) return;
  _pollVersionTicker = 0;
  _polling = Start(PollAssetVersion());
}

// The time in the address prevents answers from a cache.
std::string AssetViewerManager::AddressOfVersion() const {
  return AddressOfBundle() + ".txt?t=" + std::to_string(Clock::UtcMilliseconds() * 10'000);
}

Routine AssetViewerManager::PollAssetVersion() {
  WebRequest request(AddressOfVersion());
  LoggingManager::Log("Checking config at URL: " + request.Url());
  request.Send();
  while (!request.Done()) co_await NextFrame();
  const std::optional<int32_t> available = request.Error().empty() ? VersionIn(request.Body()) : std::nullopt;
  _validUrl = available.has_value();
  if (!available) {
    LoggingManager::Log("AssetViewer cannot find an asset json at the specified namespace " +
                        _currentNamespace);
  } else {
    LoggingManager::Log("Version compare: " + std::to_string(*available) +
                        " (available) : " + std::to_string(_currentAssetVersion) + " (current)");
    if (*available != _currentAssetVersion) co_await LoadAsset(*available);
  }
}

// Forgets the cached bundle first: the cache uses the file's name, which all models share. If loading fails,
// the next check tries again.
Routine AssetViewerManager::LoadAsset(int32_t version) {
  BundleStore::Forget(AddressOfBundle(), version);
  BundleFetch fetch(AddressOfBundle(), version);
  while (!fetch.Done()) co_await NextFrame();
  if (!fetch.Error().empty()) {
    LoggingManager::LogWarning("WWW asset download had an error: " + fetch.Error());
  } else {
    Show(fetch.TakeBundle(), version);
  }
}

void AssetViewerManager::Show(std::unique_ptr<Bundle> bundle, int32_t version) {
  const Ref<Template> prefab = MainAssetOf(*bundle);
  if (!prefab) return LoggingManager::LogWarning("Prefab extracted from assetviewer assetbundle was null");
  const Quat rotation = _assetInstance ? _assetInstance->LocalRotation() : Quat(1, 0, 0, 0);
  Object::Destroy(_assetInstance);
  _assetInstance = SpawnAndCenterPrefab(prefab->Root());
  _assetInstance->SetLocalRotation(rotation);
  _currentAssetVersion = version;
  _previousAssetBundle = std::move(bundle);  // frees the one before, with everything loaded from it
}

// --- the model

Ref<Object> AssetViewerManager::SpawnAndCenterPrefab(const Object& prefab) {
  const Ref<Object> instance = Object::Copy(prefab, Vec3(0), Quat(1, 0, 0, 0));
  Bounds box = Bounds::Around(Vec3(0), Vec3(0));
  const auto grow = [&](const Ref<Mesh>& mesh, const Object& object) {
    if (!mesh) return;
    box.Grow(
        Bounds::Around(mesh->LocalBounds().Center() + object.LocalPosition(), mesh->LocalBounds().Size()));
  };
  for (const Ref<MeshRenderer>& still : instance->GetAllInTree<MeshRenderer>())
    grow(still->SharedMesh(), still->Owner());
  for (const Ref<SkinnedRenderer>& moved : instance->GetAllInTree<SkinnedRenderer>())
    grow(moved->mesh, moved->Owner());
  _assetInitialPosition = -box.Center();
  instance->SetPosition(_assetInitialPosition);
  return instance;
}

void AssetViewerManager::ResetAssetTransform() {
  if (!_assetInstance) return;
  _assetInstance->SetLocalPosition(_assetInitialPosition);
  _assetInstance->SetLocalRotation(Quat(1, 0, 0, 0));
}

// --- the surroundings

void AssetViewerManager::ToggleSkybox() {
  _currentSkyboxId = IndexWithin(_currentSkyboxId + 1, skyboxes.size());
  ApplySkybox();
}

void AssetViewerManager::ToggleLightRig() {
  _currentLightRigId = IndexWithin(_currentLightRigId + 1, lightRigs.size());
  ApplyLightRig();
}

void AssetViewerManager::ApplySkybox() {
  Options().SetIntSlow(skyboxPlayerPrefKey, _currentSkyboxId);
  const Ref<Atmosphere> air = mainCamera->Owner().Get<Atmosphere>();
  air->sky = nullptr;
  _skyMaterial.reset();
  if (!CurrentSkybox()) return;
  _skyMaterial = std::make_unique<Material>(*cubemapMaterial);
  _skyMaterial->SetTexture("_Tex", CurrentSkybox());
  air->sky = _skyMaterial.get();
}

void AssetViewerManager::ApplyLightRig() {
  Options().SetIntSlow(lightRigPlayerPrefKey, _currentLightRigId);
  const Quat rotation = _activeLightRig ? _activeLightRig->LocalRotation() : Quat(1, 0, 0, 0);
  Object::Destroy(_activeLightRig);
  _activeLightRig = CurrentLightRig() ? Object::Copy(*CurrentLightRig(), Vec3(0), rotation) : nullptr;
}
