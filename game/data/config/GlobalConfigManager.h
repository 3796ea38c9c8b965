#pragma once

#include "game/cellar/BattleWords.h"
#include "game/cellar/Fields.h"
#include "game/cellar/URLHandler.h"
#include "game/data/config/BadgeDefinition.h"
#include "game/data/config/BuildInfoManager.h"
#include "game/data/config/InboxSettings.h"
#include "game/data/config/KnownIds.h"

class XPItemPrototype;

// How the floating texts of a battle move.
JSON_ENUM(CombatTextBehavior, None, FloatUp, FloatDown, Pulse, Bounce, Shake);

JSON_ENUM(AttackSeverity, Normal, Weak, Strong);

// How strong the attacks of one damage type are against the others.
struct Matchup {
  BattleWords::DamageType attacker = BattleWords::DamageType::Unset;
  std::map<BattleWords::DamageType, AttackSeverity> severity;
};

// The game's settings. They start with defaults, which are replaced first by "GlobalConfig.txt" from the
// package, and then by what the server sends. Each source changes only the values that it contains. Always
// read the values here and do not copy them, so that changes take effect at once.
class GlobalConfigManager : public Tracked {
 public:
  // --- launch, scenes and servers
  std::string VantorGameID;
  std::string gameServerEnv;
  std::string assetBaseURL;  // host and path, without protocol
  std::string dataBaseURL;
  bool useLocalAssets = false;
  bool useLocalData = false;
  bool pointDeviceToLocalhost = false;
  AtLeast<1> maxAsyncAssetDownloaders{1};
  AtLeast<0> bundleCacheExpiration{30 * 24 * 60 * 60};
  AssetId launchScene;
  AssetId levelLoadScene;
  ScreenId splashScreenUI;
  std::string debugLanguageOverride;
  bool enableQALanguage = false;
  bool enableFTUE = true;
  Id<CharacterPrototype> ftueFourthHero{"proto_corvanth_s"};    // the first that a new player unlocks
  Id<XPItemPrototype> ftueFirstPage{"proto_xpitem_xpcommon1"};  // the first one for a hero to learn from

  // --- network, device and errors
  AtLeast<0> slowConnectionMs{0};
  AtLeast<0> secondsInBackgroundReInitThreshold{120};
  int64_t freeDiskStorageError = defaultFreeDiskStorageError;
  bool showOOSPopupOnException = false;
  AtLeast<0, float> inactiveTimeToAllowSleep{300};

  // --- the numbers of a battle
  Within<0, 1, float> targetHealPercentage{1};
  AtLeast<1, float> speedThreshold{600};
  int32_t battleRandomSeed = 0;  // 0: each battle is different
  AtLeast<0> maxOverhealFactor{1};
  bool enableHPFix = false;
  std::vector<Matchup> attackMatchups;
  std::map<AttackSeverity, float> matchupBonuses;

  // --- how a battle is shown
  AtLeast<0, float> combatAnimationSpeedNormal{1};
  AtLeast<0, float> combatAnimationSpeedFast{2};
  AtLeast<0, float> combatTextAnimationSpeedNormal{1};
  AtLeast<0, float> combatTextAnimationSpeedFast{1.7f};
  AtLeast<0, float> TextEffectDelay{1};
  CombatTextBehavior missTextBehavior = CombatTextBehavior::FloatUp;
  CombatTextBehavior immuneTextBehavior = CombatTextBehavior::FloatUp;
  AtLeast<0, float> cameraAbilityDistance{2};
  AtLeast<0, float> healthBarColorTweenTime{0.35f};
  AtLeast<0, float> healthBarValueTweenTime{0.65f};
  AtLeast<0, float> healthBarSlideTweenTime{0.4f};
  // By the size of the target.
  static constexpr std::array<float, 4> rpgNodeAttackPointDistances{1, 1.66f, 2.33f, 3};

  // --- heroes and teams
  AtLeast<1> maximumHeroicRank{5};  // above it a hero has ascended
  AtLeast<0> bondsActivationRank{3};
  Within<1, 4> superteamMaxHeroics{4};  // places in a team; some battles ask for three heroes
  int32_t PlacesInTeam() const { return std::clamp<int32_t>(superteamMaxHeroics, 1, 4); }
  Within<1, 4> survivalModeMaxTeamSize{4};
  Within<0, 3> slotSignificanceTeamLeader{0};
  Within<0, 100> superteamHealingDiscountPercent{0};
  AtLeast<1> maxProfileNameLength{16};

  // --- economy, arena and timers
  CostId pvpMatchFightCost{"pvp_start_battle_3"};
  CostId pvpMatchListRefreshCost{"pvp_start_battle_3"};
  AtLeast<0> freePvELimit{100};
  AtLeast<0> findTargetsRefreshCooldown{300};
  AtLeast<0> essenceHarvestCooldownSeconds{300};
  int32_t universeToPercentValue = 1000;
  AtLeast<1> leaderboardRefreshTime{60};
  AtLeast<0, int64_t> specialOfferExpireGracePeriod{15};
  AtLeast<0> StoreSocialTabRollOver{4};         // hours
  Within<0, 1, float> FindDropRateRare{0.05f};  // drops up to this chance are called rare, and so on
  Within<0, 1, float> FindDropRateLow{0.3f};
  Within<0, 1, float> FindDropRateMed{0.65f};
  Within<0, 1, float> FindDropRateHigh{0.99f};
  Within<0, 1, float> FindDropRateGuaranteed{1};
  struct EventSettings {
    AtLeast<0> subsequentDaysToView;     // besides today
    int32_t eventLimitTotal = -1;        // below 0: no limit
    int32_t eventLimitPerSchedule = -1;  // below 0: no limit
    static void Describe(Type<EventSettings>& type);
  } eventSettings;

  // --- screens
  AtLeast<0, float> touchHoldTime{0.75f};
  AtLeast<1> maximumQueuedPopups{10};
  bool allowClickOutSideTooltipToClose = false;
  Within<0, 1, float> buttonGlowPulseMin{0.5f};
  AtLeast<0, float> buttonGlowPulseSpeed{3};
  AssetId mapNodePvEAssetName{"MapNodePvE"};
  AssetId mapNodePvPAssetName{"MapNodePvP"};
  AssetId mapNodeEventAssetName{"MapNodeEvent"};
  AssetId mapNodeBossAssetName{"MapNodeBoss"};
  AssetId skyholmRoomUnlockVFX;
  bool enableNativeShare = true;
  AtLeast<0> rateMePopupDelay{1000};
  std::string eulaURL;
  std::string faqURL;
  std::string lootBoxComplianceURL;
  std::string androidStoreReviewURL;
  Json::OrderedMap<std::string> urls;  // pages that links with the scheme "vorsk" may open, by name
  Json::OrderedMap<bool> showRateMeBools;
  Json::OrderedMap<BadgeDefinition> badgeDefinitions;
  InboxSettings inboxSettings;
  // Names of the runtime variables that turn on messages about the end of a tournament, and their log line.
  struct NotificationSettings {
    std::string featureLocalFagName;
    std::string loggingLocalFlagName;
  } notificationSettings;

  // --- developer tools
  Json::Value experimentData;
  std::string assetViewerUploadNamespace = "default";
  std::string assetViewerDownloadBaseURL = "http://127.0.0.1:8080/AssetViewer/";
  std::string arenaDebugOverrideScene;
  std::string arenaDebugAttacker1, arenaDebugAttacker2, arenaDebugAttacker3, arenaDebugAttacker4;
  std::string arenaDebugDefender1, arenaDebugDefender2, arenaDebugDefender3, arenaDebugDefender4;

  KnownIds ids;

  void ParseFromJson(const Json::Value& v);

  // --- ids for outside services, which differ by environment
  int32_t swrveAppId = -1;
  std::string swrveApiKey;
  std::string GCMSenderId;
  std::string Base64PublicKey;
  std::string adjustId;
  bool adjustTestMode = true;
  std::string facebookAppId = "tempFake_id";
  std::string tollanAnalyticsURL;  // if empty, the event service's own one is used
  std::string tollanAnalyticsTicket;
  // Reads them from the package's configuration, once the environment is known.
  void SetEnvKey(const Json::Value& v);

  // --- where assets and data come from
  void SetDownloadProtocols(std::string assetProtocol, std::string dataProtocol);
  std::string GetAssetHost() const { return HostOf(useLocalAssets, _assetProtocol, assetBaseURL, "Assets"); }
  std::string GetDataHost() const { return HostOf(useLocalData, _dataProtocol, dataBaseURL, "Data"); }
  std::string GetAssetBundleURL(const std::string& playerType) const;
  std::string GetDataBundleURL(std::string_view platformName) const;
  std::string GetAssetURL(const std::string& playerType) const;  // of the manifest
  std::string GetDataURL() const;
  bool UseHashedBundleNames() const;
  std::string GetServerPort() const { return pointDeviceToLocalhost ? ":8081" : ":8080"; }

  // --- a file that connects a developer's device to another machine. Failures to read or write it throw.
  static std::string BakedIPPath();
  static bool BakedServerIPExists();
  static std::optional<std::string> GetBakedServerIP();
  static void SetBakedServerIP(const std::string& ip);  // "" for this machine
  static void ClearBakedServerIP();
  static void RewriteEnvConfig(const std::string& ip);

  // Makes links of the form "vorsk://url?name=..." open one of the `urls`.
  void Setup(URLHandler& urlHandler);
  void Teardown();
  BuildInfoManager buildInfo;

  static void Describe(Type<GlobalConfigManager>& type);

 private:
  static constexpr int64_t defaultFreeDiskStorageError = 100 * 1024 * 1024;

  std::string HostOf(bool isLocal, const std::string& protocol, const std::string& base,
                     const char* kind) const;
  bool IsRemote(bool isLocal) const { return !isLocal && UseHashedBundleNames(); }
  void HandleURLProtocal(const std::string& url, const URLHandler::Arguments& args, bool& shouldSwallowURL);

  std::string _assetProtocol, _dataProtocol;
  Ref<URLHandler> _urlHandler;
  URLHandler::URLConfigHandle _route;
};
