#include "game/combat/view/animation/DynamicAnimationLoader.h"

#include "game/assets/AssetManager.h"
#include "game/cellar/LoggingManager.h"
#include "game/combat/view/animation/DynamicAnimationManifest.h"
#include "game/common/Managed.h"

namespace {

const Managed<DynamicAnimationLoader> managed(
    {.setUp = [](DynamicAnimationLoader& loader,
                 OstrelApp& app) { loader.Setup(app.CoroutineRunner(), app.GetAssetManager()); },
     .tearDown = &DynamicAnimationLoader::Teardown});

// The entries for these states, and for all that can follow them, whose clips are not in place yet.
std::vector<DynamicAnimationManifestEntry> EntriesToAssign(std::vector<std::string> states,
                                                           const DynamicAnimationManifest& manifest,
                                                           const AnimatorController& controller) {
  std::vector<DynamicAnimationManifestEntry> entries;
  std::unordered_set<std::string> handled;
  for (size_t i = 0; i < states.size(); ++i) {
    const DynamicAnimationManifestEntry* entry = manifest.GetState(states[i]);
    if (!entry || !handled.insert(states[i]).second) continue;
    states.insert(states.end(), entry->transitionStates.begin(), entry->transitionStates.end());
    const Ref<Clip> clip = controller.ClipAt(entry->sourceAnimation);
    if (!controller.HasPlace(entry->sourceAnimation)) {
      LoggingManager::LogError("Could not find key " + entry->sourceAnimation + " in override controller " +
                               controller.Name());
    } else if (!clip || clip->Name() != entry->targetAnimation) {
      entries.push_back(*entry);
    }
  }
  return entries;
}

}  // namespace

DynamicAnimationLoader& OstrelApp::GetDynamicAnimationLoader() const {
  return managed.Of(*this);
}

void DynamicAnimationLoader::Setup(Component& host, AssetManager& assetManager) {
  _host = &host;
  _assetManager = &assetManager;
}

void DynamicAnimationLoader::Teardown() {
  ReleaseAndReset();
  _assetManager = nullptr;
}

void DynamicAnimationLoader::LoadAnimationStates(const std::vector<std::string>& states,
                                                 const Ref<Animator>& animator, Action<> onComplete) {
  const Ref<AnimatorController> controller = animator ? animator->controller : nullptr;
  const Ref<DynamicAnimationComponent> lazy =
      animator ? animator->Owner().Get<DynamicAnimationComponent>() : nullptr;
  if (!_assetManager || !controller || !controller->IsOverride() || !lazy || !lazy->manifest)
    return onComplete();
  Entries entries = EntriesToAssign(states, *lazy->manifest, *controller);
  if (entries.empty()) return onComplete();
  _host->Start(LoadAndAssign(std::move(entries), controller, std::move(onComplete)), this);
}

Routine DynamicAnimationLoader::LoadAndAssign(Entries entries, Ref<AnimatorController> controller,
                                              Action<> onComplete) {
  const auto awaited = std::make_shared<int32_t>(0);
  for (const DynamicAnimationManifestEntry& entry : entries) {
    const std::string name = entry.targetAnimation;
    if (_loadedAnimations.contains(name)) continue;
    LoggingManager::Log("Loading entry " + name);
    ++*awaited;
    const auto loaded = [this, name, awaited](const AssetHandle<Clip>& handle) {
      --*awaited;
      OnClipLoaded(name, handle);
    };
    _assetManager->LoadAssetAsync<Clip>(name, {this, loaded});
  }
  while (*awaited > 0) co_await NextFrame();

  for (const DynamicAnimationManifestEntry& entry : entries) {
    const auto clip = _loadedAnimations.find(entry.targetAnimation);
    if (controller && clip != _loadedAnimations.end())
      controller->Replace(entry.sourceAnimation, clip->second.Asset());
  }
  if (!std::ranges::count(_controllers, controller)) _controllers.push_back(controller);
  co_await NextFrame();  // the animator uses the clips from its next frame on
  onComplete();
}

void DynamicAnimationLoader::OnClipLoaded(const std::string& name, const AssetHandle<Clip>& handle) {
  if (!handle.IsLoaded())
    return LoggingManager::LogWarning("Dynamic Animation Loader: Failed to load " + name + ", " +
                                      handle.AssetPath());
  LoggingManager::Log("Dynamic Animation Loader: Loaded " + name);
  _loadedAnimations[name] = handle;
}

void DynamicAnimationLoader::ReleaseAndReset() {
  for (const Ref<AnimatorController>& controller : std::exchange(_controllers, {})) {
    if (!controller) continue;
    for (const auto& [place, first] : controller->Clips()) controller->Replace(place, nullptr);
  }
  _loadedAnimations.clear();
}
