#pragma once

#include "game/cellar/DataLoader.h"

// Finds the quality class of the device, with the rules in the game's data.
class AndroidQualitySettings {
 public:
  static constexpr const char* TRACKING_PLAYER_PREF_STRING = "AndroidQualitySettings::TrackingCall";

  // If the file cannot be used, this logs an error and keeps the class that was found before. It always calls
  // back.
  static void ReloadData(const DataLoader& load, Action<> onLoadCallback);

 private:
  static void OnQualitySettingsFileLoaded(const DataFile& file);
  static void TrackingCallback(const std::string& description);  // once per installation
};
