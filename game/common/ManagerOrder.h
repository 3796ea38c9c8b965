#pragma once

#include <string_view>

// In which order the managers take their steps. A manager that has no such step lets its turn pass.
namespace ManagerOrder {

// The turn of all whom no list of that step names: a new manager needs a line here only if it must come
// before another one.
constexpr std::string_view others = "*";

// --- set-up, at the start and at every restart

// Before the event bus and the network are there.
constexpr std::string_view preSetUp[] = {
    "URLHandler",
    "OptionsManager",
    "ServerMessageManager",
    "GenericServerMessageHandler",
    "EventServerMessageHandler",
    "GlobalConfigManager",
};

// Once the device knows who it is.
constexpr std::string_view analytics[] = {
    "AnalyticsManager",
};

constexpr std::string_view ui = "UIManager";

// With the online services started.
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

// With the first scene on its way.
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

// Made anew by every set-up, each found by its name.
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

// In this order the files arrive.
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

// While the application still listens.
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
