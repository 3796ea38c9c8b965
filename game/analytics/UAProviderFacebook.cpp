#include "game/analytics/UAProviderFacebook.h"

#include "engine/services/SocialNetwork.h"
#include "game/cellar/LoggingManager.h"

namespace {

bool IsReadyFor(const std::string& operation) {
  if (SocialNetwork::IsInitialized()) return true;
  LoggingManager::Log("UAProviderFacebook: the social network was not initialised when " + operation +
                      " was called");
  return false;
}

}  // namespace

void UAProviderFacebook::OnApplicationPause(bool pause) {
  if (pause) return;
  if (SocialNetwork::IsInitialized()) return SocialNetwork::ActivateApp();
  SocialNetwork::Initialize(_facebookAppId, "en_US", _onInitCompleted);
}

void UAProviderFacebook::TrackAppEvent(const std::string& eventName, float valueToSum,
                                       const Json::Value& parameters) {
  if (IsReadyFor("TrackAppEvent")) SocialNetwork::LogAppEvent(eventName, valueToSum, parameters);
}

void UAProviderFacebook::TrackAppLaunch() {
  if (IsReadyFor("TrackAppLaunch")) SocialNetwork::ActivateApp();
}

void UAProviderFacebook::TrackTutorialComplete() {
  if (IsReadyFor("TrackTutorialComplete")) SocialNetwork::LogAppEvent("fb_mobile_tutorial_completion");
}

void UAProviderFacebook::TrackTutorialStart() {
  if (IsReadyFor("TrackTutorialStart")) SocialNetwork::LogAppEvent("fb_mobile_tutorial_start");
}

void UAProviderFacebook::TrackPurchase(double amount, const std::string& currency,
                                       const Json::Value& parameters) {
  if (IsReadyFor("TrackPurchase")) SocialNetwork::LogPurchase(amount, currency, parameters);
}

void UAProviderFacebook::TrackRegistrationMethod(const std::string& registrationMethod) {
  if (!IsReadyFor("TrackRegistrationMethod")) return;
  SocialNetwork::LogAppEvent("fb_mobile_complete_registration", std::nullopt,
                             Json::Value::Object({{"fb_registration_method", registrationMethod}}));
}

void UAProviderFacebook::TrackInvalidPurchase(const std::string&) {
  if (IsReadyFor("TrackInvalidPurchase")) SocialNetwork::LogAppEvent("fb_mobile_invalid_purchase");
}
