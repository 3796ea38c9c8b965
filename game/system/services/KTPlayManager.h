#pragma once

#include "engine/services/Community.h"
#include "game/cellar/DataLoader.h"
#include "game/cellar/Event.h"
#include "json/OrderedMap.h"

// The community's window inside the game. It is available only if the configuration contains keys.
class KTPlayManager final : public Tracked {
 public:
  static constexpr EventName<bool> LoggedInStatusChanged{"KTPLAY_LOGGEDIN_STATUS_CHANGED"};
  static constexpr EventName<bool> VisibilityChanged{"KTPLAY_VISIBILITY_CHANGED"};
  static constexpr EventName<bool> SdkAvailabilityChanged{"KTPLAY_SDK_AVAILABILITY_CHANGED"};
  static constexpr EventName<> MessageReceived{"KTPLAY_MESSAGE_RECEIVED"};
  static constexpr EventName<std::string> DeeplinkRequested{"KTPLAY_DEEPLINK_REQUESTED"};

  void Setup();
  void ReloadData(const DataLoader& load);  // loads only once

  bool KTPlayAvailable() const;
  void Login(const std::string& accountId, const std::string& userName);
  void ShowKTPlayWindow(const std::string& source);
  void HideKTPlayWindow() { Community::Dismiss(); }
  int32_t GetKTPlayMessageCount() const { return _pendingMessagesCount; }

 private:
  struct AppConfig {
    std::string key, secret;
  };

  void OnFileLoaded(const DataFile& file);
  void ReadConfig(const Json::Value& config);
  void InitializeKTPlay();
  void OnLoggedIn(const Community::User* user, const Community::Failure& failure,
                  const std::string& accountId, const std::string& userName);
  void SetNickname(const std::string& nickName);
  void OnActivity(bool isNew);
  void OnSound(bool starts);
  void OnWindow(bool visible);
  void HandleDeeplink(const std::string& deeplinkID);

  bool _previousMusicEnabled = true, _previousSoundEnabled = true;
  int32_t _pendingMessagesCount = 0;  // 0 or 1
  bool _configDataLoaded = false, _isLoading = false, _ktPlayEnabled = false, _hasKeys = false;
  bool _showMessagePopup = false;
  std::string _accessSource;
  int32_t _availableAtLevel = 1;
  std::string _defaultLanguage = "en-US";
  Json::OrderedMap<std::string> _deeplinkMappings;
  Json::OrderedMap<AppConfig> _languageToApp;
};
