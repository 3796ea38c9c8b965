#pragma once

#include "engine/base/Tracked.h"
#include "game/data/config/BadgeDefinition.h"
#include "game/ui/kit/badges/BadgeContexts.h"

class BadgeBehaviour;
class BadgeWrapper;

// Keeps the counters on buttons and cards up to date. The global configuration says what each of them counts,
// when it is shown and how it is written.
class BadgeManager final : public Tracked {
 public:
  BadgeManager();
  ~BadgeManager() override;

  // Definitions that arrive later from the server take effect at the next set-up.
  void Setup(const Json::OrderedMap<BadgeDefinition>& definitions);
  void Teardown();

  std::shared_ptr<const BadgeDefinition> GetBadgeDefinition(std::string_view id) const;  // may be null

  // Shows the badge with its value. If the badge is active already, this only sets its new context. A badge
  // without a definition is hidden.
  void ActivateBadge(BadgeBehaviour& behaviour, const BadgeContext& context);
  void RefreshBadge(BadgeBehaviour& behaviour, const BadgeContext& context);
  void DeactivateBadge(BadgeBehaviour& behaviour);

  static std::string GetBadgeStringForCount(int32_t value, const BadgeDefinition& definition);

 private:
  std::map<std::string, std::shared_ptr<const BadgeDefinition>, std::less<>> _badgeDefinitions;
  std::unordered_map<Ref<BadgeBehaviour>, std::unique_ptr<BadgeWrapper>> _activeBadges;
};
