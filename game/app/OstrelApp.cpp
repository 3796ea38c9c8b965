#include "game/common/OstrelApp.h"

#include <filesystem>

#include "engine/base/Clock.h"
#include "engine/content/Resources.h"
#include "engine/device/Device.h"
#include "engine/drawing/Graphics.h"
#include "engine/input/Input.h"
#include "engine/objects/Layout.h"
#include "engine/objects/Scene.h"
#include "engine/objects/World.h"
#include "engine/services/CrashReporter.h"
#include "engine/web/BundleFetch.h"
#include "game/analytics/UserAcquisitionManager.h"
#include "game/app/AppProxy.h"
#include "game/app/ErrorReporter.h"
#include "game/app/phases/PhaseAfterUserInit.h"
#include "game/app/phases/PhaseGameInit.h"
#include "game/assets/AssetManager.h"
#include "game/assets/quality/QualitySettingsManager.h"
#include "game/battle/OutpostManager.h"
#include "game/bot/SmokeToolScreenController.h"
#include "game/cellar/Files.h"
#include "game/cellar/LoggingManager.h"
#include "game/cellar/Moment.h"
#include "game/cellar/OptionsManager.h"
#include "game/cellar/RandomNumberGenerator.h"
#include "game/cellar/ServerTime.h"
#include "game/cellar/StreamingAssetsLoader.h"
#include "game/cellar/Unsaved.h"
#include "game/common/ManagerOrder.h"
#include "game/common/Managers.h"
#include "game/data/config/ExperimentManager.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/devtools/measure/FPSCounterUIController.h"
#include "game/devtools/measure/QuonceProfiler.h"
#include "game/net/client/InfoService.h"
#include "game/net/session/NetworkManager.h"
#include "game/profile/Profile.h"
#include "game/store/StoreManagerV2.h"
#include "game/store/parcels/GachaPurchaseController.h"
#include "game/system/OnlineTroubles.h"
#include "game/system/SystemStates.h"
#include "game/system/loading/LoadingScreenUC.h"
#include "game/system/notifications/OstrelPushNotificationManager.h"
#include "game/system/services/KTPlayManager.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/flow/OutsideLink.h"
#include "game/ui/framework/popups/BusyConnectionPopup.h"
#include "game/ui/framework/popups/FadeToColorController.h"
#include "game/ui/framework/popups/SystemPopups.h"
#include "json/Parser.h"
#include "json/Text.h"

namespace {

constexpr std::string_view heard[] = {
    LoadingScreenUC::LoadingPopupClosedEvent.name, OstrelApp::phaseStatusUpdateName.name,
    KTPlayManager::DeeplinkRequested.name, NetworkManager::EventNetworkBlockingConnectionsChanged.name,
    InfoService::InfoServiceInitEvent.name};

// Opened by five fingers at once, or by left Control and A.
bool AsksForTestBot() {
  const std::vector<Finger>& fingers = Input::Fingers();
  const bool isHand = fingers.size() == 5 && std::ranges::any_of(fingers, &Finger::began);
  return isHand || (Input::Held(Key::LeftControl) && Input::WentUp(Key::A));
}

}  // namespace

Ref<OstrelApp> OstrelApp::Instance() {
  const Ref<AppProxy> proxy = AppProxy::Instance();
  return proxy ? proxy->App() : nullptr;
}

Ref<Object> OstrelApp::Host() {
  const Ref<AppProxy> proxy = AppProxy::Instance();
  return proxy ? &proxy->Owner() : nullptr;
}

OstrelApp::OstrelApp()
    : _errors(std::make_unique<ErrorReporter>(*this)), _managers(std::make_unique<Managers>(*this)) {}
OstrelApp::~OstrelApp() = default;

// --- set-up and restart

void OstrelApp::OnPreSetup() {
  _managers->Run(Managers::Step::SetUp, ManagerOrder::preSetUp);
  const std::optional<std::string> config =
      StreamingAssetsLoader::GetFileAsString(StreamingAssetsLoader::globalConfig);
  _config = config ? Json::Parser::Parse(*config) : Json::Value();
  SetupGlobalConfig(_config);
  const Json::Value profilingServer = _config["profilingServer"];
  QuonceProfiler::Setup(profilingServer["host"].Text(), profilingServer["port"].Text(), "quonces", "vorsk");
  const GlobalConfigManager& settings = GetGlobalConfig();
  GetExperimentManager().Setup(settings.experimentData);
  if (!settings.debugLanguageOverride.empty()) {
    GetOptionsManager().SetString(OptionsManager::LocaleKey, settings.debugLanguageOverride);
  }
  if (const int32_t seed = _config["randomSeed"].AsInt(); seed > 0) GetRandomNumberGenerator().SetSeed(seed);
  BundleStore::SetExpiry(settings.bundleCacheExpiration);
  SetupDeviceIdentity();
  _managers->Run(Managers::Step::SetUp, ManagerOrder::analytics);
  CrashReporter::SetUser(GetMaskedUUID());  // the full UUID would log this device in
}

void OstrelApp::OnSetup() {
  const GlobalConfigManager& settings = GetGlobalConfig();
  _managers->Run(Managers::Step::SetUp, {&ManagerOrder::ui, 1});
  _hasGottenThroughLoad = false;
  LoggingManager::Log("Persistent dir: " + Device::DataFolder() + "   UUID: " + GetMaskedUUID());
  StartOnlineServices();
  for (const std::string_view name : heard) GetEventManager().AddListener(this, name);
  GetNetworkManager().SetOfflineMode(false);
  GetNetworkManager().SetServerEnv(InfoService::gameserverEnvData);
  GetNetworkManager().SetSlowConnectionMs(settings.slowConnectionMs);
  _managers->Run(Managers::Step::SetUp, ManagerOrder::setUpBeforeScene);
  Scene::Load(settings.launchScene);
  const std::string& splash = settings.splashScreenUI;
  if (!splash.empty()) GetUIManager().QueueReplaceLayer(UILayerEnums::DefaultScreenLayer, splash);
  _errors->GoOnline();
  for (const char* protocol : {"http", "https"}) {
    GetURLHandler().AddURLConfig(protocol, URLHandler::ALL_RESOURCES, {this, &OstrelApp::HandleHTTPURLs});
  }
  _managers->Run(Managers::Step::SetUp, ManagerOrder::setUp);
  _isRestarting = false;
}

// Every transaction contains the build that sends it, and the language.
void OstrelApp::StartOnlineServices() {
  const std::string locale = GetOptionsManager().GetString(OptionsManager::LocaleKey, Device::Language());
  NimbralNetConfig config;
  config.gameId = GetGlobalConfig().VantorGameID;
  config.envConfigFilePath = StreamingAssetsLoader::GetFilePath(StreamingAssetsLoader::envConfigFile);
  config.maxRunningTransactions = 5;
  config.transactionConstants =
      Json::Value::Object({{"assetVersion", AssetVersion::globalAssetVersion},
                           {"GatePlatform", Device::Platform()},
                           {"GateVersion", GetBuildNumber()},
                           {"ClientVersion", GetVersionNumber()},
                           {"Platform", GetQualitySettingsManager().GetPlayerType()},
                           {NimbralHeaders::X_Vantor_Locale, locale}});
  GetNimbralNet().Start(config);
}

void OstrelApp::OnTeardown() {
  _isRestarting = true;
  if (_runner) _runner->StopAllRoutines();
  _managers->Run(Managers::Step::TearDown, ManagerOrder::tearDownFirst);
  GetNetworkManager().PurgeBlockingTransactions();  // their answers will never come
  for (const std::string_view name : heard) GetEventManager().DetachListener(this, name);
  _managers->Run(Managers::Step::TearDown, ManagerOrder::tearDown);
  _errors->GoOffline();
  _managers->Run(Managers::Step::TearDown, ManagerOrder::tearDownLast);
}

void OstrelApp::OnRestart() {
  _isRestarting = true;
  _isRelaunchDue = false;
  GetKTPlayManager().HideKTPlayWindow();
  SwitchToState(std::string(RestartState::StateKey));
  GetNimbralNet().TransactionEngine().Identity().AuthToken.clear();
  GetAssetManager().PurgeCache();
  GetOptionsManager().WriteDirtySettings();  // the new set-up reads what has been saved
  Teardown();
  Setup();
  InitializeGameInitPhase();
  ClearPhaseFailure();
  SwitchToDefaultState();
}

Component& OstrelApp::CoroutineRunner() const {
  return *_runner;
}

void OstrelApp::SetCoroutineRunner(Component& runner) {
  _runner = &runner;
  runner.StopAllRoutines();
}

Routine OstrelApp::DoAfterFrames(int32_t frames, Action<> action) {
  for (; frames > 0; --frames) co_await EndOfFrame();
  action();
}

Routine OstrelApp::CaptureScreenshot() {
  co_await EndOfFrame();
  const Image picture = Graphics::Read(0, 0, 0, Graphics::Width(), Graphics::Height());
  co_await NextFrame();
  const std::string path =
      Device::DataFolder() + "/Screenshots/Screenshot_Ostrel_" + std::to_string(ServerTime::Now) + ".png";
  if (WriteFile(path, picture.ToPng(false))) LoggingManager::Log("Screenshot: " + path);
}

void OstrelApp::FullClearData() {
  std::error_code ignored;
  for (const auto& entry : std::filesystem::directory_iterator(Device::DataFolder(), ignored)) {
    if (entry.is_regular_file(ignored)) std::filesystem::remove(entry, ignored);
  }
  BundleStore::Clear();
  OnQuitApplication();
}

void OstrelApp::OnQuitApplication() {
  World::Quit();
}

void OstrelApp::InitializeGameInitPhase() {
  PushPhase(std::make_unique<PhaseGameInit>());
  const auto cover = [&](LayerIndex layer) -> Ref<FadeToColorController> {
    const Ref<Object> made = Layout::Show(std::string(Files::fadeToColorPrefab));
    const Ref<FadeToColorController> fade = made ? made->Get<FadeToColorController>() : nullptr;
    if (fade) GetUIManager().AppendToLayer(layer, *fade);
    return fade;
  };
  _fade = cover(UILayerEnums::FadeToColor);
  _fullscreenFade = cover(UILayerEnums::FullScreenFadeToColor);
}

// --- the frame

void OstrelApp::OnUpdate() {
  ServerTime::Now = GetNetworkManager().CurrentServerTimeUtc();
  // Moments that are due send requests to the server. They wait while another request is running or the
  // connection is lost, because their requests would pile up and all be sent later.
  if (GetNetworkManager().ActiveConnectionCount() == 0 && !GetOnlineTroubles().IsAskingToReconnect()) {
    RelaunchIfDue();
    Moment::CallDue();
  }
  if (AsksForTestBot() && GetUIManager().GetLayer(UILayerEnums::DebugLayer).Count() == 0)
    SmokeToolScreenController::Show();
  _managers->Run(Managers::Step::Update, ManagerOrder::update);
}

void OstrelApp::OnLateUpdate() {
  _managers->Run(Managers::Step::LateUpdate, ManagerOrder::lateUpdate);
}

bool OstrelApp::HandleEvent(const IEvent& event) {
  if (event.Is(LoadingScreenUC::LoadingPopupClosedEvent)) OnLoadingPopupClosed();
  if (const std::string* link = event.Read(KTPlayManager::DeeplinkRequested)) OutsideLink::Open(*link);
  if (event.Is(InfoService::InfoServiceInitEvent)) FPSCounterUIController::Show();
  if (const std::string* text = event.Read(phaseStatusUpdateName)) _phaseUpdateString = *text;
  if (const int32_t* count = event.Read(NetworkManager::EventNetworkBlockingConnectionsChanged)) {
    OnNetworkBlockingConnectionsChanged(*count);
  }
  return false;
}

// The loading screen covers everything. The screens below it close, and the next scene's phases run.
void OstrelApp::OnLoadingPopupClosed() {
  constexpr auto first = static_cast<int32_t>(UILayerEnums::FIRST_GAME_UI);
  constexpr auto last = static_cast<int32_t>(UILayerEnums::LAST_GAME_UI);
  for (int32_t layer = first; layer < last; ++layer) {
    if (layer != static_cast<int32_t>(UILayerEnums::LoadingPopupLayer))
      GetUIManager().DismissAllFromLayer(layer);
  }
  SystemPopups::ShowOn(GetPopupManager());
  PopToPhase<PhaseAfterUserInit>();
}

void OstrelApp::OnNetworkBlockingConnectionsChanged(int32_t count) {
  constexpr UILayerEnums layer = UILayerEnums::BusyConnectionLayer;
  const int32_t before = std::exchange(_currentBlockingConnections, count);
  if (before <= 0 && count > 0) GetUIManager().AppendToLayer(layer, std::string(BusyConnectionPopup::UIKey));
  if (before > 0 && count <= 0) GetUIManager().GetLayer(layer).DismissElementsByType<BusyConnectionPopup>(-1);
}

void OstrelApp::HandleHTTPURLs(const std::string& url, const URLHandler::Arguments&, bool& shouldSwallowURL) {
  Device::OpenUrl(url);
  shouldSwallowURL = true;
}

// Much may have changed during a long pause. Each pause leads to one restart at most.
bool OstrelApp::RelaunchAfterLongPause() {
  if (!CheckBackgroundRelaunch || _applicationPausedAt <= 0 || !GetProfile().IsLoaded()) return false;
  if (GetProfile().OutpostManager().IsInBattle()) return false;
  const double elapsed = Clock::SinceStart() - _applicationPausedAt;
  const int32_t threshold = GetGlobalConfig().secondsInBackgroundReInitThreshold;
  LoggingManager::Log("Diffing: " + Json::FormatFloat(static_cast<float>(elapsed)) + " > " +
                      std::to_string(threshold));
  if (elapsed <= threshold) return false;
  _applicationPausedAt = 0;
  // The player may have done something since. That is sent before the restart, which would drop it.
  const auto relaunch = [this] {
    Unsaved::SaveAll();
    _isRelaunchDue = true;
  };
  const Profile::OnReply answered(this, [relaunch](const Json::Value&) { relaunch(); });
  const auto refused = [relaunch](const Json::Value& reason) {
    if (!reason.IsNull()) relaunch();
  };
  GetProfile().SendProfileTransaction("UserController", "GetTransactionBuildVersion", {}, answered,
                                      {this, refused});
  return true;
}

// Called while no request is under way. If the player is in a battle, in the market or over an open parcel by
// then, the restart is dropped, because it would hide what was just bought.
void OstrelApp::RelaunchIfDue() {
  if (std::exchange(_isRelaunchDue, false) && CheckBackgroundRelaunch &&
      !GetGachaPurchaseController().gachaOpened && !GetProfile().OutpostManager().IsInBattle())
    Relaunch();
}

void OstrelApp::OnApplicationPause(bool paused) {
  if (const Ref<Phase> phase = GetActivePhase()) phase->OnApplicationPause(paused);
  GetGachaPurchaseController().OnApplicationPause(paused);
  if (const Ref<UserAcquisitionManager> acquisition = GetUserAcquisitionManager())
    acquisition->OnApplicationPause(paused);
  if (paused) {
    _applicationPausedAt = Clock::SinceStart();
    return Unsaved::SaveAll();
  }
  if (GetProfile().IsLoaded()) GetStoreManagerV2().RequestInAppProductData(true);
  const bool relaunches = RelaunchAfterLongPause();
  GetEventManager().TriggerEvent(ApplicationResumeEventName);
  if (relaunches || SocialAuth::HasPendingSocialAuth) return;
  // As long as the profile is not loaded, the boot itself waits for the answer.
  if (GetProfile().IsLoaded()) {
    const auto resend = [this](bool signedIn, NimbralHTTPCode, const Json::Value&) {
      ResendUserInit(signedIn);
    };
    GetNetworkManager().Social().SetSocialPlatformAuthCallback({this, resend});
  }
  GetPushNotifManager().HandleQueuedNotifications();
  OutsideLink::OpenWaiting();
}

// --- states and scenes

void OstrelApp::SwitchToState(const std::string& name, std::any param, bool forceTransition) {
  GetGameStateManager().SwitchToState(name, std::move(param), forceTransition);
}

void OstrelApp::SetDefaultSceneAndState(std::string scene, std::string state) {
  _defaultScene = std::move(scene);
  _defaultState = std::move(state);
}

void OstrelApp::SwitchToDefaultState() {
  if (!_defaultScene.empty()) {
    const auto state = GetGameStateManager().GetState<OstrelGameState>(_defaultState);
    if (state) state->SetSceneID(_defaultScene);
  }
  SwitchToState(_defaultState);
}

void OstrelApp::TriggerTransition(const TransitionInfo& transition) {
  _nextTransition = transition;
  LoadingScreenUC& loadingScreen = GetLoadingScreenController();
  if (!transition.NextSceneID.empty() && !loadingScreen.IsShowingLoadingScreen()) loadingScreen.Show();
}

void OstrelApp::FinishSceneLoad() {
  GetEventManager().TriggerEvent(LoadingScreenUC::LoadingComplete);
  // The loading screen has just done this itself, unless something closed it too early. Then it would count
  // as shown for ever, and no scene would load any more.
  if (GetLoadingScreenController().IsShowingLoadingScreen())
    GetLoadingScreenController().OnLoadingScreenOpen();
  // The new state may already request the next transition.
  const TransitionInfo transition = std::exchange(_nextTransition, std::nullopt).value();
  if (!transition.NextSceneID.empty()) SetCurrentSceneID(transition.NextSceneID);
  if (!transition.NextUIScreenID.empty()) {
    GetUIManager().Show(transition.NextUIScreenID, transition.NextUIScreenParam);
  }
  transition.OnTransitionComplete();
  ApplyQualitySettingsToCurrentScene();
}

Ref<FadeToColorController> OstrelApp::GetSceneCover() const {
  return _hasGottenThroughLoad ? GetFadeToColor() : GetFullscreenFadeToColor();
}

// --- which build this is

const std::string& OstrelApp::GetBuildNumber() {
  if (!_cachedBuildNumber) {
    const Ref<TextAsset> file = Resources::Load<TextAsset>(Files::buildNumberFile);
    std::string number = file ? Json::Parser::Parse(file->Text())["buildNumber"].Text() : "";
    Resources::Unload(file);
    if (number == "Editor") number = "2147483647";
    _cachedBuildNumber = number.empty() ? "0" : number;
  }
  return *_cachedBuildNumber;
}

const std::string& OstrelApp::GetBuildId() const {
  return GetGlobalConfig().buildInfo.GetBuildId();
}

const std::string& OstrelApp::GetVersionNumber() const {
  return Device::Version();
}

// --- objects that belong to its managers

PopupManager& OstrelApp::GetPopupManager() const {
  return GetUIManager().GetPopupManager();
}
