#pragma once

#include "engine/base/Tracked.h"
#include "game/data/config/BadgeDefinition.h"
#include "game/ui/kit/badges/BadgeContexts.h"

class BadgeBehaviour;
class BadgeWrapper;

// Keeps the counters on buttons and cards up to date. What each of them counts, when it shows and how it is
// written, the global configuration says.
class BadgeManager final : public Tracked {
 public:
  BadgeManager();
  ~BadgeManager() override;

  // Definitions that come later, from the server, hold from the next set-up on.
  void Setup(const Json::OrderedMap<BadgeDefinition>& definitions);
  void Teardown();

  std::shared_ptr<const BadgeDefinition> GetBadgeDefinition(std::string_view id) const;  // may be null

  // The badge shows its value when this returns. One that is active already only takes the new context; one
  // without a definition hides.
  void ActivateBadge(BadgeBehaviour& behaviour, const BadgeContext& context);
  void RefreshBadge(BadgeBehaviour& behaviour, const BadgeContext& context);
  void DeactivateBadge(BadgeBehaviour& behaviour);

  static std::string GetBadgeStringForCount(int32_t value, const BadgeDefinition& definition);

 private:
  std::map<std::string, std::shared_ptr<const BadgeDefinition>, std::less<>> _badgeDefinitions;
  std::unordered_map<Ref<BadgeBehaviour>, std::unique_ptr<BadgeWrapper>> _activeBadges;
};
