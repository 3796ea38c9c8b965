#include "game/store/StoreScreens.h"

#include "game/app/OstrelApp.h"

OstrelApp& StoreScreens::App() {
  return *OstrelApp::Instance();
}

std::string StoreScreens::T(const std::string& id, const LocalizationManager::Values& values) {
  return App().GetLocalizationManager().T(id, values);
}
