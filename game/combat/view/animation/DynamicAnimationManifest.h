#pragma once

#include "engine/content/Asset.h"
#include "engine/objects/Object.h"
#include "game/cellar/Fields.h"

struct DynamicAnimationManifestEntry {
  std::string state;
  std::string sourceAnimation;                // the place in the controller whose clip the state plays
  AssetId targetAnimation;                    // the clip to put there
  std::vector<std::string> transitionStates;  // may follow, so they must be ready, too
  static void Describe(Type<DynamicAnimationManifestEntry>& type);
};

// The clips of a figure that are loaded only where a screen needs them ("NAME.clips.json").
class DynamicAnimationManifest final : public Asset {
 public:
  static void Describe(Type<DynamicAnimationManifest>& type);

  std::string sourceController, targetOverride;  // what the manifest was made for
  std::vector<DynamicAnimationManifestEntry> animations;

  const DynamicAnimationManifestEntry* GetState(std::string_view state) const;
  void SetState(const std::string& state, const std::string& source, const std::string& target,
                const std::vector<std::string>& transitions = {});  // added to the existing ones
  void Clear() { animations.clear(); }
};

// For use beside the animator of a figure that has such a manifest.
class DynamicAnimationComponent final : public Component {
 public:
  static void Describe(Type<DynamicAnimationComponent>& type);

  Ref<DynamicAnimationManifest> manifest;
};
