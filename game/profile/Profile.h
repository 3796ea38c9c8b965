#pragma once

#include "game/data/tables/CostManager.h"
#include "game/net/client/NimbralCodes.h"
#include "game/profile/CharacterManager.h"
#include "game/profile/DailyDripManager.h"
#include "game/profile/IProfile.h"
#include "game/profile/InventoryManager.h"
#include "game/profile/ProfileData.h"
#include "game/profile/ProfileDataController.h"
#include "game/profile/WhenRefused.h"

class BaseApp;
class BattleLogManager;
class BattlePreviewManager;
class CharacterAttributeIndex;
class ChatManager;
class CurrencyRechargeManager;
class EscrowManager;
class HarvestManager;
class LeaderboardManagerV2;
class LocalizationManager;
class LoginRewardManager;
class MapStateManager;
class MessageManager;
class MissionManager;
class OptionsManager;
class OutpostManager;
class PvPMatchManager;
class PvPNodeManager;
class RuntimeVarsManager;
struct Reward;

// What the profile needs. The application provides the actions; tests may leave them out.
struct ProfileServices {
  BaseApp& app;
  GlobalConfigManager& config;
  DesignData design;
  const CharacterAttributeIndex& characters;
  const CostManager& costs;
  const CurrencyRechargeManager& recharges;
  const DailyDripStaticDataManager& dailyDrip;
  const RuntimeVarsManager& runtimeVars;
  OptionsManager& options;
  const LocalizationManager& texts;
  LoginRewardManager& loginRewards;
  EscrowManager& escrow;
  Action<const Json::Value&> checkGates;  // gets what a reply contains besides its result
  CharacterManager::DownloadModel downloadModel;
  Action<> sayThatLocalBundlesAreOff;
  // Called after a failure, with the id of its text. Without an action, there is nothing to try again.
  Action<const std::string&, Action<>> askToRetry;
  Action<bool> forceLiveEventsOpen = {};
  Action<> celebrateLevelUp = {};
  Action<const CharacterInstance&> heroHasRankedUp = {};
  Action<int64_t> announceFullDrip = {};  // gets the seconds until the well is full
  Action<> sayThatTeamsWereRefused = {};
};

// An account of the publisher. It is only sent, never stored.
struct TollanIDInfo {
  std::string email;
  std::string password;
  bool optIn = false;
  int32_t age = 0;
};

struct CustomerServiceTicket {
  std::string language, deviceType, deviceSpecificTypeID, deviceVariant, clientVersion, country;
  std::string issueType, subject, issue;
  std::string email, userID;
};

// The player: a copy of what the server knows, and the way in which all features talk to the server. If a
// reply contains the player's state, it is loaded before the feature gets the reply.
class Profile final : public Tracked, public IProfile {
 public:
  static constexpr EventName<> ProfileLoadedEventName{"ProfileLoaded"};
  static constexpr EventName<std::string> CurrencyChangedEventName{"CurrencyChanged"};  // "": any of them
  static constexpr EventName<> StaminaEnergyUpdatedEventName{"StaminaEnergyUpdated"};
  // With what was bought; empty if only the offers have changed.
  static constexpr EventName<std::vector<Reward>> PurchasedEventName{"StorePurchasedSuccessful"};
  static constexpr EventName<> TransactionSuccessfulEventName{"TransactionSuccessful"};
  // With the hero's prototype.
  static constexpr EventName<std::string> CharacterRankedUpEventName{"CharacterRankedUp"};
  static constexpr EventName<std::string> CharacterSkinChangedEventName{"CharacterSkinChanged"};
  static constexpr EventName<std::string> TalentsUpdatedEventName{"TalentsUpdated"};  // with the hero's id

  static constexpr const char* ServerProfileController = ::ProfileData::ServerUserController;
  static constexpr const char* ServerDebugController = "DebugController";
  static constexpr const char* ServerSkyholmController = "SkyholmController";
  static constexpr const char* ServerDailySpinController = "DailySpinController";
  static constexpr const char* SurvivalModeController = "SurvivalModeController";
  static constexpr const char* ServerUserInit = "UserInit";

  // Names for developers: the first opens every node of the maps, the second every live event. They work only
  // on a device whose preference "DeveloperNames" is 1.
  static constexpr const char* EENodeUnlockKey = "lemtorQ sivadN";
  static constexpr const char* EELiveEventUnlockKey = "gelarT muD";

  using OnReply = Action<const Json::Value&>;
  using OnError = Action<const std::string&>;

  explicit Profile(const ProfileServices& services);
  ~Profile() override;
  void Setup();
  void Teardown();
  void Load(const Json::Value& user);
  bool IsLoaded() const { return _isLoaded; }  // whether it has been set up

  bool Ready = false;               // transactions may be sent
  bool LevelUp = false;             // the player has not been told yet
  int32_t NewLevels = 1;            // since the player was told last
  bool PlayerMaxLevelFlag = false;  // that was the last level
  void PerformPlayerLevelUp();      // tells the player, once

  const std::string& GetID() const override { return _id; }
  ::ProfileData& ProfileData() override { return _profileData; }
  const ::ProfileData& ProfileData() const { return _profileData; }
  ::CharacterManager& CharacterManager() override { return _characterManager; }
  ::InventoryManager& InventoryManager() { return _inventoryManager; }
  ::DailyDripManager& DailyDripManager() { return _dailyDripManager; }
  ::ProfileDataController& ProfileDataController() { return _dataController; }

  // --- data of the features. Each defines its getter in its own file (ProfilePart.h).
  class Parts;
  Parts& GetParts() const { return *_parts; }
  ::SuperteamManager& SuperteamManager() override;
  ::MissionManager& MissionManager();
  ::MapStateManager& MapStateManager();
  ::OutpostManager& OutpostManager();
  ::MessageManager& MessageManager();
  ::PvPNodeManager& PvPNodeManager();
  ::BattleLogManager& BattleLogManager();
  ::BattlePreviewManager& BattlePreviewManager();
  ::LeaderboardManagerV2& LeaderboardManagerV2();
  ::PvPMatchManager& PvPMatchManager();
  ::ChatManager& ChatManager();

  static std::string GetCountry();
  bool BearsDevelopersName(std::string_view name) const;
  bool IsGDPRAccont() const;  // whether that country requires consent

  // --- transactions. A blocking one shows the busy indicator while it runs. `refused` gets the server's
  // refusal, {"success": false, "error": text}. If the connection was lost, it gets null. The player can then
  // try again, so `success` may still follow.
  void SendProfileTransaction(const std::string& controller, const std::string& action, Json::Value data,
                              OnReply success, WhenRefused refused, bool blocking = false);
  // For callers that want a refusal as plain text.
  static OnReply CreateSuccessWrapperCallback(OnReply success, OnError failure);
  // What failure callbacks get: the text parsed as JSON, or the text itself if it is not JSON.
  static Json::Value ReadError(const std::string& error);

  // Amounts by currency, in the form that the server reads.
  static Json::Value CostOf(const std::vector<Currency>& costs);
  const ProfileServices& Services() const { return _services; }

  // --- heroes. Impossible requests fail here already, with a reason; a rank-up only returns false. If the
  // server refuses, all of them call `failure`.
  bool PerformHeroRankUp(CharacterInstance& hero, OnReply success = {}, OnReply failure = {});
  void PerformHeroSkinChange(const CharacterInstance& hero, OnReply success = {}, OnReply failure = {});
  void ActivateHeroSkinChange(const CharacterInstance& hero, OnReply success = {}, OnReply failure = {});
  void PrestigeHero(const CharacterInstance& hero, OnReply success, OnError failure);
  void PerformApplyXPItemsToHero(const std::string& heroId, const Json::OrderedMap<int32_t>& items,
                                 const std::vector<Currency>& costs, OnReply success, OnError failure);
  void PerformCharacterGearLevelUp(const std::string& heroId, OnReply success, OnError failure);
  void PerformCharacterGearPieceLevelUp(const std::string& heroId, const std::string& gearProtoId,
                                        OnReply success, OnError failure);
  void PerformCharacterMoveUpgrade(const std::string& heroId, const std::string& moveId, int32_t upgradeLevel,
                                   bool isAscension, OnReply success, OnError failure);

  // --- small features
  // False, with nothing sent, if the player does not have that mission or cannot collect it yet
  // (missions/CollectMission.cpp).
  bool PerformCollectMission(const std::string& missionId, OnReply success = {}, OnReply failure = {});
  void ResetProfileOnServer();
  void CustomerService(const CustomerServiceTicket& ticket, OnReply success = {}, OnReply failure = {});
  void PerformCreateDynamicExperiment(const std::string& experimentId, int32_t variantCount,
                                      OnReply success = {}, OnReply failure = {});
  void UnlockSkyholmRoom(const std::string& roomName, const std::vector<Currency>& costs, OnReply success,
                         OnError failure);
  void GetSkyholmInfo();  // whenever the hub is entered
  void GetDailySpinRewards(const CostManager::Cost& cost, OnReply success, OnError failure);
  void GetDailySpinInfo(OnReply success, OnError failure);
  void GetSurvivalModeInfo(OnReply success, OnError failure);

  using OnInspected = Action<const std::shared_ptr<IProfile>&>;
  void PerformInspectProfile(const std::string& otherUserId, OnInspected success, OnReply failure = {});
  void PerformInspectPvPProfile(const std::string& eventId, const std::string& otherUserId,
                                OnInspected success, OnReply failure = {});

  // --- currencies, including what has refilled up to now
  int64_t GetCurrency(std::string_view currency) const;
  int64_t GetCurrencySoftMax(std::string_view currency, int32_t levelOffset = 0) const;  // -1: never refills
  int64_t GetCurrencyHardMax(std::string_view currency) const;
  int32_t GetCurrencyRechargeSeconds(std::string_view currency) const;  // until the next one
  bool HasEnoughCurrency(const std::string& currency, int64_t amount) const;
  bool HasEnoughCurrency(const Currency& cost) const { return HasEnoughCurrency(cost.Type, cost.Value); }
  bool CanAfford(const std::vector<Currency>& costs) const override;
  // These return false and change nothing if the purse has too little, or no room for more. With `clamp`,
  // they take or add as much as possible. `newValue` gets the result even if nothing was changed.
  bool TryAddCurrency(const std::string& currency, int64_t amount, bool clamp = false,
                      int64_t* newValue = nullptr, const char* source = "");  // for analytics
  bool TryDeductCurrency(const std::string& currency, int64_t amount, bool clamp = false,
                         int64_t* newValue = nullptr);
  bool DeductCurrencies(const std::vector<Currency>& costs);  // up to the first that fails

  // --- costs. Empty for an unknown id.
  std::optional<std::vector<Currency>> GetCost(std::string_view id) const;
  std::vector<Currency> GetStartBattleCost(bool pvp) const;  // arena/StartBattleCost.cpp
  std::vector<Currency> GetCostToRankUpHero(const CharacterInstance& hero) const;
  int32_t GetMaxHeroLevel() const;

  // --- used only by tests so far
  bool AllowLocalBundles() const { return _allowLocalBundles; }
  int32_t Version() const { return _version; }
  ::HarvestManager& HarvestManager();
  std::string GetSuperTeamImageByIndex(int32_t index);  // "" for no such team (teams/TeamImage.cpp)
  // A player stored in a file on the device; if there is none, the package's player. Failures are logged.
  std::string LocalProfileFile;
  std::string DefaultProfileFile;
  bool WriteLocalProfileToDisk(const Json::Value& user) const;
  std::optional<std::string> ReadLocalProfileFromDisk() const;
  bool LoadLocalProfileFromDisk();
  void DeleteLocalProfile() const;
  // For failures that nothing else handles: the game no longer matches the server, so it restarts
  // (system/TransactionFailure.cpp).
  static void HandleTransactionFailure(const Json::Value& error);
  void PerformTollanIDLogin(const TollanIDInfo& info, Action<> success, Action<> failure);
  void PerformTollanIDSignUp(const TollanIDInfo& info, Action<> success, OnError failure);
  void PerformHarvestPveNode(const std::string& battleId, const std::string& nodeId, const std::string& mapId,
                             OnReply success = {}, OnReply failure = {});
  void PerformGetPveNodeState(const std::string& battleId, const std::string& nodeId,
                              const std::string& mapId, OnReply success = {}, OnReply failure = {});
  bool HasEnoughCurrencies(const std::vector<Currency>& costs) const { return CanAfford(costs); }
  bool AddCurrencies(const std::vector<Currency>& gains);  // up to the first that fails
  // Upgrades under way.
  std::vector<std::string> GetActiveUpgradeIds() const;
  int32_t GetNumActiveUpgrades() const { return static_cast<int32_t>(_profileData.UpgradeTimers.size()); }
  bool IsBeingUpgraded(std::string_view upgrade) const {
    return _profileData.UpgradeTimers.contains(upgrade);
  }
  int64_t GetUpgradeEndTime(std::string_view upgrade) const;  // 0 if it is not under way
  int64_t GetUpgradeTimeRemaining(std::string_view upgrade) const;
  std::string GetUpgradeTimeRemainingString(std::string_view upgrade) const {
    return GetTimeRemainingString(GetUpgradeTimeRemaining(upgrade));
  }
  static std::string GetTimeRemainingString(int64_t seconds);  // "100:00:05"

 private:
  struct Settled {
    int64_t amount;
    int64_t time;  // up to which refilling has been counted
  };
  Settled Settle(std::string_view currency) const;
  void Store(const std::string& currency, int64_t amount);
  int64_t SumOf(const std::vector<std::string>& currencies) const;

  void Apply(const Json::Value& user);
  void HandleFailure(NimbralHTTPCode code, const Json::Value& error, const WhenRefused& refused);
  void HandleReply(NimbralHTTPCode code, const std::string& error, const Json::Value& reply,
                   const OnReply& success, const WhenRefused& refused);
  // Sends a blocking request. `failure` gets a refusal as plain text. If it is empty, the player is told.
  void SendWrapped(const char* controller, const char* action, const Json::Value& body, OnReply success,
                   OnError failure);
  // Triggers the event `changed` once the server has agreed.
  void ChangeHero(const char* action, const Json::Value& body, EventName<std::string> changed,
                  const OnReply& success, const OnReply& failure);
  void OnGetSkyholmInfo(const Json::Value& result, int64_t askedAt);
  void Inspect(const char* action, const Json::Value& body, const OnInspected& success,
               const OnReply& failure);
  void LoadParts(const Json::Value& user);
  void UpdateLocalBundles();
  std::string CelebratedLevelKey() const;
  void LookForNewLevel();
  void RememberLevel() const;
  void DownloadUnlockableCharacterModels();

  const ProfileServices _services;
  EventManager& _events;
  std::string _id;
  int32_t _version = 0;
  bool _isLoaded = false;
  bool _allowLocalBundles = true;
  ::ProfileData _profileData;
  ::ProfileDataController _dataController;
  ::InventoryManager _inventoryManager;
  ::CharacterManager _characterManager;
  const std::unique_ptr<Parts> _parts;
  ::DailyDripManager _dailyDripManager;
};
