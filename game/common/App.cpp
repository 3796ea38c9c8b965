#include "game/common/App.h"

#include "game/cellar/TimeHelpers.h"
#include "game/common/OstrelApp.h"

OstrelApp& App() {
  return *OstrelApp::Instance();
}

std::string T(const std::string& id, const LocalizationManager::Values& values) {
  return App().GetLocalizationManager().T(id, values);
}

std::string DurationText(int64_t seconds) {
  return TimeHelpers::FormatTimeRemaining(App().GetLocalizationManager(), seconds);
}
