#include "game/analytics/AnalyticsManager.h"

#include "game/app/Managed.h"

static const Managed<AnalyticsManager> managed({.madeAnew = true});

Ref<AnalyticsManager> OstrelApp::GetAnalyticsManager() const {
  return managed.Find(*this);
}
