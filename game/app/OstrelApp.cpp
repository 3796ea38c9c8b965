#include "game/app/OstrelApp.h"

#include <filesystem>

#include "engine/base/Bin.h"
#include "engine/base/Clock.h"
#include "engine/content/Resources.h"
#include "engine/device/Device.h"
#include "engine/drawing/Graphics.h"
#include "engine/objects/Layout.h"
#include "engine/objects/Scene.h"
#include "engine/objects/World.h"
#include "engine/services/CrashReporter.h"
#include "engine/web/BundleFetch.h"
#include "game/app/AppProxy.h"
#include "game/app/ErrorReporter.h"
#include "game/app/LoggingManager.h"
#include "game/app/OnlineTroubles.h"
#include "game/app/ServerTime.h"
#include "game/app/SystemPopups.h"
#include "game/app/SystemStates.h"
#include "game/app/phases/PhaseAfterUserInit.h"
#include "game/app/phases/PhaseGameInit.h"
#include "game/app/services/BundledAtlasManager.h"
#include "game/app/services/ExperimentManager.h"
#include "game/app/services/LoadingScreenManager.h"
#include "game/app/services/LocalizationManager.h"
#include "game/app/services/MusicManager.h"
#include "game/app/services/OptionsManager.h"
#include "game/app/services/PreloadManager.h"
#include "game/app/services/RandomNumberGenerator.h"
#include "game/app/services/SoundManager.h"
#include "game/app/services/SuggestionsManager.h"
#include "game/assets/AssetManager.h"
#include "game/assets/StreamingAssetsLoader.h"
#include "game/assets/quality/QualitySettingsManager.h"
#include "game/campaign/CampaignManager.h"
#include "game/combat/sim/CombatAITuningDataManager.h"
#include "game/common/Files.h"
#include "game/common/Helpers.h"
#include "game/common/RewardsManager.h"
#include "game/data/config/AllianceConfigManager.h"
#include "game/data/config/AnimationStatesByContextManager.h"
#include "game/data/config/ChatConfigManager.h"
#include "game/data/config/ColorManager.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/data/config/RuntimeVarsManager.h"
#include "game/data/tables/CharacterAttributeIndex.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "game/heroes/HeroGearController.h"
#include "game/heroes/HeroLevelUpUC.h"
#include "game/heroes/HeroLibraryUIController.h"
#include "game/heroes/HeroRankUpController.h"
#include "game/heroes/HeroSkillTreeController.h"
#include "game/hub/SkyholmRoomManager.h"
#include "game/hub/SkyholmState.h"
#include "game/hub/SkyholmV2Controller.h"
#include "game/net/client/InfoService.h"
#include "game/profile/CostManager.h"
#include "game/profile/CurrencyRechargeManager.h"
#include "game/profile/DailyDripStaticDataManager.h"
#include "game/profile/EscrowManager.h"
#include "game/profile/LoginRewardManager.h"
#include "game/profile/Profile.h"
#include "game/render/VFXManager.h"
#include "game/services/screens/LoadingScreenUC.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/UISoundManager.h"
#include "game/ui/framework/popups/BusyConnectionPopup.h"
#include "game/ui/framework/popups/FadeToColorController.h"
#include "game/ui/framework/tendrils/PopupManager.h"
#include "game/ui/kit/badges/BadgeManager.h"
#include "json/Parser.h"
#include "json/Text.h"

// Everything that the application owns. To add a manager, put it at its place here and in OnSetup and
// OnTeardown (each place has a line that names it), and define its getter at the end of this file.
struct OstrelApp::Managers {
  explicit Managers(OstrelApp& app) : errors(app), troubles(app), profile(ProfileServicesOf(app)) {}
  ProfileServices ProfileServicesOf(OstrelApp& app);

  ErrorReporter errors;
  OnlineTroubles troubles;

  // --- as old as the application; a restart sets them up again
  RuntimeVarsManager runtimeVars;
  BadgeManager badges;
  // later: BonusPvPCharacterScheduleManager, TrackingManager
  LocalizationManager localization;
  // later: ServerMessageManager
  GlobalConfigManager globalConfig;
  AllianceConfigManager allianceConfig;
  PreloadManager preload;
  // later: RateMeUIManager
  CurrencyRechargeManager currencyRecharge;
  CostManager costs;
  // later: MessageTemplateManager
  LoadingScreenManager loadingScreens;
  RewardsManager rewards;
  VFXManager effects;
  // later: BattleManager, LocalNotificationsManager, PurchaseManager
  // later: AndroidAchievementManager
  GameStateManager states;
  MusicManager music;
  SoundManager sound;
  UISoundManager uiSounds;
  OptionsManager options;
  SkyholmRoomManager rooms;
  SuggestionsManager suggestions;
  // later: BondManager
  AnimationStatesByContextManager animationStates;
  // later: StoreManagerV2, KTPlayManager, GenericServerMessageHandler, EventServerMessageHandler
  ProgressionDataManager progression;
  LoginRewardManager loginRewards;
  // later: InboxManager, InboxDisplayFormatManager, CutsceneManager, TextScrollManager
  Profile profile;
  EscrowManager escrow;
  // later: FTUEManager, FTUEInputReceiver, SurvivalModeManager, SurvivalModeConfig
  // later: SurvivalRewardsManager
  CampaignManager campaigns;
  BundledAtlasManager bundledAtlases;
  ColorManager colors;
  CharacterAttributeIndex characters;
  URLHandler urls;
  std::unique_ptr<IRandomNumberGenerator> random =
      RandomNumberGeneratorFactory::CreateRandomNumberGenerator(RandomNumberGeneratorType::MersenneTwister);
  // later: DynamicAnimationLoader, OstrelLocalNotificationDataManager
  CombatAITuningDataManager combatAITuning;
  // later: OstrelLocalNotificationQueue, OstrelPushNotificationManager
  DailyDripStaticDataManager dailyDrip;
  // later: FindDataManager
  ChatConfigManager chatConfig;
  // later: ChatController, AllianceJoinController

  // --- made anew by every set-up, with Renew
  // later: AnalyticsManager, UserAcquisitionManager
  std::vector<std::unique_ptr<OstrelGameState>> gameStates;
  std::unique_ptr<UIManager> ui;
  Ref<FadeToColorController> fade, fullscreenFade;
  std::unique_ptr<HeroRankUpController> heroRanks;
  std::unique_ptr<HeroGearController> heroGear;
  std::unique_ptr<HeroLevelUpUC> heroLevels;
  // later: HeroStatsUC, HeroPrestigeUC, MissionsUC
  std::unique_ptr<LoadingScreenUC> loadingScreen;
  // later: RateMeUIController, GachaPurchaseController, DailySpinUIController
  std::unique_ptr<SkyholmV2Controller> skyholm;
  std::unique_ptr<HeroSkillTreeController> skillTree;
  // later: BattleUIController, PvpUIController
  // later: AllianceController, AllianceMissionController, VersusUIController
  std::unique_ptr<HeroLibraryUIController> heroLibrary;
};

namespace {

constexpr std::string_view heard[] = {LoadingScreenUC::LoadingPopupClosedEvent.name,
                                      OstrelApp::phaseStatusUpdateName.name,
                                      NetworkManager::EventNetworkBlockingConnectionsChanged.name};

// The old one may be what is running right now.
template <class T>
T& Renew(std::unique_ptr<T>& manager) {
  Bin::Add(std::move(manager));
  manager = std::make_unique<T>();
  return *manager;
}

}  // namespace

Ref<OstrelApp> OstrelApp::Instance() {
  const Ref<AppProxy> proxy = AppProxy::Instance();
  return proxy ? proxy->App() : nullptr;
}

OstrelApp::OstrelApp() : _managers(std::make_unique<Managers>(*this)) {}
OstrelApp::~OstrelApp() = default;

ProfileServices OstrelApp::Managers::ProfileServicesOf(OstrelApp& app) {
  const auto download = [&app](const std::string& asset, const Action<const std::string&>& fetched) {
    AssetManager& assets = app.GetAssetManager();
    if (!assets.IsSetup()) return;
    const std::optional<std::string> bundle = assets.GetBundleName(asset);
    if (bundle) assets.DownloadAsset(*bundle, [fetched, bundle](const std::string&) { fetched(*bundle); });
  };
  const auto sayThatLocalBundlesAreOff = [&app] {
    SystemPopups::Queue({.title = app.T("tf_disallow_local_assets_title"),
                         .body = app.T("tf_disallow_local_assets"),
                         .okButton = app.T("tf_continue")});
  };
  const auto askToRetry = [&app](const std::string& textId, const Action<>& again) {
    SystemPopups::Queue({.title = app.T("tf_retry_error_title"),
                         .body = app.T(textId),
                         .okButton = app.T("tf_retry_error_button"),
                         .cancelButton = app.T("tf_retry_error_cancel"),
                         .onOk = again});
  };
  return {.app = app,
          .config = globalConfig,
          .design = {app.GetProtoDB(), progression, globalConfig, &Helpers::IsPrestigeActive},
          .characters = characters,
          .costs = costs,
          .recharges = currencyRecharge,
          .dailyDrip = dailyDrip,
          .runtimeVars = runtimeVars,
          .options = options,
          .texts = localization,
          .loginRewards = loginRewards,
          .escrow = escrow,
          .checkGates = [&app](const Json::Value& extra) { app.GateCheck(extra); },
          .downloadModel = download,
          .sayThatLocalBundlesAreOff = sayThatLocalBundlesAreOff,
          .askToRetry = askToRetry,
          .forceLiveEventsOpen = [this](bool open) { campaigns.ScheduleManager().ForceUnlockAll = open; }};
}

// --- set-up and restart

void OstrelApp::OnPreSetup() {
  Managers& m = *_managers;
  m.urls.Setup();
  m.options.Setup();
  // later: ServerMessageManager, GenericServerMessageHandler, EventServerMessageHandler
  m.globalConfig.Setup(m.urls);
  const std::optional<std::string> config =
      StreamingAssetsLoader::GetFileAsString(StreamingAssetsLoader::globalConfig);
  _config = config ? Json::Parser::Parse(*config) : Json::Value();
  SetupGlobalConfig(_config);
  GetExperimentManager().Setup(m.globalConfig.experimentData);
  if (!m.globalConfig.debugLanguageOverride.empty()) {
    m.options.SetString(OptionsManager::LocaleKey, m.globalConfig.debugLanguageOverride);
  }
  if (const int32_t seed = _config["randomSeed"].AsInt(); seed > 0) m.random->SetSeed(seed);
  BundleStore::SetExpiry(m.globalConfig.bundleCacheExpiration);
  SetupDeviceIdentity();
  // later: AnalyticsManager
  CrashReporter::SetUser(GetMaskedUUID());  // the whole one logs this device in
}

void OstrelApp::OnSetup() {
  Managers& m = *_managers;
  Renew(m.ui).Setup(*this, m.urls);
  SystemPopups::ShowOn(GetPopupManager());
  _hasGottenThroughLoad = false;
  LoggingManager::Log("Persistent dir: " + Device::DataFolder() + "   UUID: " + GetMaskedUUID());
  StartOnlineServices();
  for (const std::string_view name : heard) GetEventManager().AddListener(this, name);
  GetNetworkManager().SetOfflineMode(false);
  GetNetworkManager().SetServerEnv(InfoService::gameserverEnvData);
  GetNetworkManager().SetSlowConnectionMs(m.globalConfig.slowConnectionMs);
  m.troubles.Setup();
  m.runtimeVars.Setup(GetNetworkManager(), GetEventManager());
  // later: PurchaseManager, LocalNotificationsManager
  // later: OstrelLocalNotificationDataManager, OstrelLocalNotificationQueue, StoreManagerV2
  m.badges.Setup(m.globalConfig.badgeDefinitions);
  // later: BondManager, AndroidAchievementManager
  m.loginRewards.Setup(m.profile, GetEventManager());
  // later: InboxManager
  Scene::Load(m.globalConfig.launchScene);
  const std::string& splash = m.globalConfig.splashScreenUI;
  if (!splash.empty()) m.ui->QueueReplaceLayer(UILayerEnums::DefaultScreenLayer, splash);
  m.errors.GoOnline();
  m.effects.Setup(*this);

  SetupGameStates();
  const DataLoader data = GetDataManager().TextLoader();
  m.music.Setup(CoroutineRunner().Owner(), GetAssetManager(), data, m.options);
  m.sound.Setup(CoroutineRunner().Owner(), GetAssetManager(), data, m.options);
  m.uiSounds.Setup(*this);
  // later: MessageTemplateManager, BattleManager
  m.rewards.Setup(GetProtoDB());
  m.localization.Setup(data, m.options, m.globalConfig.enableQALanguage);
  m.suggestions.Setup(data, m.localization, [&m] { return m.profile.GetCurrency(Currency::Triumph); });
  // later: FTUEManager, FTUEInputReceiver
  m.escrow.Setup(m.profile, GetEventManager());
  // later: SurvivalModeManager
  m.campaigns.Setup(*this);
  // later: CutsceneManager, TextScrollManager
  _isRestarting = false;
  for (const char* protocol : {"http", "https"}) {
    m.urls.AddURLConfig(protocol, URLHandler::ALL_RESOURCES, {this, &OstrelApp::HandleHTTPURLs});
  }
  // later: "vorsk://focuson" opens the campaign map
  // later: DynamicAnimationLoader, OstrelPushNotificationManager

  Renew(m.heroRanks).Setup(*this);
  Renew(m.heroGear).Setup(*this);
  Renew(m.heroLevels).Setup(*this);
  // later: HeroStatsUC, HeroPrestigeUC, MissionsUC
  Renew(m.loadingScreen).Setup(*this);
  // later: RateMeUIController, GachaPurchaseController, DailySpinUIController
  Renew(m.skyholm).Setup(*this);
  Renew(m.skillTree).Setup(*this);
  // later: BattleUIController, PvpUIController
  // later: AllianceController, AllianceMissionController, VersusUIController
  Renew(m.heroLibrary).Setup(*this);

  // later: FindDataManager, ChatController, KTPlayManager, BonusPvPCharacterScheduleManager
  // later: AllianceJoinController
}

// Every transaction says which build sends it, and in which language.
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

void OstrelApp::SetupGameStates() {
  Managers& m = *_managers;
  m.gameStates.push_back(std::make_unique<EmptyState>());
  m.gameStates.push_back(std::make_unique<StallState>());
  m.gameStates.push_back(std::make_unique<RestartState>());
  m.gameStates.push_back(std::make_unique<SkyholmState>());
  // later: CombatSummaryState, AssetViewerState, ChoreographyToolState
  // later: TurnBasedCombatReadyState, TurnBasedCombatReplayState, TurnBasedCombatCameraIntroState
  // later: TurnBasedCombatState, FTUEIntroScrollLoadState
  std::vector<Ref<IGameState>> states;
  for (const std::unique_ptr<OstrelGameState>& state : m.gameStates) {
    state->Setup(*this);
    states.push_back(state.get());
  }
  m.states.Setup(*this, states);
}

void OstrelApp::OnTeardown() {
  Managers& m = *_managers;
  if (_runner) _runner->StopAllRoutines();
  // later: OstrelPushNotificationManager
  m.states.Teardown();
  for (std::unique_ptr<OstrelGameState>& state : m.gameStates) Bin::Add(std::move(state));
  m.gameStates.clear();
  // later: HeroStatsUC, HeroLevelUpUC, MissionsUC
  m.loadingScreen->Teardown();
  // later: RateMeUIController, GachaPurchaseController, DailySpinUIController
  // later: BattleUIController, PvpUIController, AllianceMissionController, AllianceController
  m.heroLibrary->Teardown();
  // later: VersusUIController
  m.skyholm->Teardown();
  GetNetworkManager().PurgeBlockingTransactions();  // their answers will never come
  for (const std::string_view name : heard) GetEventManager().DetachListener(this, name);
  m.troubles.Teardown();
  m.loadingScreens.Teardown();
  // later: InboxDisplayFormatManager, RateMeUIManager, StoreManagerV2
  m.badges.Teardown();
  m.effects.Teardown();
  // later: OstrelLocalNotificationDataManager, OstrelLocalNotificationQueue, LocalNotificationsManager
  // later: PurchaseManager
  m.music.Teardown();
  m.sound.Teardown();
  m.uiSounds.Teardown();
  // later: MessageTemplateManager
  m.currencyRecharge.Teardown();
  m.localization.Teardown();
  m.rewards.Teardown();
  // later: BattleManager
  m.rooms.Teardown();
  m.suggestions.Teardown();
  // later: AndroidAchievementManager, BondManager
  m.progression.Teardown();
  // later: EventServerMessageHandler, GenericServerMessageHandler, ServerMessageManager
  m.globalConfig.Teardown();
  m.options.Teardown();
  // later: FTUEInputReceiver, FTUEManager
  m.escrow.Teardown();
  m.loginRewards.Teardown();
  m.dailyDrip.Teardown();
  // later: SurvivalModeManager
  m.campaigns.Teardown();
  // later: CutsceneManager, TextScrollManager, TrackingManager, UserAcquisitionManager
  // later: DynamicAnimationLoader, FindDataManager, ChatController
  // later: AllianceJoinController
  SystemPopups::Clear();
  m.ui->Teardown();
  m.errors.GoOffline();
  // later: AnalyticsManager and UserAcquisitionManager end
  m.urls.Teardown();
  m.runtimeVars.Teardown();
}

void OstrelApp::OnRestart() {
  _isRestarting = true;
  // later: KTPlayManager::HideKTPlayWindow
  SwitchToState(std::string(RestartState::StateKey));
  GetNimbralNet().TransactionEngine().Identity().AuthToken.clear();
  GetAssetManager().PurgeCache();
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

// later: StartBatteryMonitoring, StopBatteryMonitoring and IsMonitoringBattery, over a BatteryUsageTool

void OstrelApp::InitializeGameInitPhase() {
  PushPhase(std::make_unique<PhaseGameInit>());
  const auto cover = [&](LayerIndex layer) -> Ref<FadeToColorController> {
    const Ref<Object> made = Layout::Show(std::string(Files::fadeToColorPrefab));
    const Ref<FadeToColorController> fade = made ? made->Get<FadeToColorController>() : nullptr;
    if (fade) _managers->ui->AppendToLayer(layer, *fade);
    return fade;
  };
  _managers->fade = cover(UILayerEnums::FadeToColor);
  _managers->fullscreenFade = cover(UILayerEnums::FullScreenFadeToColor);
}

// --- the frame

void OstrelApp::OnUpdate() {
  Managers& m = *_managers;
  ServerTime::Now = GetNetworkManager().CurrentServerTimeUtc();
  m.options.OnUpdate();
  m.states.OnUpdate();
  // later: the test bot's screen, on five fingers or left Control and A
  m.music.OnUpdate();
  m.sound.OnUpdate();
  // later: FTUEInputReceiver, CutsceneManager
  m.ui->OnUpdate();
  // later: InboxManager, SurvivalModeManager
  m.campaigns.ScheduleManager().OnUpdate();
  m.loadingScreen->OnUpdate();
  // later: BattleManager
}

void OstrelApp::OnLateUpdate() {
  _managers->states.OnLateUpdate();
  _managers->effects.OnLateUpdate();
}

bool OstrelApp::HandleEvent(const IEvent& event) {
  if (event.Is(LoadingScreenUC::LoadingPopupClosedEvent)) OnLoadingPopupClosed();
  // later: "KTPLAY_DEEPLINK_REQUESTED": URLHandler::HandleURL
  // later: InfoServiceInitEvent: the frame-rate overlay
  if (const std::string* text = event.Read(phaseStatusUpdateName)) _phaseUpdateString = *text;
  if (const int32_t* count = event.Read(NetworkManager::EventNetworkBlockingConnectionsChanged)) {
    OnNetworkBlockingConnectionsChanged(*count);
  }
  return false;
}

// The loading screen covers everything: what was below it goes, and the scene phases run for the next scene.
void OstrelApp::OnLoadingPopupClosed() {
  constexpr auto first = static_cast<int32_t>(UILayerEnums::FIRST_GAME_UI);
  constexpr auto last = static_cast<int32_t>(UILayerEnums::LAST_GAME_UI);
  for (int32_t layer = first; layer < last; ++layer) {
    if (layer != static_cast<int32_t>(UILayerEnums::LoadingPopupLayer))
      _managers->ui->DismissAllFromLayer(layer);
  }
  SystemPopups::ShowAbove(UILayerEnums::LoadingPopupLayer);
  PopToPhase<PhaseAfterUserInit>();
}

void OstrelApp::OnNetworkBlockingConnectionsChanged(int32_t count) {
  constexpr UILayerEnums layer = UILayerEnums::BusyConnectionLayer;
  const int32_t before = std::exchange(_currentBlockingConnections, count);
  if (before <= 0 && count > 0) _managers->ui->AppendToLayer(layer, std::string(BusyConnectionPopup::UIKey));
  if (before > 0 && count <= 0) _managers->ui->GetLayer(layer).DismissElementsByType<BusyConnectionPopup>(-1);
}

void OstrelApp::HandleHTTPURLs(const std::string& url, const URLHandler::Arguments&, bool& shouldSwallowURL) {
  Device::OpenUrl(url);
  shouldSwallowURL = true;
}

// Much may have changed meanwhile. The pause counts until it was long enough once.
bool OstrelApp::RelaunchAfterLongPause() {
  if (!CheckBackgroundRelaunch || _applicationPausedAt <= 0 || !GetProfile().IsLoaded()) return false;
  const double elapsed = Clock::SinceStart() - _applicationPausedAt;
  const int32_t threshold = GetGlobalConfig().secondsInBackgroundReInitThreshold;
  LoggingManager::Log("Diffing: " + Json::FormatFloat(static_cast<float>(elapsed)) + " > " +
                      std::to_string(threshold));
  if (elapsed <= threshold) return false;
  _applicationPausedAt = 0;
  const Profile::OnReply answered(this, [this](const Json::Value&) { Relaunch(); });
  GetProfile().SendProfileTransaction("UserController", "GetTransactionBuildVersion", {}, answered);
  return true;
}

void OstrelApp::OnApplicationPause(bool paused) {
  if (const Ref<Phase> phase = GetActivePhase()) phase->OnApplicationPause(paused);
  // later: GachaPurchaseController, UserAcquisitionManager
  if (paused) {
    _applicationPausedAt = Clock::SinceStart();
    // later: AnalyticsManager::OnApplicationPause
    return;
  }
  // later: StoreManagerV2::RequestInAppProductData, AnalyticsManager::OnApplicationResume
  const bool relaunches = RelaunchAfterLongPause();
  GetEventManager().TriggerEvent(ApplicationResumeEventName);
  if (relaunches || NetworkManager::HasPendingSocialAuth) return;
  const auto resend = [this](bool signedIn, NimbralHTTPCode, const Json::Value&) {
    ResendUserInit(signedIn);
  };
  GetNetworkManager().SetSocialPlatformAuthCallback({this, resend});
  // later: OstrelPushNotificationManager::ProcessNotifications and HandleQueuedNotifications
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
  SystemPopups::ShowAbove(std::nullopt);
  // The state that begins may already ask for the next transition.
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

// --- what it owns

RuntimeVarsManager& OstrelApp::GetRuntimeVarsManager() const {
  return _managers->runtimeVars;
}
GlobalConfigManager& OstrelApp::GetGlobalConfig() const {
  return _managers->globalConfig;
}
AllianceConfigManager& OstrelApp::GetAllianceConfigManager() const {
  return _managers->allianceConfig;
}
AnimationStatesByContextManager& OstrelApp::GetAnimationStatesByContextManager() const {
  return _managers->animationStates;
}
ProgressionDataManager& OstrelApp::GetProgressionDataManager() const {
  return _managers->progression;
}
CombatAITuningDataManager& OstrelApp::GetCombatAITuningDataManager() const {
  return _managers->combatAITuning;
}
CurrencyRechargeManager& OstrelApp::GetCurrencyRechargeManager() const {
  return _managers->currencyRecharge;
}
RewardsManager& OstrelApp::GetRewardsManager() const {
  return _managers->rewards;
}
VFXManager& OstrelApp::GetVFXManager() const {
  return _managers->effects;
}
CampaignManager& OstrelApp::GetCampaignManager() const {
  return _managers->campaigns;
}
HeroRankUpController& OstrelApp::GetHeroRankUpController() const {
  return *_managers->heroRanks;
}
HeroGearController& OstrelApp::GetHeroGearController() const {
  return *_managers->heroGear;
}
HeroLevelUpUC& OstrelApp::GetHeroLevelUpController() const {
  return *_managers->heroLevels;
}
HeroSkillTreeController& OstrelApp::GetSkillTreeController() const {
  return *_managers->skillTree;
}
HeroLibraryUIController& OstrelApp::GetHeroLibraryUIController() const {
  return *_managers->heroLibrary;
}
CostManager& OstrelApp::GetCostManager() const {
  return _managers->costs;
}
LoginRewardManager& OstrelApp::GetLoginRewardManager() const {
  return _managers->loginRewards;
}
EscrowManager& OstrelApp::GetEscrowManager() const {
  return _managers->escrow;
}
DailyDripStaticDataManager& OstrelApp::GetDailyDripStaticDataManager() const {
  return _managers->dailyDrip;
}
Profile& OstrelApp::GetProfile() const {
  return _managers->profile;
}
ColorManager& OstrelApp::GetColorManager() const {
  return _managers->colors;
}
CharacterAttributeIndex& OstrelApp::GetCharacterAttributeIndex() const {
  return _managers->characters;
}
ChatConfigManager& OstrelApp::GetChatConfigManager() const {
  return _managers->chatConfig;
}
OnlineTroubles& OstrelApp::GetOnlineTroubles() const {
  return _managers->troubles;
}
LocalizationManager& OstrelApp::GetLocalizationManager() const {
  return _managers->localization;
}
PreloadManager& OstrelApp::GetPreloadManager() const {
  return _managers->preload;
}
LoadingScreenManager& OstrelApp::GetLoadingScreenManager() const {
  return _managers->loadingScreens;
}
LoadingScreenUC& OstrelApp::GetLoadingScreenController() const {
  return *_managers->loadingScreen;
}
BundledAtlasManager& OstrelApp::GetBundledAtlasManager() const {
  return _managers->bundledAtlases;
}
MusicManager& OstrelApp::GetMusicManager() const {
  return _managers->music;
}
SoundManager& OstrelApp::GetSoundManager() const {
  return _managers->sound;
}
GameStateManager& OstrelApp::GetGameStateManager() const {
  return _managers->states;
}
OptionsManager& OstrelApp::GetOptionsManager() const {
  return _managers->options;
}
SkyholmRoomManager& OstrelApp::GetSkyholmRoomManager() const {
  return _managers->rooms;
}
SuggestionsManager& OstrelApp::GetSuggestionsManager() const {
  return _managers->suggestions;
}
IRandomNumberGenerator& OstrelApp::GetRandomNumberGenerator() const {
  return *_managers->random;
}
UISoundManager& OstrelApp::GetUISoundManager() const {
  return _managers->uiSounds;
}
UIManager& OstrelApp::GetUIManager() const {
  return *_managers->ui;
}
PopupManager& OstrelApp::GetPopupManager() const {
  return GetUIManager().GetPopupManager();
}
BadgeManager& OstrelApp::GetBadgeManager() const {
  return _managers->badges;
}
URLHandler& OstrelApp::GetURLHandler() const {
  return _managers->urls;
}
Ref<FadeToColorController> OstrelApp::GetFadeToColor() const {
  return _managers->fade;
}
Ref<FadeToColorController> OstrelApp::GetFullscreenFadeToColor() const {
  return _managers->fullscreenFade;
}
SkyholmV2Controller& OstrelApp::GetSkyholmController() const {
  return *_managers->skyholm;
}
