#include "game/ui/kit/badges/BadgeManager.h"

#include "engine/base/Bin.h"
#include "game/common/App.h"
#include "game/common/Managed.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/ui/kit/badges/BadgeBehaviour.h"
#include "game/ui/kit/badges/BadgeWrapper.h"

static const Managed<BadgeManager> managed({.setUp =
                                                [](BadgeManager& badges, OstrelApp& app) {
                                                  badges.Setup(app.GetGlobalConfig().badgeDefinitions);
                                                },
                                            .tearDown = &BadgeManager::Teardown});

BadgeManager& OstrelApp::GetBadgeManager() const {
  return managed.Of(*this);
}

namespace {

void Show(const Ref<BadgeBehaviour>& badge, int32_t value, const BadgeDefinition& definition) {
  badge->SetValue(BadgeManager::GetBadgeStringForCount(value, definition));
  if (badge) badge->SetEnabled(BadgeInput::Clamp(value, definition.enabledRange) == value);
}

void Retire(std::unique_ptr<BadgeWrapper> wrapper) {
  wrapper->Teardown();
  Bin::Add(std::move(wrapper));
}

}  // namespace

BadgeManager::BadgeManager() = default;
BadgeManager::~BadgeManager() = default;

void BadgeManager::Setup(const Json::OrderedMap<BadgeDefinition>& definitions) {
  for (const auto& [name, definition] : definitions)
    _badgeDefinitions[name] = std::make_shared<BadgeDefinition>(definition);
}

void BadgeManager::Teardown() {
  _badgeDefinitions.clear();
  for (auto& [behaviour, wrapper] : std::exchange(_activeBadges, {})) Retire(std::move(wrapper));
}

std::shared_ptr<const BadgeDefinition> BadgeManager::GetBadgeDefinition(std::string_view id) const {
  const auto found = _badgeDefinitions.find(id);
  return found == _badgeDefinitions.end() ? nullptr : found->second;
}

void BadgeManager::ActivateBadge(BadgeBehaviour& behaviour, const BadgeContext& context) {
  const Ref<BadgeBehaviour> badge = &behaviour;
  if (_activeBadges.contains(badge)) return RefreshBadge(behaviour, context);
  const std::shared_ptr<const BadgeDefinition> definition = GetBadgeDefinition(behaviour.NodeName());
  if (!definition || !definition->enabled) return behaviour.SetEnabled(false);

  // A badge that was destroyed before it was ever switched on could not report that.
  std::erase_if(_activeBadges, [](const auto& active) { return !active.first; });
  const BadgeWrapper::OnChanged show(
      &behaviour, [badge, definition](BadgeWrapper& wrapper) { Show(badge, wrapper.Value(), *definition); });
  auto wrapper = std::make_unique<BadgeWrapper>(definition->inputs, context, show);
  _activeBadges[badge] = std::move(wrapper);
}

void BadgeManager::RefreshBadge(BadgeBehaviour& behaviour, const BadgeContext& context) {
  const auto active = _activeBadges.find(&behaviour);
  if (active != _activeBadges.end()) active->second->Refresh(context);
}

void BadgeManager::DeactivateBadge(BadgeBehaviour& behaviour) {
  if (auto active = _activeBadges.extract(&behaviour)) Retire(std::move(active.mapped()));
}

std::string BadgeManager::GetBadgeStringForCount(int32_t value, const BadgeDefinition& definition) {
  const BadgeDefinition::OutputFormat& format = definition.outputFormat;
  const int32_t shown = BadgeInput::Clamp(value, definition.outputValueRange);
  const std::string& textId = value < shown ? format.lowCap : value > shown ? format.highCap : format.inRange;
  return T(textId, {{"0", std::to_string(shown)}});
}
