#pragma once

#include "json/Standard.h"

// The names of all files, layouts and scenes that the game itself asks for, so that no feature spells a path.
struct Files {
  // --- start-up, in the package
  static constexpr const char* gamePhasesFile = "Data/GamePhases";
  static constexpr const char* buildNumberFile = "Data/BuildNumber";
  static constexpr const char* versionedFilesConfig = "Data/VersionedFiles";
  static constexpr const char* androidBundlePreloadList = "Data/AndroidBundlesToPreload";
  static constexpr const char* bundlePreloadList = "Data/BundlesToPreload";
  static constexpr const char* defaultStringsFile = "Strings_Default.txt";

  // --- manifests: {0} is the version, {1} the player type or platform
  static constexpr const char* assetManifestFile = "Assets.manifest.{0}.{1}.bin";
  static constexpr const char* dataManifestFile = "Data.manifest.{0}.{1}.bin";
  static std::string Manifest(std::string file, const std::string& version, const std::string& playerType) {
    file.replace(file.find("{0}"), 3, version);
    return file.replace(file.rfind("{1}"), 3, playerType);
  }

  // --- data, by name through the data manager
  static constexpr const char* audioConfigFile = "AudioConfig";
  static constexpr const char* LoadingScreenConfigFile = "LoadingScreens";
  static constexpr const char* localizedTextToLanguageMapping = "LocalizedTextToLanguageMapping";
  static constexpr const char* combatAITuning = "CombatAITuning";
  static constexpr const char* costsFile = "Costs";
  static constexpr const char* currencyRechargeFile = "CurrencyRecharge";
  static constexpr const char* dailyDripFile = "DailyDrip";
  static constexpr const char* loginRewardsFile = "LoginRewards";
  static constexpr const char* protoDBFile = "ProtoDB";
  static constexpr const char* qualitySettingsFile = "QualitySettings";
  static constexpr const char* suggestionsFile = "ScreenSuggestions";
  static constexpr const char* characterAttributeIndex = "CharacterIndex";
  static constexpr const char* chatConfigFile = "ChatConfig";
  static constexpr const char* allianceConfigFile = "AllianceConfig";
  static constexpr const char* animationStatesByContextFile = "AnimationStatesByContext";
  static constexpr const char* textColorConfig = "Colors";

  // --- the tables of the game's progress
  static constexpr const char* heroLevelCost = "HeroLevelCost";
  static constexpr const char* prestigeConfig = "PrestigeConfig";
  static constexpr const char* heroStatsFile = "HeroStats";
  static constexpr const char* aiProfileFile = "CharacterAIProfiles";
  static constexpr const char* gearLevelFile = "GearLevel";
  static constexpr const char* characterGearFile = "CharacterGear";
  static constexpr const char* characterViewfile = "CharacterView";
  static constexpr const char* findDataTableFile = "FindTableData";
  static constexpr const char* battleShardDataFile = "BattleShardData";
  static constexpr const char* battleRefreshCostDataFile = "BattleRefreshCosts";
  static constexpr const char* pvpLadderDataFile = "ArenaLadder";
  static constexpr const char* rollingLeaderboardDataFile = "RollingLeaderboard";
  static constexpr const char* battleSpecialConditionsDataFile = "BattleSpecialConditions";
  static constexpr const char* unlockableObjectsDataFile = "UnlockableObjects";
  static constexpr const char* statusEffectDetailsFile = "StatusEffectDetails";
  static constexpr const char* moveDataFile = "Moves";
  static constexpr const char* bondFile = "Bonds";

  // --- in the preferences
  static constexpr const char* experimentVariantDataSaveFile = "ExperimentData.json";

  // --- layouts and scenes
  static constexpr const char* androidSplashScreenPrefabName = "Prefabs/Android/AndroidSplashScreen";
  static constexpr const char* fadeToColorPrefab = "Prefabs/UI/FadeToColorUI";
  static constexpr const char* deviceLoadingScene = "StartScene";
  static constexpr const char* launchScene = "SkyholmV5_Scene";
};

// The kinds of content version: at once the key in the preferences and in the server's answer.
struct Versions {
  static constexpr const char* AssetVersion = "AssetVersion";
  static constexpr const char* DataVersion = "DataVersion";
  static constexpr const char* TransactionVersion = "TransactionVersion";
  static constexpr const char* PlatformVersion = "PlatformVersion";
};

struct AssetVersion {
  // The generation of content that this client reads; sent with every game transaction.
  static constexpr int32_t globalAssetVersion = 22;
};
