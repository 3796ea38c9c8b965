#include "game/data/config/KnownIds.h"

#include "game/app/Managed.h"
#include "game/cellar/Fields.h"

static const Managed<KnownIds> managed;

void KnownIds::Describe(Type<KnownIds>& type) {
  JSON_FIELDS(KnownIds, firstLearner, storyHero, storyMission, firstBattle, secondBattle, lastStanding,
              consentMission, allDailiesMission, firstPurchase, weeklyTournament);
}

const KnownIds& KnownIds::Current() {
  static const KnownIds defaults;
  const Ref<OstrelApp> app = OstrelApp::Instance();
  return app ? managed.Of(*app) : defaults;
}

void KnownIds::Read(const OstrelApp& app, const Json::Value& ids) {
  ReadPresent(managed.Of(app), ids);
}
