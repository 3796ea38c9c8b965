#pragma once

#include "engine/base/Tracked.h"
#include "game/analytics/IUserAcquisitionProvider.h"

// Sends the player's milestones to the attribution service, and then to the social network. The start and the
// end of the tutorial are sent only once.
class UserAcquisitionManager final : public Tracked, public IUserAcquisitionProvider {
 public:
  UserAcquisitionManager(const std::string& adjustId, const std::string& facebookAppId, bool testMode);
  void Teardown() { _providers.clear(); }

  void OnApplicationPause(bool pause) override;
  void TrackAppEvent(const std::string& eventName, float valueToSum, const Json::Value& parameters) override;
  void TrackAppLaunch() override;
  void TrackTutorialComplete() override;
  void TrackTutorialStart() override;
  void TrackPurchase(double amount, const std::string& currency, const Json::Value& parameters) override;
  void TrackRegistrationMethod(const std::string& registrationMethod) override;
  void TrackInvalidPurchase(const std::string& identifier) override;

 private:
  static void OnFacebookInitComplete();

  std::vector<std::unique_ptr<IUserAcquisitionProvider>> _providers;
  bool _hasTutorialStarted = false, _hasTutorialEnded = false;
};
