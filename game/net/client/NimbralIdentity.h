#pragma once

#include "engine/device/Device.h"

// Who this device and its player are to the services. The client, the gateway and the application all read
// and write it.
struct NimbralIdentity {
  std::string OSType = std::string(Device::Platform());
  std::string DeviceModel = Device::Model();
  std::string DeviceName = Device::Name().empty() ? Device::Model() : Device::Name();

  std::string GameId;
  std::string AccountId;
  std::string AuthToken;
  std::string CasToken;
  std::string DeviceToken;  // for push notifications
  std::string AnalyticsID;
  std::string UUID;         // what logs this device in
  std::string InitialUUID;  // the first one that it ever had
};
