#pragma once

#include "game/net/client/NimbralCodes.h"
#include "game/profile/CharacterManager.h"
#include "game/profile/IProfile.h"
#include "game/profile/InventoryManager.h"
#include "game/profile/ProfileData.h"
#include "game/profile/ProfileDataController.h"

class BaseApp;
class CharacterAttributeIndex;
class CostManager;
class CurrencyRechargeManager;
class RuntimeVarsManager;

// What the profile works with. The actions are the application's part; a test may leave them out.
struct ProfileServices {
  BaseApp& app;
  GlobalConfigManager& config;
  DesignData design;
  const CharacterAttributeIndex& characters;
  const CostManager& costs;
  const CurrencyRechargeManager& recharges;
  const RuntimeVarsManager& runtimeVars;
  Action<const Json::Value&> checkGates;     // with what a reply says besides its result
  Action<const std::string&> downloadModel;  // for later, by the name of the asset
  Action<> sayThatLocalBundlesAreOff;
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

  bool Ready = false;    // transactions may be sent
  bool LevelUp = false;  // and the player has not been told yet

  const std::string& GetID() const override { return _id; }
  int32_t Version() const { return _version; }
  ::ProfileData& ProfileData() override { return _profileData; }
  const ::ProfileData& ProfileData() const { return _profileData; }
  ::CharacterManager& CharacterManager() override { return _characterManager; }
  ::InventoryManager& InventoryManager() { return _inventoryManager; }
  ::ProfileDataController& ProfileDataController() { return _dataController; }

  // Whether the player's country asks for a consent.
  bool IsGDPRAccont(const std::string& country) const;

  // --- transactions. A blocking one shows the busy indicator meanwhile.
  void SendProfileTransaction(const std::string& controller, const std::string& action, Json::Value data = {},
                              OnReply success = {}, OnReply failure = {}, bool blocking = false);
  // For those who want a refusal as its text.
  static OnReply CreateSuccessWrapperCallback(OnReply success, OnError failure);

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
};
