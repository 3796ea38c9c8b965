#include "engine/content/FileSet.h"
#include "engine/content/Resources.h"
#include "engine/device/Device.h"
#include "game/cellar/LocalizationManager.h"
#include "game/cellar/StreamingAssetsLoader.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/net/client/InfoService.h"
#include "tests/game/data/Fixtures.h"

namespace {

// Uses its own data folder and package.
class GlobalConfigTest : public DataTest {
 protected:
  GlobalConfigTest() {
    Device::SetFolders(folder.Path(), folder.Path());
    Resources::SetPackage(folder.Path());
    std::filesystem::create_directory(folder.Path() + "/StreamingAssets");
  }
  ~GlobalConfigTest() override {
    Device::SetFolders("", "");
    Device::SetBrowser(nullptr);
    Resources::SetPackage(package);
    InfoService::baseUrl = infoService;
  }
  static Json::Value Packaged(const char* file) {
    return Json::Parser::ParseFile(StreamingAssetsLoader::GetPackagedPath(file));
  }

  const TemporaryFolder folder;
  const std::string package = Resources::Package(), infoService = InfoService::baseUrl;
  void Parse(const char* text) { config.ParseFromJson(Json::Parser::Parse(text)); }
  GlobalConfigManager config;
};

TEST_F(GlobalConfigTest, ASourceChangesWhatItNames) {
  Parse(
      R"({"touchHoldTime": "", "cameraAbilityDistance": 5, "maximumHeroicRank": 2.9, "maximumQueuedPopups": "abc",
            "healthBarColorTweenTime": "0.5", "missTextBehavior": "Bounce", "pvpMatchFightCost": "x",
            "freeDiskStorageError": 5, "enableNativeShare": false, "urls": {"faq": "http://a"},
            "badges": {"store": {}}, "eventSettings": {"eventLimitTotal": 3.0, "subsequentDaysToView": 4}})");
  EXPECT_EQ(config.touchHoldTime, 0.75f);
  EXPECT_EQ(config.cameraAbilityDistance, 5);
  EXPECT_EQ(config.maximumHeroicRank, 2);
  EXPECT_EQ(config.maximumQueuedPopups, 0);
  EXPECT_EQ(config.healthBarColorTweenTime, 0.5f);
  EXPECT_EQ(config.missTextBehavior, CombatTextBehavior::Bounce);
  EXPECT_EQ(config.pvpMatchFightCost, "pvp_start_battle_3") << "keys are exact";
  EXPECT_EQ(config.freeDiskStorageError, 5);
  EXPECT_FALSE(config.enableNativeShare);
  EXPECT_EQ(config.eventSettings.eventLimitTotal, -1) << "only whole numbers count here";
  EXPECT_EQ(config.eventSettings.subsequentDaysToView, 4);
  EXPECT_EQ(config.badgeDefinitions.at("store").outputFormat.inRange, "tf_badge_inRange");

  Parse(R"({"missTextBehavior": "shake"})");
  EXPECT_EQ(config.missTextBehavior, CombatTextBehavior::Bounce);
  EXPECT_EQ(config.urls.at("faq"), "http://a");
  EXPECT_EQ(config.eventSettings.subsequentDaysToView, 4);
  EXPECT_TRUE(config.enableNativeShare) << "goes back by itself";
  EXPECT_EQ(config.freeDiskStorageError, 104857600) << "goes back by itself";
  EXPECT_TRUE(config.badgeDefinitions.empty()) << "goes back by itself";
  Parse("{}");
  EXPECT_EQ(config.cameraAbilityDistance, 5);
}

TEST_F(GlobalConfigTest, BadgesInboxAndNotifications) {
  Parse(R"({"badges": {"hub": {"inputs": {"Missions": {"a": 1}, "missions": 2}, "enabled": 0,
                               "outputValueRange": {"min": 5, "max": 1.5}}},
            "inboxSettings": {"messageLoadLimit": 20, "injectedEventMessages": {"from": "The Watch", "priority": 3},
                              "categorization": {"Mail": ["Message", "ClaimableMessage", "unknown"],
                                                 "News": ["Newsletter", "Message"]}},
            "notifications": {"featureRuntimeFlags": {"localFlagName": "PVP_END"}}})");
  const BadgeDefinition& badge = config.badgeDefinitions.at("hub");
  EXPECT_TRUE(badge.enabled) << "only true and false count";
  EXPECT_EQ(badge.outputValueRange.min, 5);
  EXPECT_EQ(badge.outputValueRange.max, std::numeric_limits<int32_t>::max());
  EXPECT_EQ(badge.inputs.at(0).type, "Missions");
  EXPECT_EQ(badge.inputs.at(0).args["a"].AsInt(), 1);
  EXPECT_EQ(badge.inputs.at(1).type, "missions");

  using enum InboxMessageType;
  const std::vector<InboxMessageType> both = config.inboxSettings.GetMessageTypesForCategories(
      {InboxSettings::ItemCategory::Mail, InboxSettings::ItemCategory::News});
  EXPECT_EQ(both, (std::vector<InboxMessageType>{Message, ClaimableMessage, Newsletter}));
  EXPECT_EQ(config.inboxSettings.injectedEventMessages.priority, 3);
  EXPECT_EQ(config.notificationSettings.featureLocalFagName, "PVP_END");
  EXPECT_EQ(config.notificationSettings.loggingLocalFlagName, "");

  const LocalizationManager loc;
  EXPECT_EQ(config.inboxSettings.injectedEventMessages.GetFrom(loc), "The Watch");
  Parse(R"({"inboxSettings": {"injectedEventMessages": {"from": "x", "localizedFrom": "watch"}}})");
  EXPECT_EQ(config.inboxSettings.injectedEventMessages.GetFrom(loc), "[watch]");
  EXPECT_EQ(config.inboxSettings.messageLoadLimit, 0) << "the record is replaced as a whole";
}

TEST_F(GlobalConfigTest, LinksOpenOnlyThePagesThatItNames) {
  std::vector<std::string> opened;
  Device::SetBrowser({[&](const std::string& url) { opened.push_back(url); }});
  URLHandler links;
  config.Setup(links);
  Parse(R"({"urls": {"faq": "https://ostrel.example/faq"}})");
  for (const char* query : {"?x=1&name=faq", "?name=https://elsewhere.example", "?Name=faq", "?name"}) {
    EXPECT_TRUE(links.HandleURL(std::string("vorsk://url") + query)) << query;
  }
  config.Teardown();
  EXPECT_FALSE(links.HandleURL("vorsk://url?name=faq"));
  EXPECT_EQ(opened, std::vector<std::string>{"https://ostrel.example/faq"});
}

TEST_F(GlobalConfigTest, MatchupsAreTakenWholeOrNotAtAll) {
  using enum BattleWords::DamageType;
  Parse(
      R"({"attackMatchups": [{"attacker": "DamageTypeA", "severity": {"DamageTypeB": "STRONG", "DamageTypeA": "so"}}],
            "matchupBonuses": {"Strong": 1.5, "weak": 0.5, "even": 1.0}})");
  EXPECT_EQ(config.attackMatchups.at(0).severity.at(DamageTypeB), AttackSeverity::Strong);
  EXPECT_EQ(config.attackMatchups.at(0).severity.at(DamageTypeA), AttackSeverity::Normal);
  EXPECT_EQ(config.matchupBonuses.at(AttackSeverity::Normal), 1);
  EXPECT_TRUE(problems.empty());
  Parse(R"({"attackMatchups": [{"attacker": "DamageTypeB", "severity": {"Fire": "strong"}}],
            "matchupBonuses": {"even": 1.0, "odd": 2.0}})");
  EXPECT_EQ(config.attackMatchups.at(0).attacker, DamageTypeA);
  EXPECT_EQ(config.matchupBonuses.size(), 3u);
  EXPECT_EQ(problems.size(), 2u);
}

TEST_F(GlobalConfigTest, ComposesTheAddressesOfItsServers) {
  config.SetDownloadProtocols("https", "http");
  Parse(R"({"assetBaseURL": "B", "dataBaseURL": "D"})");
  EXPECT_EQ(config.GetAssetURL("Phone"), "https://B/Assets/Phone/22");
  EXPECT_EQ(config.GetAssetBundleURL("Phone"), "https://B/Assets/VersionedBundles/22");
  EXPECT_EQ(config.GetDataURL(), "http://D/Data/Manifest/22");
  EXPECT_EQ(config.GetDataBundleURL("Android"), "http://D/Data/GameData/22");
  EXPECT_TRUE(config.UseHashedBundleNames());

  WriteFile(StreamingAssetsLoader::GetPackagedPath("envConfig.json"), R"({"localhost": {"port": 1}})");
  GlobalConfigManager::SetBakedServerIP("10.0.0.7");
  EXPECT_EQ(Packaged("envConfig.json")["localhost"]["defaultUrl"].View(), "http://10.0.0.7");
  EXPECT_TRUE(Packaged("envConfig.json")["localhost"].Has("port"));
  Parse(R"({"gameServerEnv": "Live"})");
  EXPECT_EQ(config.gameServerEnv, "localhost");
  EXPECT_EQ(config.GetAssetBundleURL("Phone"), "http://10.0.0.7:8080/22/Phone");
  EXPECT_FALSE(config.UseHashedBundleNames());
  GlobalConfigManager::SetBakedServerIP("");
  Parse(R"({"pointDeviceToLocalhost": true})");
  EXPECT_EQ(config.GetDataBundleURL("Android"), "http://127.0.0.1:8081/22/GameData/Android");
}

TEST_F(GlobalConfigTest, OutsideServicesDifferByEnvironment) {
  InfoService::isValidProductionEnvironment = false;
  config.SetEnvKey(Json::Parser::Parse(R"({"swrve": {"android": {"development": {"AppId": 7}}},
                                           "facebook": {"android": {"production": {"AppID": "x"}}}})"));
  InfoService::isValidProductionEnvironment = true;
  EXPECT_EQ(config.swrveAppId, 7);
  EXPECT_EQ(config.facebookAppId, "");
  EXPECT_TRUE(config.adjustTestMode) << "a section that is missing changes nothing";
}

TEST_F(GlobalConfigTest, TheBuildKnowsItself) {
  InfoService::baseUrl = "http://elsewhere";
  BuildInfoManager build;
  build.LoadFromDataFile();
  EXPECT_EQ(build.GetEnvironmentEnum(), BuildInfoManager::Environments::Staging);
  WriteFile(StreamingAssetsLoader::GetFilePath(StreamingAssetsLoader::buildInfo),
            R"({"infoServiceEnvironment": 5, "packageName": "ostrel", "buildAlias": ""})");
  build.LoadFromDataFile();
  EXPECT_EQ(build.GetEnvironment(), InfoService::baseUrl);
  EXPECT_EQ(build.GetBuildId(), "ostrel");
  EXPECT_EQ(build.GetEnvironmentEnum(), BuildInfoManager::Environments::Localhost);

  build.SetBuildAlias("qa7");
  build.SetEnvironment(BuildInfoManager::Environments::Production);
  EXPECT_EQ(InfoService::baseUrl, InfoService::productionUrl);
  EXPECT_EQ(Packaged("BuildInfo.json")["infoServiceEnvironment"].View(), InfoService::productionUrl);
  EXPECT_EQ(Packaged("BuildInfo.json")["buildAlias"].View(), build.GetBuildId());

  // This is no folder, so nothing can be written there.
  Resources::SetPackage(StreamingAssetsLoader::GetPackagedPath(StreamingAssetsLoader::buildInfo));
  build.SetEnvironment(BuildInfoManager::Environments::Staging);
  EXPECT_EQ(build.GetEnvironment(), InfoService::stagingUrl);
  EXPECT_TRUE(problems.at(0).starts_with("BuildInfoManager: Unable to Write JSON File: "));
}

}  // namespace
