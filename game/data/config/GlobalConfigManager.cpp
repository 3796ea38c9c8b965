#include "game/data/config/GlobalConfigManager.h"

#include <filesystem>

#include "engine/content/FileSet.h"
#include "engine/content/Resources.h"
#include "engine/device/Device.h"
#include "game/cellar/Fields.h"
#include "game/cellar/FileUtils.h"
#include "game/cellar/Files.h"
#include "game/cellar/LoggingManager.h"
#include "game/cellar/StreamingAssetsLoader.h"
#include "game/net/client/InfoService.h"
#include "json/Builder.h"
#include "json/Parser.h"
#include "json/Writer.h"

namespace {

constexpr const char* localEnvironment = "localhost";
constexpr const char* ownAddress = "127.0.0.1";  // the game's own server accepts no other

// Leaves a field unchanged if the value has the wrong type.
class ExactReading final : public Json::Reading {
  void Problem(const std::string&) override {}
};

template <class T>
T ReadExact(const Json::Value& value) {
  T data;
  ExactReading reading;
  Json::FieldOf<T>::Read(data, value, reading);
  return data;
}

AttackSeverity StringToSeverity(const std::string& word) {
  const std::string lower = LowerCase(word);
  if (lower == "strong") return AttackSeverity::Strong;
  return lower == "weak" ? AttackSeverity::Weak : AttackSeverity::Normal;
}

Matchup ReadMatchup(const Json::Value& value) {
  Matchup matchup;
  matchup.attacker = ReadData<BattleWords::DamageType>(value["attacker"]);
  for (const auto [defender, severity] : value["severity"].Members()) {
    matchup.severity[Json::EnumFromName<BattleWords::DamageType>(defender)] =
        StringToSeverity(severity.Text());
  }
  return matchup;
}

std::map<AttackSeverity, float> ReadBonuses(const Json::Value& value) {
  std::map<AttackSeverity, float> bonuses;
  for (const auto [word, bonus] : value.Members()) {
    if (!bonuses.emplace(StringToSeverity(std::string(word)), bonus.AsFloat()).second) {
      throw std::invalid_argument("\"" + std::string(word) + "\" is there twice");
    }
  }
  return bonuses;
}

// Leaves the field unchanged if the value is missing, or wrong as a whole.
template <class T, class Read>
void Replace(T& field, const Json::Value& config, const char* key, Read read) {
  const Json::Value value = config[key];
  if (value.IsEmpty()) return;
  try {
    field = read(value);
  } catch (const std::exception& exception) {
    LoggingManager::LogError("GlobalConfigManager: \"" + std::string(key) + "\": " + exception.what());
  }
}

}  // namespace

void GlobalConfigManager::EventSettings::Describe(Type<EventSettings>& type) {
  JSON_FIELDS(EventSettings, subsequentDaysToView, eventLimitTotal, eventLimitPerSchedule);
}

void GlobalConfigManager::Describe(Type<GlobalConfigManager>& type) {
  JSON_FIELDS(GlobalConfigManager, VantorGameID, gameServerEnv, assetBaseURL, dataBaseURL, useLocalAssets,
              useLocalData, pointDeviceToLocalhost, maxAsyncAssetDownloaders, bundleCacheExpiration,
              launchScene, levelLoadScene, splashScreenUI, debugLanguageOverride, enableQALanguage,
              enableFTUE, ftueFourthHero, ftueFirstPage);
  JSON_FIELDS(GlobalConfigManager, slowConnectionMs, secondsInBackgroundReInitThreshold, freeDiskStorageError,
              showOOSPopupOnException, inactiveTimeToAllowSleep);
  JSON_FIELDS(GlobalConfigManager, targetHealPercentage, speedThreshold, battleRandomSeed, maxOverhealFactor,
              enableHPFix);
  JSON_FIELDS(GlobalConfigManager, combatAnimationSpeedNormal, combatAnimationSpeedFast,
              combatTextAnimationSpeedNormal, combatTextAnimationSpeedFast, TextEffectDelay, missTextBehavior,
              immuneTextBehavior, cameraAbilityDistance, healthBarColorTweenTime, healthBarValueTweenTime,
              healthBarSlideTweenTime);
  JSON_FIELDS(GlobalConfigManager, maximumHeroicRank, bondsActivationRank, superteamMaxHeroics,
              survivalModeMaxTeamSize, slotSignificanceTeamLeader, superteamHealingDiscountPercent,
              maxProfileNameLength);
  type.Field("PvPMatchFightCost", &GlobalConfigManager::pvpMatchFightCost);
  type.Field("PvPMatchListRefreshCost", &GlobalConfigManager::pvpMatchListRefreshCost);
  JSON_FIELDS(GlobalConfigManager, freePvELimit, findTargetsRefreshCooldown, essenceHarvestCooldownSeconds,
              universeToPercentValue, leaderboardRefreshTime, specialOfferExpireGracePeriod,
              StoreSocialTabRollOver, FindDropRateRare, FindDropRateLow, FindDropRateMed, FindDropRateHigh,
              FindDropRateGuaranteed);
  JSON_FIELDS(GlobalConfigManager, touchHoldTime, maximumQueuedPopups, allowClickOutSideTooltipToClose,
              buttonGlowPulseMin, buttonGlowPulseSpeed, mapNodePvEAssetName, mapNodePvPAssetName,
              mapNodeEventAssetName, mapNodeBossAssetName, skyholmRoomUnlockVFX, enableNativeShare,
              rateMePopupDelay, eulaURL, faqURL, lootBoxComplianceURL, androidStoreReviewURL, urls,
              showRateMeBools);
  JSON_FIELDS(GlobalConfigManager, assetViewerUploadNamespace, assetViewerDownloadBaseURL,
              arenaDebugOverrideScene, arenaDebugAttacker1, arenaDebugAttacker2, arenaDebugAttacker3,
              arenaDebugAttacker4, arenaDebugDefender1, arenaDebugDefender2, arenaDebugDefender3,
              arenaDebugDefender4);
}

void GlobalConfigManager::ParseFromJson(const Json::Value& v) {
  if (v.IsEmpty()) return;

  // If a source leaves these out, they return to their defaults.
  enableNativeShare = true;
  freeDiskStorageError = defaultFreeDiskStorageError;

  ReadPresent(*this, v);
  ReadPresent(ids, v["ids"]);
  if (BakedServerIPExists()) gameServerEnv = localEnvironment;

  if (!v["Experiments"].IsNull()) experimentData = Json::Factory::Clone(v["Experiments"]);
  Replace(eventSettings, v, "eventSettings", &ReadExact<EventSettings>);
  Replace(inboxSettings, v, "inboxSettings", &ReadData<InboxSettings>);
  badgeDefinitions = ReadExact<Json::OrderedMap<BadgeDefinition>>(v["badges"]);
  notificationSettings = {v["notifications"]["featureRuntimeFlags"]["localFlagName"].Text(),
                          v["notifications"]["loggingRuntimeFlags"]["localFlagName"].Text()};
  Replace(attackMatchups, v, "attackMatchups", [](const Json::Value& list) {
    std::vector<Matchup> matchups;
    for (const Json::Value& matchup : list.Elements()) matchups.push_back(ReadMatchup(matchup));
    return matchups;
  });
  Replace(matchupBonuses, v, "matchupBonuses", &ReadBonuses);
}

void GlobalConfigManager::SetEnvKey(const Json::Value& v) {
  const char* env = InfoService::isValidProductionEnvironment ? "production" : "development";
  const auto section = [&](const char* name) { return v[name]["android"][env]; };

  if (!v["swrve"].IsEmpty()) {
    swrveAppId = section("swrve")["AppId"].AsInt();
    swrveApiKey = section("swrve")["ApiKey"].Text();
    GCMSenderId = section("swrve")["GCMSenderId"].Text();
  }
  tollanAnalyticsURL = v["tollana"][env].Text();
  tollanAnalyticsTicket = v["tollana"]["ticket"].Text();
  if (!v["inappBilling"].IsEmpty()) Base64PublicKey = section("inappBilling")["Base64PublicKey"].Text();
  if (!v["adjust"].IsEmpty()) {
    adjustId = section("adjust")["AdjustID"].Text();
    adjustTestMode = section("adjust")["TestMode"].AsBoolean();
  }
  if (!v["facebook"].IsEmpty()) facebookAppId = section("facebook")["AppID"].Text();
}

void GlobalConfigManager::SetDownloadProtocols(std::string assetProtocol, std::string dataProtocol) {
  _assetProtocol = std::move(assetProtocol);
  _dataProtocol = std::move(dataProtocol);
}

std::string GlobalConfigManager::HostOf(bool isLocal, const std::string& protocol, const std::string& base,
                                        const char* kind) const {
  if (const std::optional<std::string> ip = GetBakedServerIP()) return "http://" + *ip + GetServerPort();
  if (isLocal) return "file://" + std::filesystem::absolute(Resources::Package() + "/../Bundles").string();
  if (gameServerEnv == localEnvironment) return "http://" + std::string(ownAddress) + GetServerPort();
  return FileUtils::MakeFilePath({protocol + "://" + base, kind});
}

bool GlobalConfigManager::UseHashedBundleNames() const {
  return gameServerEnv != localEnvironment && !BakedServerIPExists();
}

std::string GlobalConfigManager::GetAssetBundleURL(const std::string& playerType) const {
  const std::string version = std::to_string(AssetVersion::globalAssetVersion);
  if (IsRemote(useLocalAssets)) return FileUtils::MakeFilePath({GetAssetHost(), "VersionedBundles", version});
  return FileUtils::MakeFilePath({GetAssetHost(), version, playerType});
}

std::string GlobalConfigManager::GetDataBundleURL(std::string_view platformName) const {
  const std::string version = std::to_string(AssetVersion::globalAssetVersion);
  if (IsRemote(useLocalData)) return FileUtils::MakeFilePath({GetDataHost(), "GameData", version});
  return FileUtils::MakeFilePath({GetDataHost(), version, "GameData", platformName});
}

std::string GlobalConfigManager::GetAssetURL(const std::string& playerType) const {
  const std::string version = std::to_string(AssetVersion::globalAssetVersion);
  return FileUtils::MakeFilePath({GetAssetHost(), IsRemote(useLocalAssets) ? playerType : "", version});
}

std::string GlobalConfigManager::GetDataURL() const {
  const std::string version = std::to_string(AssetVersion::globalAssetVersion);
  return FileUtils::MakeFilePath({GetDataHost(), IsRemote(useLocalData) ? "Manifest" : "", version});
}

std::string GlobalConfigManager::BakedIPPath() {
  return StreamingAssetsLoader::GetFilePath(StreamingAssetsLoader::pointDeviceToLocalhostSettingFile);
}

bool GlobalConfigManager::BakedServerIPExists() {
  std::error_code absent;
  return std::filesystem::exists(BakedIPPath(), absent);
}

std::optional<std::string> GlobalConfigManager::GetBakedServerIP() {
  if (!BakedServerIPExists()) return std::nullopt;
  return Json::Parser::ParseFile(BakedIPPath())["ip"].Text();
}

void GlobalConfigManager::SetBakedServerIP(const std::string& ip) {
  ClearBakedServerIP();
  if (!ip.empty()) WriteFile(BakedIPPath(), Json::Writer::Write(Json::Value::Object({{"ip", ip}})));
  RewriteEnvConfig(ip.empty() ? ownAddress : ip);
}

void GlobalConfigManager::ClearBakedServerIP() {
  std::filesystem::remove(BakedIPPath());
}

void GlobalConfigManager::RewriteEnvConfig(const std::string& ip) {
  const std::string path = StreamingAssetsLoader::GetPackagedPath(StreamingAssetsLoader::envConfigFile);
  const Json::Builder environments = Json::Parser::ParseFile(path);
  environments[localEnvironment]["defaultUrl"] = "http://" + ip;
  WriteFile(path, Json::Writer::Write(environments));
}

void GlobalConfigManager::Setup(URLHandler& urlHandler) {
  _urlHandler = &urlHandler;
  _route = urlHandler.AddURLConfig("vorsk", "url", {this, &GlobalConfigManager::HandleURLProtocal});
  buildInfo.LoadFromDataFile();
  KnownIds::Use(ids);
}

void GlobalConfigManager::Teardown() {
  if (_urlHandler) _urlHandler->RemoveURLConfig(_route);
  _urlHandler = nullptr;
  matchupBonuses.clear();
  showRateMeBools.clear();
}

void GlobalConfigManager::HandleURLProtocal(const std::string&, const URLHandler::Arguments& args,
                                            bool& shouldSwallowURL) {
  shouldSwallowURL = true;
  const auto name = std::ranges::find(args, "name", &URLHandler::Arguments::value_type::first);
  if (name == args.end() || !name->second) return;
  const auto page = urls.find(*name->second);
  if (page != urls.end()) Device::OpenUrl(page->second);
}
