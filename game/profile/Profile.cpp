#include "game/profile/Profile.h"

#include "engine/base/Clock.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"
#include "game/assets/AssetManager.h"
#include "game/assets/PreloadManager.h"
#include "game/assets/quality/QualitySettingsManager.h"
#include "game/cellar/Files.h"
#include "game/cellar/LoggingManager.h"
#include "game/cellar/OptionsManager.h"
#include "game/data/config/ExperimentManager.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/data/config/RuntimeVarsManager.h"
#include "game/data/tables/CharacterAttributeIndex.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "game/net/session/NetworkManager.h"
#include "game/profile/LoginRewardManager.h"
#include "game/profile/ProfilePart.h"
#include "game/shell/BaseApp.h"
#include "json/Parser.h"
#include "json/Writer.h"

namespace {

constexpr const char* localBundlesFlag = "allowLocalBundles";

// Text that is not JSON is returned as it is.
Json::Value ParseOrKeep(const std::string& text) {
  try {
    return Json::Parser::Parse(text);
  } catch (const std::exception&) {
    return text;
  }
}

}  // namespace

Profile::Profile(const ProfileServices& services)
    : _services(services),
      _events(services.app.GetEventManager()),
      _profileData(_events, this),
      _dataController(*this),
      _inventoryManager(_events, services.design.protoDB),
      _characterManager(services.design, services.downloadModel),
      _parts(std::make_unique<Parts>(*this)),
      _dailyDripManager(*this, services.dailyDrip) {}

Profile::~Profile() = default;

void Profile::Setup() {
  _dataController.SetUp(_services.app);
  _parts->Setup();
  LocalProfileFile = Device::DataFolder() + "/LocalProfile.txt";
  DefaultProfileFile = "Data/DefaultProfile";
  PlayerMaxLevelFlag = false;
  _isLoaded = true;
}

void Profile::Teardown() {
  _dataController.Teardown();
  _profileData.Teardown();
  _inventoryManager.Teardown();
  _characterManager.ClearCharacters();
  _parts->Teardown();
  _dailyDripManager.Teardown();
  _isLoaded = false;
}

// --- the player's state

void Profile::Load(const Json::Value& user) {
  const double startTime = Clock::SinceStart();
  const std::vector<std::string> held = _profileData.GetCurrencyNames();
  const int64_t before = SumOf(held);

  if (!user.IsNull()) LoadParts(user);
  UpdateLocalBundles();
  if (SumOf(held) != before) _events.QueueEvent(CurrencyChangedEventName, "");
  DownloadUnlockableCharacterModels();
  LoggingManager::Log("Profile load took " + std::to_string(Clock::SinceStart() - startTime));
}

void Profile::LoadParts(const Json::Value& user) {
  if (!user["id"].IsNull()) {
    if (user["id"].View() != _id) LevelUp = false;  // that was another player's
    _id = user["id"].Text();
  }
  _profileData.Load(user["ProfileData"]);
  _services.app.GetExperimentManager().Load(_services.config.experimentData,
                                            user["ProfileData"]["ExperimentData"]);
  _inventoryManager.Load(user["InventoryData"]);
  _characterManager.Load(user["CharacterData"]);
  _parts->Load(user);
  _version = user["Meta"]["Version"].AsInt();
  if (!user["AllowLocalBundles"].IsNull()) _allowLocalBundles = user["AllowLocalBundles"].AsBoolean();
  if (user["levelUp"].IsBoolean()) LevelUp = user["levelUp"].AsBoolean();
  LookForNewLevel();
  _dailyDripManager.Load(user["DailyDrip"]);
  _services.forceLiveEventsOpen(BearsDevelopersName(EELiveEventUnlockKey));
  _events.QueueEvent(ProfileLoadedEventName);
  _services.loginRewards.UpdateProfileData(user["DailyLogin"]);
}

int64_t Profile::SumOf(const std::vector<std::string>& currencies) const {
  uint64_t sum = 0;  // may wrap
  for (const std::string& currency : currencies) {
    sum += static_cast<uint64_t>(_profileData.GetCurrencyRaw(currency));
  }
  return static_cast<int64_t>(sum);
}

// Uses the bundles of the package until everything is downloaded, unless the quality level needs better ones.
void Profile::UpdateLocalBundles() {
  if (Preferences::GetInt(PreloadManager::LevelKey) < 0) {
    _allowLocalBundles = false;
  } else if (const auto extra = _services.app.GetQualitySettingsManager().GetExtra(localBundlesFlag)) {
    _allowLocalBundles = *extra == 1;
    if (!_allowLocalBundles && _profileData.TryMarkAsSeen(localBundlesFlag)) {
      _services.sayThatLocalBundlesAreOff();
    }
  }
  _services.app.GetAssetManager().SetAllowLocalBundles(_allowLocalBundles);
}

// Downloads the models of heroes that the player could unlock now, so that they are ready by then.
void Profile::DownloadUnlockableCharacterModels() {
  const HeroStatsData& stats = _services.design.progression.HeroStatsData();
  for (const std::string& protoId : _services.characters.GetOwnableCharacterProtoIDs()) {
    if (_characterManager.OwnsCharacter(protoId) || !stats.HasDataForHeroProtoID(protoId)) continue;
    const auto locked = stats.GetHeroStats(protoId, 0);
    const int32_t shards = _inventoryManager.ShardInventoryData.GetItemStackCount(locked->RankUpItem);
    if (locked->RankUpItemQty <= 0 || shards < locked->RankUpItemQty) continue;
    const auto view = _services.design.progression.CharacterViewData().GetViewData(protoId, 0);
    if (view) _services.downloadModel(view->ModelPrefabAsset, {});
  }
}

bool Profile::BearsDevelopersName(std::string_view name) const {
  return _profileData.Name == name && _services.options.GetBoolSlow("DeveloperNames", false);
}

std::string Profile::CelebratedLevelKey() const {
  return "CelebratedLevel_" + _id;
}

// The server reports a new level only once, and the game may have been closed before the player was told.
void Profile::LookForNewLevel() {
  const int32_t celebrated = Preferences::GetInt(CelebratedLevelKey());
  if (celebrated > 0 && celebrated < _profileData.Level) LevelUp = true;
  if (celebrated == 0 || celebrated > _profileData.Level) RememberLevel();
}

void Profile::RememberLevel() const {
  Preferences::SetInt(CelebratedLevelKey(), _profileData.Level);
  Preferences::Save();
}

void Profile::PerformPlayerLevelUp() {
  if (!std::exchange(LevelUp, false)) return;
  NewLevels = std::max(_profileData.Level - Preferences::GetInt(CelebratedLevelKey()), 1);
  RememberLevel();
  const int32_t last = _services.design.progression.HeroLevelCostData().PlayerMaxLevel();
  if (_profileData.Level == last) PlayerMaxLevelFlag = true;
  _services.celebrateLevelUp();
}

std::string Profile::GetCountry() {
  return Device::Country();
}

bool Profile::IsGDPRAccont() const {
  const Json::Value countries = _services.runtimeVars.GetVar("GDPR_COUNTRIES");
  if (countries.IsNull()) return true;
  for (const Json::Value& one : ParseOrKeep(countries.Text()).Elements()) {
    if (one.Text() == GetCountry()) return true;
  }
  return false;
}

// --- transactions

void Profile::SendProfileTransaction(const std::string& controller, const std::string& action,
                                     Json::Value data, OnReply success, WhenRefused refused, bool blocking) {
  if (!_isLoaded) return LoggingManager::LogError("Trying to send profile transaction without app setup");
  if (!Ready) return LoggingManager::LogError("Trying to send profile transaction before profile is ready");
  if (data.IsNull()) data = Json::Value::Object();
  data.SetItem("assetVersion", AssetVersion::globalAssetVersion);

  const NetworkManager::OnSuccess replied(
      this,
      [this, success, refused](NimbralHTTPCode code, const std::string& error, const Json::Value& reply) {
        HandleReply(code, error, reply, success, refused);
      });
  const NetworkManager::OnFailure failed(this,
                                         [this, refused](NimbralHTTPCode code, const std::string& error) {
                                           HandleFailure(code, ReadError(error), refused);
                                         });
  _services.app.GetNetworkManager().SendTransaction(controller, action, data, replied, failed, blocking);
}

void Profile::Apply(const Json::Value& user) {
  if (!_isLoaded || user.IsNull()) return;
  Load(user);
  _dataController.UpdateData();
}

void Profile::HandleFailure(NimbralHTTPCode code, const Json::Value& error, const WhenRefused& refused) {
  if (code == NimbralHTTPCode::CONFLICT) Apply(error.Remove("user"));  // a refusal
  // The player is told anyway if the connection was lost, or if the account is in use elsewhere.
  const bool isTold = code == NimbralHTTPCode::UNKNOWN || code == NimbralHTTPCode::UNAUTHORIZED ||
                      code == NimbralHTTPCode::PRECONDITION_FAILED;
  // Null stands for these cases: the callback shows nothing, or waits. Unreadable replies count as refusals.
  refused.Run(isTold ? Json::Value() : error.IsNull() ? Json::Value::Object() : error, _services);
}

void Profile::HandleReply(NimbralHTTPCode code, const std::string& error, const Json::Value& reply,
                          const OnReply& success, const WhenRefused& refused) {
  Apply(reply["user"]);
  if (_isLoaded) _parts->Hear(reply);

  const Json::Value result = reply["result"], configs = result["globalConfigs"];
  const Json::Value changes = configs.IsString() ? ParseOrKeep(configs.Text()) : configs;
  if (_isLoaded && changes.IsObject()) _services.config.ParseFromJson(changes);

  if (code != NimbralHTTPCode::OK) return refused.Run(ReadError(error), _services);
  if (!result["error"].IsNull() && !result["success"].AsBoolean()) return refused.Run(result, _services);
  if (success) {
    if (_isLoaded) _services.checkGates(reply["extra"]);
    success(result);
  }
  if (_isLoaded) _events.QueueEvent(TransactionSuccessfulEventName);
}

Profile::OnReply Profile::CreateSuccessWrapperCallback(OnReply success, OnError failure) {
  return [success = std::move(success), failure = std::move(failure)](const Json::Value& result) {
    if (result["error"].IsNull()) {
      success(result);
    } else {
      failure(result["error"].Text());
    }
  };
}

void Profile::SendWrapped(const char* controller, const char* action, const Json::Value& body,
                          OnReply success, OnError failure) {
  const auto failed = [failure](const Json::Value& error) {
    // If the connection was lost, the request may still be answered.
    if (!error.IsNull()) failure(error["error"].Text());
  };
  const WhenRefused refused = failure ? WhenRefused(failed) : WhenRefused::Say();
  SendProfileTransaction(controller, action, body,
                         CreateSuccessWrapperCallback(std::move(success), std::move(failure)), refused, true);
}

Json::Value Profile::ReadError(const std::string& error) {
  return error.empty() ? Json::Value() : ParseOrKeep(error);
}
