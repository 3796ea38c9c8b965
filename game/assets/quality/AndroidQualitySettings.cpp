#include "game/assets/quality/AndroidQualitySettings.h"

#include "engine/device/Preferences.h"
#include "game/assets/quality/QualityDetection.h"
#include "game/cellar/LoggingManager.h"
#include "game/cellar/Statistics.h"
#include "json/Parser.h"

void AndroidQualitySettings::ReloadData(const DataLoader& load, Action<> onLoadCallback) {
  load(QualityDefines::AndroidQualitySettingsFile, [onLoadCallback](const DataFile& file) {
    OnQualitySettingsFileLoaded(file);
    onLoadCallback();
  });
}

void AndroidQualitySettings::OnQualitySettingsFileLoaded(const DataFile& file) {
  static const Action<const std::string&> tracking(&TrackingCallback);
  QualityDetection::TrackingCallback.Remove(tracking);
  QualityDetection::TrackingCallback.Add(tracking);
  try {
    QualityDetection::CacheQualitySettingFromDataBundle(Json::Parser::Parse(file.asset->Text()));
  } catch (const std::exception& exception) {
    LoggingManager::LogError("Unable to load android quality settings file: " +
                             std::string(exception.what()));
  }
}

void AndroidQualitySettings::TrackingCallback(const std::string& description) {
  if (Preferences::Has(TRACKING_PLAYER_PREF_STRING)) return;
  Preferences::SetInt(TRACKING_PLAYER_PREF_STRING, 1);
  Statistics::Current().QualityDetected(description);
}
