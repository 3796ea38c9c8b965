#include "game/analytics/TrackingManager.h"

#include "engine/content/Resources.h"
#include "engine/device/Device.h"
#include "engine/services/GamesPlatform.h"
#include "game/analytics/AnalyticsManager.h"
#include "game/analytics/AvroWrapper.h"
#include "game/cellar/Files.h"
#include "game/cellar/LoggingManager.h"
#include "game/cellar/StreamingAssetsLoader.h"
#include "game/combat/sim/BattleInstance.h"
#include "game/common/HelpersLookups.h"
#include "game/common/Managed.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/data/records/CampaignPrototype.h"
#include "game/data/records/MapPrototype.h"
#include "game/data/tables/CharacterAttributeIndex.h"
#include "game/net/client/NimbralNet.h"
#include "game/profile/Profile.h"
#include "json/Parser.h"
#include "json/Writer.h"

using Json::Value;

namespace {

const Managed<TrackingManager> tracking({.setUp = &TrackingManager::Setup,
                                         .tearDown = &TrackingManager::Teardown});

std::string ProductNameOf(const std::string& model) {
  const auto mapping = StreamingAssetsLoader::GetFileAsString(StreamingAssetsLoader::modelToProductMapping);
  const std::string name = mapping ? Json::Parser::Parse(*mapping)[model].Text() : "";
  return name.empty() ? model : name;
}

void SetupEventService(AvroWrapper& client, const GlobalConfigManager& config) {
  const std::string& url = config.tollanAnalyticsURL;
  client.TollanAnalyticsURL = url.empty() ? AvroConfig::productionEndpoint : url;
  client.Ticket = config.tollanAnalyticsTicket;
  const Ref<TextAsset> schemas = Resources::Load<TextAsset>(Files::tollanAnalyticsFingerprintFile);
  if (!schemas) return LoggingManager::Log("TrackingManager: the schemas of the events are missing");
  client.ParseFingerprintFile(schemas->Text());
  Resources::Unload(schemas);
}

Value WalletOf(const Profile& profile) {
  static constexpr std::pair<const char*, const char*> currencies[] = {
      {"Antimatter", Currency::Antimatter},
      {"Tempus", Currency::Tempus},
      {"HeroPoints", Currency::HeroPoints},
      {"Triumph", Currency::Triumph},
      {"Energy", Currency::Energy},
      {"Stamina", Currency::Stamina},
      {"PvP", Currency::PvP},
      {"Ascension", Currency::AscensionPoints},
      {"Tachyra", Currency::AutoResolveTicket},
      {"Trophies", Currency::VictoryPoints},
      {"Alliance", Currency::Alliance},
      {"PowerCharge", Currency::PowerCharge}};
  const Value wallet = Value::Object();
  for (const auto& [key, currency] : currencies) wallet.SetItem(key, profile.GetCurrency(currency));
  return wallet;
}

void AddAttackers(const Value& data, const BattleInstance& battle, const CharacterManager& owned) {
  int32_t slot = 0;
  for (const std::string& id : battle.AttackerSuperteam.Heroes()) {
    const std::string key = "character_" + std::to_string(slot++);
    const CharacterManager::Character hero = owned.GetCharacterById(id);
    data.SetItem(key, hero ? hero->GetName() : "");
    data.SetItem(key + "_rank", hero ? hero->Rank() : 0);
    data.SetItem(key + "_level", hero ? hero->Level() : 0);
  }
}

void AddAsTexts(const Value& target, const Value& source) {
  for (const auto [key, value] : source.Members()) {
    if (!value.IsObject() && !value.IsArray()) target.SetItem(key, value.Text());
  }
}

// Hides the ids of the device and of the games platform, because they are enough to log in.
Value WithoutLogins(const Value& block) {
  const Value shown = Json::Factory::Clone(block);
  for (const char* login : {"uuid", "device_id", "idfa", "social_id"}) {
    if (!shown[login].View().empty()) shown.SetItem(login, "****");
  }
  return shown;
}

}  // namespace

TrackingManager& OstrelApp::GetTrackingManager() const {
  return tracking.Of(*this);
}

TrackingManager& TrackingManager::Current() {
  static TrackingManager unheard;
  const Ref<OstrelApp> app = OstrelApp::Instance();
  return app ? app->GetTrackingManager() : unheard;
}

void TrackingManager::Setup(OstrelApp& app) {
  _app = &app;
  Statistics::Use(this);
  _adjustId = app.GetGlobalConfig().adjustId;
  _uuid = app.GetNimbralNet().TransactionEngine().Identity().UUID;
  _modelProductName = ProductNameOf(Device::Model());
  if (const Ref<AvroWrapper> client = AvroWrapper::Instance())
    SetupEventService(*client, app.GetGlobalConfig());
}

// --- sending

void TrackingManager::Track(Text n, Text st1, Text st2, Text st3, int32_t v, uint8_t l, const Value& data) {
  if (!_app) return;
  _app->GetAnalyticsManager()->TrackEventCounter({.counter = n,
                                                  .value = v,
                                                  .kingdom = st1,
                                                  .phylum = st2,
                                                  .classs = st3,
                                                  .data = Json::Writer::Write(data, false),
                                                  .level = l});
  if (const Value block = data["tollanaData"]; !block.IsEmpty()) Publish(block, data);
}

void TrackingManager::Publish(const Value& block, const Value& data) {
  block.SetItem("profile_id", _app->GetProfile().GetID());
  block.SetItem("device_id", Device::Identifier());
  block.SetItem("uuid", data["uuid"].Text());
  block.SetItem("platform_id", data["platform_id"].Text());
  block.SetItem("build_version", data["buildVersion"].Text());
  block.SetItem("social_id", data["socialId"].Text());
  block.SetItem("adjust_id", data["adjust_id"].Text());
  block.SetItem("platform_type", "android");
  LoggingManager::Log("TOLLANA data " + Json::Writer::Write(WithoutLogins(block)));
  _app->GetAnalyticsManager()->TrackEventCounter2(block);
}

void TrackingManager::GlobalTrack(Text n, int32_t v, Text st1, Text st2, Text st3, Value data, uint8_t l) {
  if (data.IsNull()) data = Value::Object();
  if (n == "userinit" && st1 == "end") {
    data.SetItem("tollanaData", Value::Object({{"event_name", "applaunch"}}));
    const Value identity = Identity();
    identity.Remove("transaction_id");
    AddAsTexts(data, identity);
  }
  data.SetItem("device_product_name", _modelProductName);
  Track(n, st1, st2, st3, v, l, data);
}

void TrackingManager::UpdateUserProperties(const ProfileData& profileData) {
  if (!_app) return;
  const Value properties = Value::Object();
  for (const auto& [currency, amount] : profileData.Currencies()) {
    properties.SetItem(currency, std::to_string(amount));
  }
  properties.SetItem("level", std::to_string(profileData.Level));
  properties.SetItem("IsTollanIDLoggedIn", profileData.IsTollanIDLoggedIn() ? "True" : "False");
  properties.SetItem("MajorUpdate", std::to_string(profileData.MajorUpdate));
  _app->GetAnalyticsManager()->UpdateUserProperties(properties);
}

void TrackingManager::UpdateAllianceUserProperties(bool isInAlliance) {
  const Value properties = Value::Object({{"IsInAlliance", isInAlliance ? "True" : "False"}});
  if (_app) _app->GetAnalyticsManager()->UpdateUserProperties(properties);
}

// --- the contents of events

Value TrackingManager::Identity() const {
  const Value identity = Value::Object({{"uuid", _uuid},
                                        {"platform_id", _platformId},
                                        {"socialId", GamesPlatform::UserId()},
                                        {"transaction_id", _transactionId},
                                        {"adjust_id", _adjustId}});
  if (_app) identity.SetItem("buildVersion", _app->GetBuildNumber());
  return identity;
}

Value TrackingManager::DefaultExtraData(const BattleInstance* biOverRideForDifficulty) const {
  const Value data = Identity();
  if (!_app) return data;
  Profile& profile = _app->GetProfile();
  if (const std::string alliance = AllianceOfPlayer(); !alliance.empty())
    data.SetItem("alliance_membership", alliance);
  data.SetItem("profile_id", profile.GetID());
  data.SetItem("wallet", WalletOf(profile));
  if (const BattleInstance* battle = GetBattleInstance()) {
    const std::string difficulty = GetBattleInfo(battle->ScriptedBattle).Difficulty;
    data.SetItem("difficulty", difficulty);
    data.SetItem("st4", difficulty);
    AddAttackers(data, *battle, profile.CharacterManager());
    data.SetItem("device_product_name", _modelProductName);
  } else if (biOverRideForDifficulty) {
    data.SetItem("difficulty", GetBattleInfo(biOverRideForDifficulty->ScriptedBattle).Difficulty);
  }
  return data;
}

uint8_t TrackingManager::GetPlayerLevel() const {
  return _app ? static_cast<uint8_t>(_app->GetProfile().ProfileData().Level) : 0;
}

TrackingManager::BattleInfo TrackingManager::GetBattleInfo(Text protoID) const {
  BattleInfo info;
  if (!_app) return info;
  for (const std::string& mapId : _app->GetCharacterAttributeIndex().GetAllMapIDs()) {
    const auto map = _app->GetProtoDB().GetPrototype<MapPrototype>(mapId);
    if (!map) continue;
    for (const auto& [nodeId, node] : map->Nodes) {
      if (!node.Battles.empty() && node.Battles.front() == protoID) {
        const CampaignMap* chapter = Helpers::GetCampaignMapForMapId(_app->GetCampaignManager(), mapId);
        if (chapter) info.Difficulty = chapter->HardMapID() == mapId ? "hard" : "normal";
      }
      if (!info.Difficulty.empty()) break;
    }
  }
  return info;
}

std::string TrackingManager::GetCampaignKind(Text scriptedBattleId) const {
  if (!_app) return "";
  const auto place =
      Helpers::GetCampaignForScriptedBattle(_app->GetProtoDB(), _app->GetCampaignManager(), scriptedBattleId);
  if (!place) return "";
  switch (place->campaign->Type) {
    case CampaignType::Normal:
      return st1Pve;
    case CampaignType::LiveEvent:
      return "live_event";
    case CampaignType::PvP:
      return st1Pvp;
    case CampaignType::SurvivalMode:
      return "survival_mode";
  }
  return "unknown_combat_type";
}

std::string TrackingManager::GetCurrencyTypeString(const Currency& currency) {
  if (currency.Type == Currency::Energy) return "energy";
  if (currency.Type == Currency::Tempus) return "hard";
  if (currency.Type == Currency::PvP) return "third";
  if (currency.Type == Currency::Alliance) return "alliance_essence";
  return currency.Type == Currency::HeroPoints ? "soft" : "other";
}

std::string TrackingManager::ConstructPlayModeString(bool combatAuto, int32_t combatSpeed) {
  return (combatAuto ? "AUTO_" : "NOAUTO_") + std::to_string(combatSpeed) + "x";
}

Value TrackingManager::KontagentDataToAdjustData(Text n, Text st1, Text st2, Text st3,
                                                 const Value& extraData) const {
  const Value parameters = Value::Object({{"n", n},
                                          {"st1", st1},
                                          {"st2", st2},
                                          {"st3", st3},
                                          {"playerLevel", std::to_string(GetPlayerLevel())}});
  AddAsTexts(parameters, extraData);
  AddAsTexts(parameters, extraData["wallet"]);
  return parameters;
}
