#pragma once

#include "json/Standard.h"

// The names of all files, layouts and scenes that the code uses, so that no feature contains a path.
struct Files {
  // --- formats of numbers, for Culture::Format
  static constexpr const char* StandardNumberFormat = "N0";
  static constexpr const char* SingleDecimalNumberFormat = "N1";
  static constexpr const char* TwoDecimalNumberFormat = "N2";

  // --- start-up, in the package
  static constexpr const char* appProxyPrefab = "Prefabs/AppProxy";
  static constexpr const char* gamePhasesFile = "Data/GamePhases";
  static constexpr const char* uiPrefabPaths = "Data/UIPrefabPaths";
  static constexpr const char* uiRootPrefab = "Prefabs/UIRoot";
  static constexpr const char* buildNumberFile = "Data/BuildNumber";
  static constexpr const char* versionedFilesConfig = "Data/VersionedFiles";
  static constexpr const char* androidBundlePreloadList = "Data/AndroidBundlesToPreload";
  static constexpr const char* bundlePreloadList = "Data/BundlesToPreload";
  static constexpr const char* listOfBundlesPackagedWithBinary = "Data/BundlesToPackageWithBinary";
  static constexpr const char* defaultProfileFilename = "Data/DefaultProfile";
  static constexpr const char* staticBattleAssetsFile = "Data/StaticBattleAssets";
  static constexpr const char* tollanAnalyticsFingerprintFile = "Data/SchemaFingerprints";
  static constexpr const char* creditsFile = "Data/Credits";

  // --- on the device
  static constexpr const char* localProfileFilename = "LocalProfile.txt";
  static constexpr const char* experimentVariantDataSaveFile = "ExperimentData.json";

  // --- manifests: {0} is the version, {1} the player type or platform
  static constexpr const char* assetManifestFile = "Assets.manifest.{0}.{1}.bin";
  static constexpr const char* dataManifestFile = "Data.manifest.{0}.{1}.bin";
  static std::string Manifest(std::string file, const std::string& version, const std::string& playerType) {
    file.replace(file.find("{0}"), 3, version);
    return file.replace(file.rfind("{1}"), 3, playerType);
  }

  // --- data of features, by name through the data manager
  static constexpr const char* ParatureIDs = "ParatureIDs";
  static constexpr const char* AllianceEmblemNames = "AllianceEmblemNames";
  static constexpr const char* persistentHandleAssetList = "PersistentHandleAssets";
  static constexpr const char* textColorConfig = "Colors";
  static constexpr const char* textSurvivalModeRewards = "SurvivalModeRewardTiers";
  static constexpr const char* textSurvivalModeConfig = "SurvivalModeConf";
  static constexpr const char* characterAttributeIndex = "CharacterIndex";
  static constexpr const char* LoadingScreenConfigFile = "LoadingScreens";
  static constexpr const char* InboxMessageDisplayFormatsFile = "InboxDisplayFormats";
  static constexpr const char* RateMeConfigFile = "RateMePopup";
  static constexpr const char* protoDBFile = "ProtoDB";
  static constexpr const char* protoDBMetaFile = "ProtoDBMetadata";
  static constexpr const char* upgradesFile = "Upgrades";
  static constexpr const char* currencyRechargeFile = "CurrencyRecharge";
  static constexpr const char* costsFile = "Costs";
  static constexpr const char* localNotifsFile = "LocalNotifs";
  static constexpr const char* androidNotificationChannels = "AndroidNotificationChannels";
  static constexpr const char* combatAITuning = "CombatAITuning";
  static constexpr const char* dailyDripFile = "DailyDrip";
  static constexpr const char* messageTemplatesFile = "MessageTemplates";
  static constexpr const char* iapCatalog_GooglePlayFile = "IAPCatalog_GooglePlay";
  static constexpr const char* iapCatalog_iTunesFile = "IAPCatalog_iTunes";
  static constexpr const char* skyholmRoomsFile = "SkyholmRooms";
  static constexpr const char* suggestionsFile = "ScreenSuggestions";
  static constexpr const char* animationStatesByContextFile = "AnimationStatesByContext";
  static constexpr const char* storeRefreshCostFile = "StoreRefreshes";
  static constexpr const char* qualitySettingsFile = "QualitySettings";
  static constexpr const char* uiSoundFile = "UISounds";
  static constexpr const char* ftueFile = "FTUE";
  static constexpr const char* achievementDataFile = "AndroidAchievements";
  static constexpr const char* loginRewardDataFile = "LoginRewards";
  static constexpr const char* cutscenesFile = "CutsceneToc";
  static constexpr const char* audioConfigFile = "AudioConfig";
  static constexpr const char* chatConfigFile = "ChatConfig";
  static constexpr const char* ktPlayConfigFile = "KTPlayConfig";
  static constexpr const char* allianceConfigFile = "AllianceConfig";

  // --- the tables of the game's progress
  static constexpr const char* heroFile = "Heroes";
  static constexpr const char* heroStatsFile = "HeroStats";
  static constexpr const char* masteryFile = "Mastery";
  static constexpr const char* classStatsFile = "ClassStats";
  static constexpr const char* statsConfigFile = "StatConfig";
  static constexpr const char* aiProfileFile = "CharacterAIProfiles";
  static constexpr const char* heroLevelCost = "HeroLevelCost";
  static constexpr const char* gearLevelFile = "GearLevel";
  static constexpr const char* characterGearFile = "CharacterGear";
  static constexpr const char* characterViewfile = "CharacterView";
  static constexpr const char* moveDataFile = "Moves";
  static constexpr const char* bondFile = "Bonds";
  static constexpr const char* statusEffectDetailsFile = "StatusEffectDetails";
  static constexpr const char* prestigeConfig = "PrestigeConfig";
  static constexpr const char* findDataTableFile = "FindTableData";
  static constexpr const char* battleShardDataFile = "BattleShardData";
  static constexpr const char* battleRefreshCostDataFile = "BattleRefreshCosts";
  static constexpr const char* battleSpecialConditionsDataFile = "BattleSpecialConditions";
  static constexpr const char* unlockableObjectsDataFile = "UnlockableObjects";
  static constexpr const char* pvpLadderDataFile = "ArenaLadder";
  static constexpr const char* rollingLeaderboardDataFile = "RollingLeaderboard";

  // --- texts
  static constexpr const char* localizedTextToLanguageMapping = "LocalizedTextToLanguageMapping";
  static constexpr const char* localizationBinDir = "LocalizationBin";
  static constexpr const char* defaultStringsFile = "Strings_Default.txt";
  static constexpr const char* englishStringsFile = "Strings_EN.txt";
  static constexpr const char* englishStringsCompiledFolder = "Strings_EN";
  static constexpr const char* englishStringsCompiledFile = "Strings_EN.bytes";
  static constexpr const char* englishStringsNonCompiledFolder = "Localization";
  static constexpr const char* englishStringsNonCompiledFile = "Strings_EN.txt";

  // --- records and kinds that the game knows by name
  static constexpr const char* secondMapProtoID = "proto_map_campaign1_chapter2_normal";
  static constexpr const char* GearFragment = "GearFragment";

  // --- scenes, and the objects in them
  static constexpr const char* deviceLoadingScene = "StartScene";
  static constexpr const char* launchScene = "SkyholmV5_Scene";
  static constexpr const char* androidSplashScreenPrefabName = "Prefabs/Android/AndroidSplashScreen";
  static constexpr const char* fadeToColorPrefab = "Prefabs/UI/FadeToColorUI";
  static constexpr const char* basePerformerPrefab = "Prefabs/BasePerformer";
  static constexpr const char* baseTacticalPerformerPrefab = "Prefabs/BaseTacticalPerformer";
  static constexpr const char* marketCardManagerPrefab = "Prefabs/MarketCardManager";
  static constexpr const char* blankCharacterPrefab = "Prefabs/Character_Loading_Idle_Orange";
  static constexpr const char* mapManagerPrefab = "Prefabs/MapManager";

  // --- over a battle or the map
  static constexpr const char* targetSelectPrefab = "Prefabs/UI/RPGTargetSelect";
  static constexpr const char* floatingCombatTextPrefabName = "Prefabs/UI/FloatingCombatText";
  static constexpr const char* nodeTimer = "Prefabs/UI/NodeTimerUI";
  static constexpr const char* healthBar = "Prefabs/UI/HealthBar";
  static constexpr const char* speedBar = "Prefabs/UI/SpeedBar";
  static constexpr const char* statusEffect = "Prefabs/UI/CharacterStatusEffect";
  static constexpr const char* affinityMatchDoinker = "Prefabs/UI/RPGTargetSelect";
  static constexpr const char* shieldbar = "Prefabs/UI/ShieldBar";
  static constexpr const char* combatText = "Prefabs/UI/CombatText";
  static constexpr const char* combatantTargetRing = "Prefabs/Fx/RPGAbilitySelectRing";

  // --- cards and elements
  static constexpr const char* masteryIconPrefab = "Prefabs/UI/MasteryIcon";
  static constexpr const char* prefabCardRarity0 = "Card01_Common_prfb";
  static constexpr const char* prefabCardRarity1 = "Card02_Uncommon_prfb";
  static constexpr const char* prefabCardRarity2 = "Card03_Rare_prfb";
  static constexpr const char* prefabCardRarity3 = "Card04_VeryRare_prfb";
  static constexpr const char* prefabCardRarity4 = "Card05_UltraRare_prfb";
  static constexpr const char* prefabElementGem = "GemAssemblerPrefab";
  static constexpr const char* prefabNameElementGear = "GearElementV2";
  static constexpr const char* prefabNameElementRecipe = "RecipeElementV2";
  static constexpr const char* prefabNameElementXP = "XPElementV2";
  static constexpr const char* prefabShardPortrait = "PortraitFrame";

  // --- rows of leaderboards
  static constexpr const char* prefabLeaderboardItem = "Prefabs/UI/LeaderboardItem";
  static constexpr const char* prefabLeaderboardRulesItem = "Prefabs/UI/LeaderboardRulesItem";
  static constexpr const char* prefabLeaderboardRulesItemCurrency = "Prefabs/UI/LeaderboardRulesItemCurrency";
  static constexpr const char* prefabLeaderboardRulesItemHero = "Prefabs/UI/LeaderboardRulesItemHero";
  static constexpr const char* prefabLeaderboardItemDefault = "Prefabs/UI/LeaderboardItemDefault";

  // --- icons, by kind and size
  static constexpr const char* emblemPrefab = "Prefabs/UI/AllianceEmblem";
  static constexpr const char* abilityPrefab_95 = "Prefabs/UI/Ability_95";
  static constexpr const char* gearPrefab_95 = "Prefabs/UI/ItemGear_95";
  static constexpr const char* gearPrefab_200 = "Prefabs/UI/ItemGear_200";
  static constexpr const char* heroShardPrefab_52 = "Prefabs/UI/HeroShard_52";
  static constexpr const char* heroShardPrefab_95 = "Prefabs/UI/HeroShard_95";
  static constexpr const char* xpPrefab_52 = "Prefabs/UI/Xp_52";
  static constexpr const char* xpPrefab_95 = "Prefabs/UI/Xp_95";
  static constexpr const char* matPrefab_52 = "Prefabs/UI/Mat_52";
  static constexpr const char* matPrefab_95 = "Prefabs/UI/Mat_95";
  static constexpr const char* matPrefab_200 = "Prefabs/UI/Mat_200";
  static constexpr const char* currencyPrefab_52 = "Prefabs/UI/Currency_52";
  static constexpr const char* currencyPrefab_95 = "Prefabs/UI/Currency_95";
  static constexpr const char* heroPrefab_70 = "Prefabs/UI/HeroPickerFragment_70";
  static constexpr const char* heroPrefab_95 = "Prefabs/UI/HeroPickerFragment_95";
  static constexpr const char* heroPrefab_125 = "Prefabs/UI/HeroPickerFragment_125";
  static constexpr const char* heroPrefab_200 = "Prefabs/UI/HeroPickerFragment_172";
  static constexpr const char* heroCharacterPrefab_95 = "Prefabs/UI/HeroCharacter_95";
  static constexpr const char* ascensionPrefab_95 = "Prefabs/UI/AscensionPoint_95";
  // Finds one of these by the name of its constant, such as "matPrefab_95".
  static std::optional<std::string> Find(std::string_view entry);

  // --- where content is authored
  static constexpr const char* combatChoreographyPrefabFolder = "Assets/Prefabs/CombatChoreography";
  static constexpr const char* combatCameraPrefabFolder = "Assets/Prefabs/CombatCamera";
  static constexpr const char* abilityCameraPrefabFolder = "Assets/Prefabs/AbilityCamera";
  static constexpr const char* assetBundleDirectoriesFile = "Assets/Config/AssetBundleBuildConfig.txt";
  static constexpr const char* dataBundleDirectoriesFile = "Assets/Config/DataBundleBuildConfig.txt";
  static constexpr const char* dataInAssetsDir = "Assets/Data";
  static constexpr const char* dataSourceDir = "Data/Source";
  static constexpr const char* dataStagingDir = "Data/Staging";
  static constexpr const char* storePath = "../Data/Source/Server";
};

// The kinds of content versions. Each is the key both in the preferences and in the server's reply.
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
