#pragma once

#include "json/Value.h"

// One service that wants to know how far the players get whom it has brought. Parameters are objects of
// texts.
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
