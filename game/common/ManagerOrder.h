#pragma once

#include <string_view>

// The order in which the managers run each step. Managers that do not have the step are skipped.
namespace ManagerOrder {

// Stands for all managers that no list of the same step names. A new manager needs a line in this file only
// if it must come before another one.
constexpr std::string_view others = "*";

// --- set-up, at the start and at every restart

// Before the event bus and the network exist.
constexpr std::string_view preSetUp[] = {
    "URLHandler",
    "OptionsManager",
    "ServerMessageManager",
    "GenericServerMessageHandler",
    "EventServerMessageHandler",
    "GlobalConfigManager",
};

// Once the identity of the device is known.
constexpr std::string_view analytics[] = {
    "AnalyticsManager",
};

constexpr std::string_view ui = "UIManager";

// After the online services have started.
constexpr std::string_view setUpBeforeScene[] = {
    "OnlineTroubles",
    "RuntimeVarsManager",
    "PurchaseManager",
    "OstrelLocalNotificationDataManager",
    "OstrelLocalNotificationQueue",
    "StoreManagerV2",
    "BadgeManager",
    "BondManager",
    "AndroidAchievementManager",
    "LoginRewardManager",
    "InboxManager",
};

// While the first scene is loading.
constexpr std::string_view setUp[] = {
    "VFXManager",
    "GameStateManager",
    "MusicManager",
    "SoundManager",
    "UISoundManager",
    "MessageTemplateManager",
    "BattleManager",
    "RewardsManager",
    "LocalizationManager",
    "SuggestionsManager",
    "FTUEManager",
    "FTUEInputReceiver",
    "EscrowManager",
    "SurvivalModeManager",
    "CampaignManager",
    "CutsceneManager",
    "TextScrollManager",
    "DynamicAnimationLoader",
    "OstrelPushNotificationManager",
    "HeroRankUpController",
    "HeroStatsUC",
    "HeroLevelUpUC",
    "HeroPrestigeUC",
    "HeroGearController",
    "MissionsUC",
    "LoadingScreenUC",
    "RateMeUIController",
    "GachaPurchaseController",
    "DailySpinUIController",
    "HeroSkillTreeController",
    "SkyholmV2Controller",
    "BattleUIController",
    "PvpUIController",
    "AllianceController",
    "AllianceMissionController",
    "VersusUIController",
    "HeroLibraryUIController",
    "FindDataManager",
    "ChatController",
    "KTPlayManager",
    "BonusPvPCharacterScheduleManager",
    "AllianceJoinController",
    others,
};

// Once the server's environment has been discovered.
constexpr std::string_view withEnvironment[] = {
    "UserAcquisitionManager",
    "TrackingManager",
};

// Every set-up makes new ones. They are found by their names.
constexpr std::string_view gameStates[] = {
    "EmptyState",
    "StallState",
    "RestartState",
    "SkyholmState",
    "CombatSummaryState",
    "AssetViewerState",
    "ChoreographyToolState",
    "TurnBasedCombatReadyState",
    "TurnBasedCombatReplayState",
    "TurnBasedCombatCameraIntroState",
    "TurnBasedCombatState",
    "FTUEIntroScrollLoadState",
};

// --- data files, while the asset system is open

// The order in which the managers request their files.
constexpr std::string_view loadData[] = {
    "CurrencyRechargeManager",
    "CostManager",
    "MessageTemplateManager",
    "SkyholmRoomManager",
    "SuggestionsManager",
    "AnimationStatesByContextManager",
    "ProgressionDataManager",
    "LoginRewardManager",
    "InboxManager",
    "UISoundManager",
    "FTUEManager",
    "OstrelLocalNotificationDataManager",
    "CombatAITuningDataManager",
    "DailyDripStaticDataManager",
    "SoundManager",
    "MusicManager",
    "ChatConfigManager",
    "KTPlayManager",
    "AllianceConfigManager",
    "AndroidAchievementManager",
    "LoadingScreenManager",
    "InboxDisplayFormatManager",
    "RateMeUIManager",
    "ColorManager",
    "SurvivalModeConfig",
    "SurvivalRewardsManager",
    "CharacterAttributeIndex",
    others,
};

constexpr std::string_view unloadData[] = {
    others, "ColorManager", "SurvivalModeConfig", "SurvivalRewardsManager", "CharacterAttributeIndex",
};

// --- every frame

constexpr std::string_view update[] = {
    "OptionsManager",  "GameStateManager", "MusicManager", "SoundManager",        "FTUEInputReceiver",
    "CutsceneManager", "UIManager",        "InboxManager", "SurvivalModeManager", "CampaignManager",
    "LoadingScreenUC", "BattleManager",    others,
};

constexpr std::string_view lateUpdate[] = {
    "GameStateManager",
    "VFXManager",
    others,
};

// --- teardown

// While the application still receives events.
constexpr std::string_view tearDownFirst[] = {
    others,
    "OstrelPushNotificationManager",
    "GameStateManager",
    "HeroRankUpController",
    "HeroStatsUC",
    "HeroLevelUpUC",
    "HeroGearController",
    "MissionsUC",
    "LoadingScreenUC",
    "RateMeUIController",
    "GachaPurchaseController",
    "DailySpinUIController",
    "HeroSkillTreeController",
    "BattleUIController",
    "PvpUIController",
    "AllianceMissionController",
    "AllianceController",
    "HeroLibraryUIController",
    "VersusUIController",
    "SkyholmV2Controller",
};

constexpr std::string_view tearDown[] = {
    "OnlineTroubles",
    "LoadingScreenManager",
    "InboxDisplayFormatManager",
    "RateMeUIManager",
    "StoreManagerV2",
    "BadgeManager",
    "VFXManager",
    "OstrelLocalNotificationDataManager",
    "OstrelLocalNotificationQueue",
    "PurchaseManager",
    "MusicManager",
    "SoundManager",
    "UISoundManager",
    "MessageTemplateManager",
    "CurrencyRechargeManager",
    "LocalizationManager",
    "RewardsManager",
    "BattleManager",
    "SkyholmRoomManager",
    "SuggestionsManager",
    "AndroidAchievementManager",
    "BondManager",
    "ProgressionDataManager",
    "EventServerMessageHandler",
    "GenericServerMessageHandler",
    "ServerMessageManager",
    "GlobalConfigManager",
    "OptionsManager",
    "FTUEInputReceiver",
    "FTUEManager",
    "EscrowManager",
    "LoginRewardManager",
    "DailyDripStaticDataManager",
    "SurvivalModeManager",
    "CampaignManager",
    "CutsceneManager",
    "TextScrollManager",
    "TrackingManager",
    "UserAcquisitionManager",
    "DynamicAnimationLoader",
    "FindDataManager",
    "ChatController",
    "KTPlayManager",
    "BonusPvPCharacterScheduleManager",
    "AllianceJoinController",
    "UIManager",
};

// Once errors are no longer reported to the server.
constexpr std::string_view tearDownLast[] = {
    "AnalyticsManager",
    "URLHandler",
    "RuntimeVarsManager",
};

}  // namespace ManagerOrder
