#include "game/analytics/UAProviderAdjust.h"

#include "engine/services/Attribution.h"
#include "game/analytics/UAConstants.h"

UAProviderAdjust::UAProviderAdjust(const std::string& adjustID, bool testMode) {
  if (!Attribution::Started()) Attribution::Start({.appToken = adjustID, .sandbox = testMode});
}

void UAProviderAdjust::OnApplicationPause(bool pause) {
  if (!pause) TrackAppLaunch();
}

void UAProviderAdjust::TrackAppEvent(const std::string& eventName, float, const Json::Value& parameters) {
  Attribution::TrackEvent(eventName, parameters);
}

void UAProviderAdjust::TrackAppLaunch() {
  Attribution::TrackEvent(UAConstants::AdjustAppLaunch);
}

void UAProviderAdjust::TrackTutorialComplete() {
  Attribution::TrackEvent(UAConstants::AdjustTutorialComplete);
}

void UAProviderAdjust::TrackTutorialStart() {
  Attribution::TrackEvent(UAConstants::AdjustTutorialStart);
}

void UAProviderAdjust::TrackPurchase(double amount, const std::string& currency,
                                     const Json::Value& parameters) {
  Attribution::TrackEvent(UAConstants::AdjustPurchase, parameters, Attribution::Revenue{amount, currency});
}

void UAProviderAdjust::TrackRegistrationMethod(const std::string&) {
  Attribution::TrackEvent(UAConstants::AdjustRegistration);
}

void UAProviderAdjust::TrackInvalidPurchase(const std::string& identifier) {
  Attribution::TrackEvent(UAConstants::AdjustInvalidPurchase,
                          Json::Value::Object({{"identifier", identifier}}));
}
