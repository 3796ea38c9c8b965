#pragma once

#include "game/net/client/NimbralCodes.h"
#include "game/profile/CharacterManager.h"
#include "game/profile/CostManager.h"
#include "game/profile/DailyDripManager.h"
#include "game/profile/IProfile.h"
#include "game/profile/InventoryManager.h"
#include "game/profile/ProfileData.h"
#include "game/profile/ProfileDataController.h"

class BaseApp;
class CharacterAttributeIndex;
class CurrencyRechargeManager;
class EscrowManager;
class LoginRewardManager;
class MissionInstance;
class RuntimeVarsManager;

// What the profile works with. The actions are the application's part; a test may leave them out.
struct ProfileServices {
  BaseApp& app;
  GlobalConfigManager& config;
  DesignData design;
  const CharacterAttributeIndex& characters;
  const CostManager& costs;
  const CurrencyRechargeManager& recharges;
  const DailyDripStaticDataManager& dailyDrip;
  const RuntimeVarsManager& runtimeVars;
  LoginRewardManager& loginRewards;
  EscrowManager& escrow;
  Action<const Json::Value&> checkGates;     // with what a reply says besides its result
  Action<const std::string&> downloadModel;  // for later, by the name of the asset
  Action<> sayThatLocalBundlesAreOff;
  Action<const std::string&, Action<>> askToRetry;  // after a failure, with the id of its text
};

// An account of the publisher. It is sent, and never written down.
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

// The player: a mirror of what the server keeps, and the way on which every feature speaks to the server.
// Each reply that carries the player's state is applied before the feature hears of it.
class Profile final : public Tracked, public IProfile {
 public:
  static constexpr EventName<> ProfileLoadedEventName{"ProfileLoaded"};
  static constexpr EventName<std::string> CurrencyChangedEventName{"CurrencyChanged"};  // "": any of them
  static constexpr EventName<> TransactionSuccessfulEventName{"TransactionSuccessful"};
  // With the hero's prototype.
  static constexpr EventName<std::string> CharacterRankedUpEventName{"CharacterRankedUp"};
  static constexpr EventName<std::string> CharacterSkinChangedEventName{"CharacterSkinChanged"};
  static constexpr EventName<std::string> TalentsUpdatedEventName{"TalentsUpdated"};  // with the hero's id

  using OnReply = Action<const Json::Value&>;
  using OnError = Action<const std::string&>;

  explicit Profile(const ProfileServices& services);
  void Setup();
  void Teardown();
  void Load(const Json::Value& user);
  bool IsLoaded() const { return _isLoaded; }  // set up, that is

  bool Ready = false;               // transactions may be sent
  bool LevelUp = false;             // and the player has not been told yet
  bool PlayerMaxLevelFlag = false;  // it was the last level
  void PerformPlayerLevelUp();      // tells it, once

  const std::string& GetID() const override { return _id; }
  int32_t Version() const { return _version; }
  ::ProfileData& ProfileData() override { return _profileData; }
  const ::ProfileData& ProfileData() const { return _profileData; }
  ::CharacterManager& CharacterManager() override { return _characterManager; }
  ::InventoryManager& InventoryManager() { return _inventoryManager; }
  ::DailyDripManager& DailyDripManager() { return _dailyDripManager; }
  ::ProfileDataController& ProfileDataController() { return _dataController; }

  // Whether the player's country asks for a consent.
  bool IsGDPRAccont(const std::string& country) const;

  // --- transactions. A blocking one shows the busy indicator meanwhile.
  void SendProfileTransaction(const std::string& controller, const std::string& action, Json::Value data = {},
                              OnReply success = {}, OnReply failure = {}, bool blocking = false);
  // For those who want a refusal as its text.
  static OnReply CreateSuccessWrapperCallback(OnReply success, OnError failure);

  static Json::Value CostOf(
      const std::vector<Currency>& costs);  // amounts by currency, as the server reads it
  const ProfileServices& Services() const { return _services; }

  // --- heroes. What cannot be is refused here already, with its reason; a rank-up only answers false.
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
  bool PerformCollectMission(const MissionInstance& mission, OnReply success = {}, OnReply failure = {});
  void ResetProfileOnServer();
  void PerformTollanIDLogin(const TollanIDInfo& info, Action<> success, Action<> failure);
  void PerformTollanIDSignUp(const TollanIDInfo& info, Action<> success, OnError failure);
  void CustomerService(const CustomerServiceTicket& ticket, OnReply success = {}, OnReply failure = {});
  void PerformHarvestPveNode(const std::string& battleId, const std::string& nodeId, const std::string& mapId,
                             OnReply success = {}, OnReply failure = {});
  void PerformGetPveNodeState(const std::string& battleId, const std::string& nodeId,
                              const std::string& mapId, OnReply success = {}, OnReply failure = {});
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

  // --- currencies, with what has refilled up to now
  int64_t GetCurrency(std::string_view currency) const;
  int64_t GetCurrencySoftMax(std::string_view currency, int32_t levelOffset = 0) const;  // -1: refills never
  int64_t GetCurrencyHardMax(std::string_view currency) const;
  int32_t GetCurrencyRechargeSeconds(std::string_view currency) const;  // to the next one
  bool HasEnoughCurrency(const std::string& currency, int64_t amount) const;
  bool CanAfford(const std::vector<Currency>& costs) const override;
  // Each false, with nothing changed, when the purse does not hold that; clamped they go as far as it does.
  bool TryAddCurrency(const std::string& currency, int64_t amount, bool clamp = false);
  bool TryDeductCurrency(const std::string& currency, int64_t amount, bool clamp = false);
  bool DeductCurrencies(const std::vector<Currency>& costs);

  // --- costs. Nothing for an unknown id.
  std::optional<std::vector<Currency>> GetCost(std::string_view id) const;
  std::vector<Currency> GetStartBattleCost(bool pvp) const;
  std::vector<Currency> GetCostToRankUpHero(const CharacterInstance& hero) const;
  int32_t GetMaxHeroLevel() const;

  int64_t GetUpgradeTimeRemaining(std::string_view upgrade) const;
  static std::string GetTimeRemainingString(int64_t seconds);  // "100:00:05"

 private:
  struct Settled {
    int64_t amount;
    int64_t time;  // up to which refilling has been counted
  };
  Settled Settle(std::string_view currency) const;
  void Store(const std::string& currency, int64_t amount);
  int64_t SumOf(const std::vector<std::string>& currencies) const;

  void HandleReply(NimbralHTTPCode code, const std::string& error, const Json::Value& reply,
                   const OnReply& success, const OnReply& failure);
  void ChangeSkin(const char* action, const std::string& protoId, const std::string& skin,
                  const OnReply& success, OnReply failure);
  void OnGetSkyholmInfo(const Json::Value& result);
  void Inspect(const char* action, const Json::Value& body, const OnInspected& success,
               const OnReply& failure);
  void UpdateLocalBundles();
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
  ::DailyDripManager _dailyDripManager;
};
