#include "game/combat/view/animation/DynamicAnimationManifest.h"

#include "engine/objects/DescribedAsset.h"

static const DescribedAsset::Loader<DynamicAnimationManifest> loader(".clips.json");
static const Json::Registered<DynamicAnimationComponent> registered;

void DynamicAnimationManifestEntry::Describe(Type<DynamicAnimationManifestEntry>& type) {
  JSON_FIELDS(DynamicAnimationManifestEntry, state, sourceAnimation, targetAnimation, transitionStates);
}

void DynamicAnimationManifest::Describe(Type<DynamicAnimationManifest>& type) {
  JSON_FIELDS(DynamicAnimationManifest, sourceController, targetOverride, animations);
}

void DynamicAnimationComponent::Describe(Type<DynamicAnimationComponent>& type) {
  type.Base<Component>();
  JSON_FIELDS(DynamicAnimationComponent, manifest);
}

const DynamicAnimationManifestEntry* DynamicAnimationManifest::GetState(std::string_view state) const {
  const auto found = std::ranges::find(animations, state, &DynamicAnimationManifestEntry::state);
  return found == animations.end() ? nullptr : &*found;
}

void DynamicAnimationManifest::SetState(const std::string& state, const std::string& source,
                                        const std::string& target,
                                        const std::vector<std::string>& transitions) {
  auto entry = std::ranges::find(animations, state, &DynamicAnimationManifestEntry::state);
  if (entry == animations.end()) entry = animations.insert(entry, {state});
  entry->sourceAnimation = source;
  entry->targetAnimation.assign(target);
  entry->transitionStates.insert(entry->transitionStates.end(), transitions.begin(), transitions.end());
}
