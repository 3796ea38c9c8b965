#pragma once

#include "engine/drawing/Animator.h"
#include "game/assets/AssetHandle.h"

class AssetManager;
struct DynamicAnimationManifestEntry;

// Loads the clips that a figure's manifest names for some states, and for those that may follow them, and
// puts them into its controller. They stay until the end of the next battle.
class DynamicAnimationLoader final : public Tracked {
 public:
  void Setup(Component& host, AssetManager& assetManager);
  void Teardown();

  // Calls back when every clip that could be loaded is in place; at once if there is nothing to do.
  void LoadAnimationStates(const std::vector<std::string>& states, const Ref<Animator>& animator,
                           Action<> onComplete = {});
  void LoadAnimationState(const std::string& state, const Ref<Animator>& animator, Action<> onComplete = {}) {
    LoadAnimationStates({state}, animator, std::move(onComplete));
  }
  void ReleaseAndReset();

 private:
  using Entries = std::vector<DynamicAnimationManifestEntry>;
  Routine LoadAndAssign(Entries entries, Ref<AnimatorController> controller, Action<> onComplete);
  void OnClipLoaded(const std::string& name, const AssetHandle<Clip>& handle);

  Ref<Component> _host;
  AssetManager* _assetManager = nullptr;
  std::vector<Ref<AnimatorController>> _controllers;  // the ones that this has changed
  std::map<std::string, AssetHandle<Clip>> _loadedAnimations;
};
