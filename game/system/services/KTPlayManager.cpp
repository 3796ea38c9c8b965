#include "game/system/services/KTPlayManager.h"

#include "engine/device/Device.h"
#include "game/analytics/TrackingManager.h"
#include "game/assets/audio/MusicManager.h"
#include "game/assets/audio/SoundManager.h"
#include "game/cellar/Files.h"
#include "game/common/App.h"
#include "game/common/Managed.h"
#include "game/data/config/ConfigFile.h"
#include "game/profile/Profile.h"
#include "json/Text.h"

static const Managed<KTPlayManager> managed({.setUp = &KTPlayManager::Setup,
                                             .loadData = &KTPlayManager::ReloadData});

KTPlayManager& OstrelApp::GetKTPlayManager() const {
  return managed.Of(*this);
}

namespace {

void Track(const std::string& what, const std::string& detail = "", const std::string& more = "") {
  TrackingManager::Current().TrackKTEvent("KTPLAY_EVENT", what, detail, more);
}

// Replaces "{0}" and "{1}" with the parts of the link that follow its type.
std::string Fill(std::string format, const std::vector<std::string>& parts) {
  for (size_t i = 1; i < parts.size(); ++i) {
    const std::string place = "{" + std::to_string(i - 1) + "}";
    if (const size_t at = format.find(place); at != format.npos)
      format.replace(at, place.size(), Json::EscapeUrl(parts[i]));
  }
  return format;
}

std::vector<std::string> PartsOf(std::string_view link) {
  std::vector<std::string> parts;
  for (size_t begin = 0; begin <= link.size();) {
    const size_t end = std::min(link.find(':', begin), link.size());
    parts.emplace_back(link.substr(begin, end - begin));
    begin = end + 1;
  }
  return parts;
}

}  // namespace

void KTPlayManager::Setup() {
  _pendingMessagesCount = 0;
  _deeplinkMappings.clear();
  _deeplinkMappings["wt"] = "vorsk://skyholm?room={0}";
  _deeplinkMappings["s"] = "vorsk://skyholm?room=store&tab={0}";
  _deeplinkMappings["sp"] = "vorsk://skyholm?room=store&tab={0}&product={1}";
  _deeplinkMappings["le"] = "vorsk://liveEvent?campaignId={0}&mapId={1}";
  const auto available = [](bool isAvailable) {
    if (!isAvailable) Community::Dismiss();
    App().GetEventManager().QueueEvent(SdkAvailabilityChanged, isAvailable);
  };
  const auto loginChanged = [](bool isLoggedIn) {
    if (!isLoggedIn) Community::Dismiss();
  };
  Community::SetListener({.onAvailable = {this, available},
                          .onActivity = {this, &KTPlayManager::OnActivity},
                          .onSoundStart = {this, [this] { OnSound(true); }},
                          .onSoundStop = {this, [this] { OnSound(false); }},
                          .onAppeared = {this, [this] { OnWindow(true); }},
                          .onDisappeared = {this, [this] { OnWindow(false); }},
                          .onDeepLink = {this, &KTPlayManager::HandleDeeplink},
                          .onLoginChanged = {this, loginChanged}});
}

// --- configuration

void KTPlayManager::ReloadData(const DataLoader& load) {
  if (_configDataLoaded || std::exchange(_isLoading, true)) return;
  load(Files::ktPlayConfigFile, {this, &KTPlayManager::OnFileLoaded});
}

void KTPlayManager::OnFileLoaded(const DataFile& file) {
  ReadConfigFile(file, {this, &KTPlayManager::ReadConfig});
  _isLoading = false;
  _configDataLoaded = true;
  InitializeKTPlay();
}

void KTPlayManager::ReadConfig(const Json::Value& config) {
  if (config.Has("KTPlayEnabled_Android")) _ktPlayEnabled = config["KTPlayEnabled_Android"].AsBoolean();
  if (config.Has("KTPlayMessagePopup")) _showMessagePopup = config["KTPlayMessagePopup"].AsBoolean();
  if (config.Has("KTPlayAccessibleAtLevel")) _availableAtLevel = config["KTPlayAccessibleAtLevel"].AsInt();
  const std::string language = config["KTPlayDefaultLanguage"].Text();
  if (!language.empty()) _defaultLanguage = language;
  _deeplinkMappings.clear();
  for (const auto& [kind, url] : config["DeepLinkMappings"].Members()) _deeplinkMappings[kind] = url.Text();
  _languageToApp.clear();
  for (const auto& [name, app] : config["LanguageToAppMappings"].Members())
    _languageToApp[name] = {app["AndroidAppKey"].Text(), app["AndroidAppSecret"].Text()};
}

void KTPlayManager::InitializeKTPlay() {
  auto app = _languageToApp.find(Device::Language());
  if (app == _languageToApp.end()) app = _languageToApp.find(_defaultLanguage);
  _hasKeys = app != _languageToApp.end() && !app->second.key.empty() && !app->second.secret.empty();
  if (!_hasKeys) return;
  Community::Start(app->second.key, app->second.secret);
  Community::SetNotifications(_showMessagePopup);
  App().GetEventManager().QueueEvent(SdkAvailabilityChanged, true);
}

bool KTPlayManager::KTPlayAvailable() const {
  return _configDataLoaded && _ktPlayEnabled && _hasKeys && App().GetProfile().IsLoaded() &&
         Community::IsEnabled() && Community::IsLoggedIn() &&
         App().GetProfile().ProfileData().Level >= _availableAtLevel;
}

// --- the member

void KTPlayManager::Login(const std::string& accountId, const std::string& userName) {
  if (!_hasKeys) return;
  const auto answered = [this, accountId, userName](const Community::User* user,
                                                    const Community::Failure& failure) {
    OnLoggedIn(user, failure, accountId, userName);
  };
  Community::Login(accountId, {this, answered});
}

void KTPlayManager::OnLoggedIn(const Community::User* user, const Community::Failure& failure,
                               const std::string& accountId, const std::string& userName) {
  if (user) {
    Track("KTPLAY_LOGIN_SUCCESS", user->loginType, user->userId);
    if (user->nickname != userName) SetNickname(userName);
    Community::SetLanguage(Device::Language(), _defaultLanguage);
  } else {
    Track("KTPLAY_LOGIN_FAIL", std::to_string(failure.code) + ":" + failure.description, accountId);
    _ktPlayEnabled = false;
  }
  App().GetEventManager().QueueEvent(LoggedInStatusChanged, user != nullptr);
}

void KTPlayManager::SetNickname(const std::string& nickName) {
  Community::SetNickname(nickName, [nickName](bool success) {
    Track(success ? "KTPLAY_SET_NICKNAME_SUCCESS" : "KTPLAY_SET_NICKNAME_FAIL", nickName);
  });
}

// --- the window

void KTPlayManager::ShowKTPlayWindow(const std::string& source) {
  if (!KTPlayAvailable()) return;
  _accessSource = source;
  Community::Show();
}

void KTPlayManager::OnActivity(bool isNew) {
  if (!isNew) return;
  _pendingMessagesCount = 1;
  App().GetEventManager().QueueEvent(MessageReceived);
  Track("KTPLAY_MESSAGE_NOTIFICATION_RECEIVED");
}

// Turns the game's own sounds off while the community plays sounds.
void KTPlayManager::OnSound(bool starts) {
  MusicManager& music = App().GetMusicManager();
  SoundManager& sound = App().GetSoundManager();
  if (starts) {
    _previousMusicEnabled = music.MusicEnabled();
    _previousSoundEnabled = sound.SoundEnabled();
  }
  music.SetMusicEnabled(!starts && _previousMusicEnabled);
  sound.SetSoundEnabled(!starts && _previousSoundEnabled);
}

void KTPlayManager::OnWindow(bool visible) {
  Track(visible ? "KTPLAY_WINDOW_OPENED" : "KTPLAY_WINDOW_CLOSED", _accessSource);
  _pendingMessagesCount = 0;
  App().GetEventManager().QueueEvent(VisibilityChanged, visible);
  App().GetEventManager().QueueEvent(MessageReceived);
}

void KTPlayManager::HandleDeeplink(const std::string& deeplinkID) {
  const std::vector<std::string> parts = PartsOf(deeplinkID);
  const size_t needed = parts[0] == "wt" || parts[0] == "s" ? 2 : 3;
  const auto format = _deeplinkMappings.find(parts[0]);
  if (format == _deeplinkMappings.end() || format->second.empty() || parts.size() < needed) return;
  const std::string url = Fill(format->second, parts);
  App().GetEventManager().QueueEvent(DeeplinkRequested, url);
  Track("KTPLAY_DEEPLINK_ACTION", url);
}
