#pragma once

#include "engine/device/Device.h"

// How the services identify this device and its player. The client, NetworkManager and the application all
// read and change this.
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
  std::string UUID;         // logs this device in
  std::string InitialUUID;  // the first one that this device had
};
