#include "game/analytics/UserAcquisitionManager.h"

#include "game/analytics/UAProviderAdjust.h"
#include "game/analytics/UAProviderFacebook.h"
#include "game/cellar/LoggingManager.h"
#include "game/common/Managed.h"
#include "game/data/config/GlobalConfigManager.h"

namespace {

std::unique_ptr<UserAcquisitionManager> Make(OstrelApp& app) {
  const GlobalConfigManager& config = app.GetGlobalConfig();
  return std::make_unique<UserAcquisitionManager>(config.adjustId, config.facebookAppId,
                                                  config.adjustTestMode);
}

// The services count the launch as the first return to the foreground.
void Launch(UserAcquisitionManager& manager) {
  manager.OnApplicationPause(false);
}

const Managed<UserAcquisitionManager> acquisition(
    {.madeAnew = true, .make = Make, .setUp = Launch, .tearDown = &UserAcquisitionManager::Teardown});

}  // namespace

Ref<UserAcquisitionManager> OstrelApp::GetUserAcquisitionManager() const {
  return acquisition.Find(*this);
}

UserAcquisitionManager::UserAcquisitionManager(const std::string& adjustId, const std::string& facebookAppId,
                                               bool testMode) {
  _providers.push_back(std::make_unique<UAProviderAdjust>(adjustId, testMode));
  _providers.push_back(std::make_unique<UAProviderFacebook>(facebookAppId, &OnFacebookInitComplete));
}

void UserAcquisitionManager::OnFacebookInitComplete() {
  LoggingManager::Log("The social network is initialised");
}

void UserAcquisitionManager::OnApplicationPause(bool pause) {
  for (const auto& provider : _providers) provider->OnApplicationPause(pause);
}

void UserAcquisitionManager::TrackAppEvent(const std::string& eventName, float valueToSum,
                                           const Json::Value& parameters) {
  for (const auto& provider : _providers) provider->TrackAppEvent(eventName, valueToSum, parameters);
}

void UserAcquisitionManager::TrackAppLaunch() {
  for (const auto& provider : _providers) provider->TrackAppLaunch();
}

void UserAcquisitionManager::TrackTutorialComplete() {
  if (std::exchange(_hasTutorialEnded, true)) return;
  for (const auto& provider : _providers) provider->TrackTutorialComplete();
}

void UserAcquisitionManager::TrackTutorialStart() {
  if (std::exchange(_hasTutorialStarted, true)) return;
  for (const auto& provider : _providers) provider->TrackTutorialStart();
}

void UserAcquisitionManager::TrackPurchase(double amount, const std::string& currency,
                                           const Json::Value& parameters) {
  for (const auto& provider : _providers) provider->TrackPurchase(amount, currency, parameters);
}

void UserAcquisitionManager::TrackRegistrationMethod(const std::string& registrationMethod) {
  for (const auto& provider : _providers) provider->TrackRegistrationMethod(registrationMethod);
}

void UserAcquisitionManager::TrackInvalidPurchase(const std::string& identifier) {
  for (const auto& provider : _providers) provider->TrackInvalidPurchase(identifier);
}
