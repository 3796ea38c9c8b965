#include "game/app/AppProxy.h"

#include <chrono>

#include "engine/device/Preferences.h"
#include "engine/input/Input.h"
#include "engine/objects/Layout.h"
#include "engine/objects/Object.h"
#include "engine/objects/World.h"
#include "engine/web/WebRequest.h"
#include "game/analytics/AnalyticsManager.h"
#include "game/analytics/AvroWrapper.h"
#include "game/app/phases/PhaseRegisterPushNotifications.h"
#include "game/cellar/Files.h"
#include "game/cellar/LoggingManager.h"
#include "game/cellar/OptionsManager.h"
#include "game/cellar/StreamingAssetsLoader.h"
#include "game/cellar/Unsaved.h"
#include "game/common/OstrelApp.h"
#include "game/net/session/NetworkManager.h"
#include "game/ui/framework/flow/OutsideLink.h"
#include "game/ui/kit/styles/FancyFontMapper.h"
#include "json/Parser.h"

static const Json::Registered<AppProxy> registered;

namespace {

Ref<AppProxy> instance;

}  // namespace

void AppProxy::Describe(Type<AppProxy>& type) {
  type.Base<Component>();
  type.Field("defaultState", &AppProxy::defaultState);
  type.Operation("HandleOpenURL", &AppProxy::HandleOpenURL);
  type.Operation("IAPPluginCallback", &AppProxy::IAPPluginCallback);
  type.Operation("PushNotificationsCallback", &AppProxy::PushNotificationsCallback);
}

Ref<AppProxy> AppProxy::Instance() {
  return instance;
}
Ref<FancyFontMapper> AppProxy::GetFancyFontMapper() const {
  return Owner().Get<FancyFontMapper>();
}

Ref<OstrelApp> AppProxy::App() const {
  return _app.get();
}

// --- start

void AppProxy::OnFirstFrame() {
  const bool wanted = Preferences::GetInt("UseAppProxy", 1) == 1;
  Preferences::Delete("UseAppProxy");
  if (!wanted) return;
  if (instance) return Object::Destroy(&Owner());
  Owner().KeepOnLoad();
  instance = this;
  CreateApp();
}

void AppProxy::CreateApp() {
  Layout::Show(Files::androidSplashScreenPrefabName);
  Owner().Add<AvroWrapper>();
  _app = std::make_unique<OstrelApp>();
  StreamingAssetsLoader::CacheFilesFromStreamingAssets({this, &AppProxy::FinishCreateApp});
}

void AppProxy::FinishCreateApp() {
  _app->SetCoroutineRunner(*this);
  _app->Setup();
  _app->GetAnalyticsManager()->TrackEventCounter({"application", 1, "start", "launch"});
  _app->LoadPhaseList(Files::gamePhasesFile);
  _app->InitializeGameInitPhase();
  _app->GetAnalyticsManager()->TrackEventCounter({"application", 1, "start", "init"});
  if (!DefaultStateIsSet()) return;
  _app->SetDefaultSceneAndState("", defaultState);
  _didFinishInitializing = true;
}

bool AppProxy::DefaultStateIsSet() const {
  if (defaultState.empty()) LoggingManager::LogWarning("No default state defined in AppProxy");
  return !defaultState.empty();
}

// --- frames

void AppProxy::OnFrame() {
  if (!_didFinishInitializing) return;
  while (const std::optional<std::string> link = Input::TakeLink()) HandleOpenURL(*link);
  _app->Update();
}

void AppProxy::OnLateFrame() {
  if (_didFinishInitializing) _app->LateUpdate();
}

void AppProxy::SaveAndFinish() {
  if (!instance || !instance->_didFinishInitializing) return;
  constexpr std::chrono::seconds patience(2);  // a window that does not close is worse than a lost change
  const auto start = std::chrono::steady_clock::now();
  Unsaved::SaveAll();
  do {
    WebRequest::Await(0.01f);
    World::Frame(0.01f);
  } while (instance && instance->_app->GetNetworkManager().ActiveConnectionCount() > 0 &&
           std::chrono::steady_clock::now() - start < patience);
  if (instance) instance->_app->GetOptionsManager().WriteDirtySettings();
}

void AppProxy::OnPaused(bool paused) {
  if (!_didFinishInitializing) return;
  LoggingManager::Log(std::string("OnApplicationPause: ") + (paused ? "True" : "False"));
  _app->OnApplicationPause(paused);
}

// --- calls from outside

void AppProxy::IAPPluginCallback(const std::string& eventJSON) {
  const Json::Value message = Json::Parser::Parse(eventJSON);
  _app->GetEventManager().QueueEvent(ObjectEvent(message["event"].Text(), message["data"].Text()));
}

void AppProxy::PushNotificationsCallback(const std::string& jsonData) {
  const Json::Value reply = Json::Parser::Parse(jsonData);
  const bool success = reply["success"].Text() == "true";
  if (!success) LoggingManager::Log("Registration failed");
  Start(HandOnPushToken(success ? reply["token"].Text() : ""));
}

// The server accepts it only from players who have logged in.
Routine AppProxy::HandOnPushToken(std::string token) {
  while (!_app->GetNetworkManager().IsLoggedIn()) co_await NextFrame();
  _app->GetEventManager().QueueEvent(PhaseRegisterPushNotifications::RegisterPushNotificationEventName,
                                     token);
}

void AppProxy::HandleOpenURL(const std::string& url) {
  OutsideLink::Open(url);
}

void AppProxy::OnResetProfile() {
  if (DefaultStateIsSet()) _app->Relaunch();
}

void AppProxy::UnlinkApp() {
  if (_didFinishInitializing) _app->Teardown();
  _didFinishInitializing = false;
  _app.reset();
  instance = nullptr;
}

void AppProxy::OnDestroyed() {
  if (instance == this) UnlinkApp();
}
