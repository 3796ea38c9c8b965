#pragma once

#include "engine/base/Action.h"
#include "game/analytics/IUserAcquisitionProvider.h"

// Sends milestones to the social network as app events. Those that come before it is ready are lost.
class UAProviderFacebook final : public IUserAcquisitionProvider {
 public:
  UAProviderFacebook(std::string facebookAppId, Action<> onInitCompleted)
      : _facebookAppId(std::move(facebookAppId)), _onInitCompleted(std::move(onInitCompleted)) {}

  void OnApplicationPause(bool pause) override;
  void TrackAppEvent(const std::string& eventName, float valueToSum, const Json::Value& parameters) override;
  void TrackAppLaunch() override;
  void TrackTutorialComplete() override;
  void TrackTutorialStart() override;
  void TrackPurchase(double amount, const std::string& currency, const Json::Value& parameters) override;
  void TrackRegistrationMethod(const std::string& registrationMethod) override;
  void TrackInvalidPurchase(const std::string& identifier) override;

 private:
  const std::string _facebookAppId;
  const Action<> _onInitCompleted;
};
