#include "game/data/config/KnownIds.h"

namespace {

Ref<const KnownIds> current;

}  // namespace

void KnownIds::Describe(Type<KnownIds>& type) {
  JSON_FIELDS(KnownIds, firstLearner, storyHero, storyMission, firstBattle, secondBattle, lastStanding,
              consentMission, allDailiesMission, firstPurchase, weeklyTournament);
}

const KnownIds& KnownIds::Current() {
  static const KnownIds defaults;
  return current ? *current : defaults;
}

void KnownIds::Use(const KnownIds& ids) {
  current = &ids;
}
