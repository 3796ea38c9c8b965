#pragma once

#include "game/cellar/DataLoader.h"

// Has the device sorted into its class by the rules that come with the game's data.
class AndroidQualitySettings {
 public:
  static constexpr const char* TRACKING_PLAYER_PREF_STRING = "AndroidQualitySettings::TrackingCall";

  // A file that cannot be used is an error in the log, and the class found earlier stays. Calls back in every
  // case.
  static void ReloadData(const DataLoader& load, Action<> onLoadCallback);

 private:
  static void OnQualitySettingsFileLoaded(const DataFile& file);
  static void TrackingCallback(const std::string& description);  // once for an installation
};
