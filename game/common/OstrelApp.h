#pragma once

#include "game/cellar/URLHandler.h"
#include "game/shell/BaseApp.h"
#include "game/shell/GameStateManager.h"

class AllianceConfigManager;
class AllianceController;
class AllianceJoinController;
class AllianceMissionController;
class AnalyticsManager;
class AndroidAchievementManager;
class AnimationStatesByContextManager;
class BadgeManager;
class BatteryMonitor;
class BattleManager;
class BattleUIController;
class BondManager;
class BonusPvPCharacterScheduleManager;
class BundledAtlasManager;
class CampaignManager;
class CharacterAttributeIndex;
class ChatConfigManager;
class ChatController;
class ColorManager;
class CombatAITuningDataManager;
class CostManager;
class CurrencyRechargeManager;
class CutsceneManager;
class DailyDripStaticDataManager;
class DailySpinUIController;
class DynamicAnimationLoader;
class ErrorReporter;
class EscrowManager;
class EventServerMessageHandler;
class FTUEManager;
class FadeToColorController;
class FindDataManager;
class GachaPurchaseController;
class GenericServerMessageHandler;
class GlobalConfigManager;
class HeroGearController;
class HeroLevelUpUC;
class HeroLibraryUIController;
class HeroPrestigeUC;
class HeroRankUpController;
class HeroSkillTreeController;
class HeroStatsUC;
class IRandomNumberGenerator;
class InboxDisplayFormatManager;
class InboxManager;
class KTPlayManager;
class LoadingScreenManager;
class LoadingScreenUC;
class LocalizationManager;
class LoginRewardManager;
class Managers;
class MessageTemplateManager;
class MissionsUC;
class MusicManager;
class OnlineTroubles;
class OptionsManager;
class OstrelLocalNotificationDataManager;
class OstrelLocalNotificationQueue;
class OstrelPushNotificationManager;
class PopupManager;
class PreloadManager;
class Profile;
class ProgressionDataManager;
class PurchaseManager;
class PvpUIController;
class RateMeUIController;
class RateMeUIManager;
class RewardsManager;
class RuntimeVarsManager;
class ServerMessageManager;
class SkyholmRoomManager;
class SkyholmV2Controller;
class SoundManager;
class StoreManagerV2;
class SuggestionsManager;
class SurvivalModeConfig;
class SurvivalModeManager;
class SurvivalRewardsManager;
class TextScrollManager;
class TrackingManager;
class UIManager;
class UISoundManager;
class UserAcquisitionManager;
class VFXManager;
class VersusUIController;

// The application. It owns every manager and feature controller for as long as it lives, and sets them up,
// tears them down and restarts them in place. All other code gets them through Instance() and these getters,
// and includes the header of the one it needs.
class OstrelApp final : public BaseApp, public IEventListener {  // app/
 public:
  static constexpr EventName<std::string> phaseStatusUpdateName{"StatusUpdate"};
  static constexpr EventName<> ApplicationResumeEventName{"ApplicationResumeEvent"};

  static Ref<OstrelApp> Instance();  // null while there is no application
  static Ref<Object> Host();         // the object it belongs to, which outlives scenes and restarts; or null

  OstrelApp();
  ~OstrelApp() override;

  std::string_view AppName() const override { return "Ostrel"; }
  bool HandleEvent(const IEvent& event) override;

  // The component on which the application's routines run.
  Component& CoroutineRunner() const;
  void SetCoroutineRunner(Component& runner);  // stops what runs on it already
  // Runs the action after this many frames have ended; with 0, at once. Start it on the runner.
  static Routine DoAfterFrames(int32_t frames, Action<> action);

  // Saves a picture of the screen in the data folder. Start it on the runner.
  static Routine CaptureScreenshot();
  // Deletes the files of the data folder and all downloaded bundles, and quits.
  static void FullClearData();
  static void OnQuitApplication();
  static int64_t GetFreeDiskSpace();  // in bytes

  void InitializeGameInitPhase();
  void OnApplicationPause(bool paused);
  bool IsRestarting() const { return _isRestarting; }  // also while it quits
  bool IsBusyConnecting() const { return _currentBlockingConnections != 0; }
  // Whether a scene has been shown since the last set-up.
  bool HasGottenThroughLoad() const { return _hasGottenThroughLoad; }
  void SetHasGottenThroughLoad(bool has) { _hasGottenThroughLoad = has; }
  const std::string& PhaseUpdateString() const { return _phaseUpdateString; }  // what the boot is doing

  // --- states and scenes
  void SwitchToState(const std::string& name, std::any param = {}, bool forceTransition = false);
  void SetDefaultSceneAndState(std::string scene, std::string state);
  void SwitchToDefaultState();
  // The change of scene that is in progress, if any.
  const std::optional<TransitionInfo>& GetNextTransition() const { return _nextTransition; }
  void OverrideNextTransition(const TransitionInfo& transition) override { _nextTransition = transition; }
  void TriggerTransition(const TransitionInfo& transition) override;
  void FinishSceneLoad();  // once the scene is loaded: enters its state
  // The cover that hides a change of scene. Before the first scene it hides everything, later only the scene.
  Ref<FadeToColorController> GetSceneCover() const;

  // --- failures that no feature handles: a pop-up tells the player, and offers a way out
  void HandleLoadingError(const std::string& error);
  int32_t ShowOOSPopup();  // the game and the server no longer agree
  void AssetSystemPanic(const std::string& error);
  void WarnOfLittleMemory();
  bool CheckFreeDiskSpace();  // once there was too little, it stays false
  void EnterStalledFlow();    // stops the boot and the game state behind a pop-up
  void PopToStalledPhase();

  OnlineTroubles& GetOnlineTroubles() const;

  // --- the server
  // Shows the notice that a reply asks for, such as one about an update. False if the player cannot go on.
  bool GateCheck(const Json::Value& result);
  void HandleUserInit(const Json::Value& result);  // of the "UserInit" reply
  void SetupServerEnvironment();                   // once it has been discovered
  void SetupGlobalConfig(const Json::Value& config);
  // If this is not the one in use, restarts with the first identity that this device ever had.
  void UpdateUUID(const std::string& uuid);
  // The beginning of the device's UUID, enough to tell it from others. The full UUID would log the player in.
  std::string GetMaskedUUID() const;
  // `count` is the number of transactions that the player is waiting for.
  void OnNetworkBlockingConnectionsChanged(int32_t count);

  // --- which build this is
  const std::string& GetBuildNumber();
  const std::string& GetBuildId() const;
  const std::string& GetVersionNumber() const;

  // --- what it owns. Each manager defines its getter in its own file (Managed.h). A getter that returns a
  // Ref may return null; all others throw if the manager does not exist.
  Managers& GetManagers() const { return *_managers; }
  RuntimeVarsManager& GetRuntimeVarsManager() const;
  UIManager& GetUIManager() const;
  PopupManager& GetPopupManager() const;
  BadgeManager& GetBadgeManager() const;
  BonusPvPCharacterScheduleManager& GetBonusPvPCharacterScheduleManager() const;
  TrackingManager& GetTrackingManager() const;
  LocalizationManager& GetLocalizationManager() const;
  ServerMessageManager& GetServerMessageManager() const;
  GlobalConfigManager& GetGlobalConfig() const;
  AllianceConfigManager& GetAllianceConfigManager() const;
  PreloadManager& GetPreloadManager() const;
  RateMeUIManager& GetRateMeUIManager() const;
  CurrencyRechargeManager& GetCurrencyRechargeManager() const;
  CostManager& GetCostManager() const;
  MessageTemplateManager& GetMessageTemplateManager() const;
  LoadingScreenManager& GetLoadingScreenManager() const;
  BattleManager& GetBattleManager() const;
  RewardsManager& GetRewardsManager() const;
  VFXManager& GetVFXManager() const;
  Ref<AnalyticsManager> GetAnalyticsManager() const;
  Ref<UserAcquisitionManager> GetUserAcquisitionManager() const;
  PurchaseManager& GetPurchaseManager() const;
  AndroidAchievementManager& GetAndroidAchievementManager() const;
  GameStateManager& GetGameStateManager() const;
  MusicManager& GetMusicManager() const;
  SoundManager& GetSoundManager() const;
  UISoundManager& GetUISoundManager() const;
  OptionsManager& GetOptionsManager() const;
  SkyholmRoomManager& GetSkyholmRoomManager() const;
  SuggestionsManager& GetSuggestionsManager() const;
  BondManager& GetBondManager() const;
  AnimationStatesByContextManager& GetAnimationStatesByContextManager() const;
  StoreManagerV2& GetStoreManagerV2() const;
  KTPlayManager& GetKTPlayManager() const;
  GenericServerMessageHandler& GetGenericServerMessageHandler() const;
  EventServerMessageHandler& GetEventServerMessageHandler() const;
  ProgressionDataManager& GetProgressionDataManager() const;
  LoginRewardManager& GetLoginRewardManager() const;
  InboxManager& GetInboxManager() const;
  InboxDisplayFormatManager& GetInboxDisplayFormatManager() const;
  Ref<FadeToColorController> GetFadeToColor() const { return _fade; }
  Ref<FadeToColorController> GetFullscreenFadeToColor() const { return _fullscreenFade; }
  CutsceneManager& GetCutsceneManager() const;
  TextScrollManager& GetTextScrollManager() const;
  Profile& GetProfile() const;
  FTUEManager& GetFTUEManager() const;
  EscrowManager& GetEscrowManager() const;
  SurvivalModeManager& GetSurvivalModeManager() const;
  SurvivalModeConfig& GetSurvivalModeConfig() const;
  SurvivalRewardsManager& GetSurvivalRewardsManager() const;
  CampaignManager& GetCampaignManager() const;
  BundledAtlasManager& GetBundledAtlasManager() const;
  ColorManager& GetColorManager() const;
  CharacterAttributeIndex& GetCharacterAttributeIndex() const;
  IRandomNumberGenerator& GetRandomNumberGenerator() const;
  URLHandler& GetURLHandler() const;
  DynamicAnimationLoader& GetDynamicAnimationLoader() const;
  OstrelLocalNotificationDataManager& GetLocalNofitDataManager() const;
  CombatAITuningDataManager& GetCombatAITuningDataManager() const;
  OstrelLocalNotificationQueue& GetLocalNofitQueue() const;
  OstrelPushNotificationManager& GetPushNotifManager() const;
  DailyDripStaticDataManager& GetDailyDripStaticDataManager() const;
  FindDataManager& GetFindDataManager() const;
  ChatConfigManager& GetChatConfigManager() const;
  ChatController& GetChatController() const;
  AllianceController& GetAllianceController() const;
  AllianceMissionController& GetAllianceMissionController() const;
  AllianceJoinController& GetAllianceJoinController() const;
  HeroRankUpController& GetHeroRankUpController() const;
  HeroStatsUC& GetHeroStatsController() const;
  HeroLevelUpUC& GetHeroLevelUpController() const;
  HeroPrestigeUC& GetHeroPrestigeController() const;
  HeroGearController& GetHeroGearController() const;
  MissionsUC& GetMissionsController() const;
  LoadingScreenUC& GetLoadingScreenController() const;
  BattleUIController& GetBattleUIController() const;
  RateMeUIController& GetRateMeController() const;
  GachaPurchaseController& GetGachaPurchaseController() const;
  DailySpinUIController& GetDailySpinUIController() const;
  HeroSkillTreeController& GetSkillTreeController() const;
  PvpUIController& GetPvpUIController() const;
  HeroLibraryUIController& GetHeroLibraryUIController() const;
  VersusUIController& GetVersusUIController() const;
  SkyholmV2Controller& GetSkyholmController() const;
  Ref<BatteryMonitor> GetBatteryMonitor() const;

 protected:
  void OnPreSetup() override;
  void OnSetup() override;
  void OnTeardown() override;
  void OnUpdate() override;
  void OnLateUpdate() override;
  void OnRestart() override;
  void OnPhaseFailed() override;

 private:
  std::string T(const std::string& textId) const;
  void SetupDeviceIdentity();
  void StartOnlineServices();
  void OnLoadingPopupClosed();
  bool RelaunchAfterLongPause();
  void RelaunchIfDue();
  void ResendUserInit(bool signedIn);
  void HandleHTTPURLs(const std::string& url, const URLHandler::Arguments& query, bool& shouldSwallowURL);

  std::unique_ptr<ErrorReporter> _errors;
  std::unique_ptr<Managers> _managers;
  Ref<FadeToColorController> _fade, _fullscreenFade;

  Ref<Component> _runner;
  Json::Value _config;  // "GlobalConfig.txt"
  std::string _defaultScene, _defaultState;
  std::optional<TransitionInfo> _nextTransition;
  std::string _phaseUpdateString;
  int32_t _currentBlockingConnections = 0;
  bool _isRestarting = false;
  bool _hasGottenThroughLoad = false;

  double _applicationPausedAt = 0;  // 0: nothing to check on the next resume
  bool _isRelaunchDue = false;
  bool _hasFoundInsufficientSpace = false;
  double _lastCheckedDiskAt = -100;
  std::optional<std::string> _cachedBuildNumber;
};
