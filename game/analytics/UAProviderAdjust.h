#pragma once

#include "game/analytics/IUserAcquisitionProvider.h"

// Sends milestones to the attribution service, as its tokens.
class UAProviderAdjust final : public IUserAcquisitionProvider {
 public:
  // The first object of this class also starts the service.
  UAProviderAdjust(const std::string& adjustID, bool testMode);

  void OnApplicationPause(bool pause) override;
  void TrackAppEvent(const std::string& eventName, float valueToSum, const Json::Value& parameters) override;
  void TrackAppLaunch() override;
  void TrackTutorialComplete() override;
  void TrackTutorialStart() override;
  void TrackPurchase(double amount, const std::string& currency, const Json::Value& parameters) override;
  void TrackRegistrationMethod(const std::string& registrationMethod) override;
  void TrackInvalidPurchase(const std::string& identifier) override;
};
