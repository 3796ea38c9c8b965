#pragma once

#include "json/Value.h"

// A service that brings players to the game, and wants to know how far they get. Parameters are objects whose
// values are strings.
class IUserAcquisitionProvider {
 public:
  virtual ~IUserAcquisitionProvider() = default;
  virtual void OnApplicationPause(bool pause) = 0;
  virtual void TrackAppEvent(const std::string& eventName, float valueToSum,
                             const Json::Value& parameters) = 0;
  virtual void TrackAppLaunch() = 0;
  virtual void TrackTutorialComplete() = 0;
  virtual void TrackTutorialStart() = 0;
  virtual void TrackPurchase(double amount, const std::string& currency, const Json::Value& parameters) = 0;
  virtual void TrackRegistrationMethod(const std::string& registrationMethod) = 0;
  virtual void TrackInvalidPurchase(const std::string& identifier) = 0;
};
