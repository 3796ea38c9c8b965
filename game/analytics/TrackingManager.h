#pragma once

#include "game/cellar/Statistics.h"

class BattleInstance;
class BattleResultData;
class CombatantInstance;
class InboxMessage;
class MissionInstance;
class OstrelApp;
class ProfileData;
struct Currency;
struct Reward;

// An opponent in the arena.
struct ArenaOpponent {
  int32_t level = 0, trophies = 0;
  bool isRevenge = false;
};

// Features report here what the player does:
//
//   TrackingManager::Current().TrackUINavigationEntered("game", "heroes");
//
// These calls return nothing and never wait. They do nothing without an application, or until it has found
// its server. An event can be sent in up to three ways:
//
//   counter            AnalyticsManager -> the engagement service: a name, three words, a value, its data
//   publisher event    AnalyticsManager -> AvroWrapper -> the event service:
//                      "tollanaData" in the data, with every field of its schema in
//                      content/analytics/Schemas.json
//   attribution event  UserAcquisitionManager -> the attribution service and the social network:
//                      milestones only
//
// The methods for the events are in game/analytics/events/, with one file for each group.
class TrackingManager final : public Statistics {
 public:
  static constexpr const char* st1Battle = "battle";
  static constexpr const char* st1Pvp = "pvp";
  static constexpr const char* st1Pve = "pve";
  static constexpr const char* st1Tutorial = "tutorial";
  static constexpr const char* st1General = "general";
  static constexpr const char* st1Alliance = "alliance";
  static constexpr const char* nGoogle_play = "google_play";

  static TrackingManager& Current();  // the application's, or one that sends nothing

  void Setup(OstrelApp& app);
  void Teardown() { _app = nullptr; }
  void SetTransactionVersion(Text version) { _transactionId = version; }
  void SetPlatformVersion(Text version) { _platformId = version; }

  // --- the basis of all events
  void Track(Text n, Text st1, Text st2, Text st3, int32_t v, uint8_t l, const Json::Value& data);
  // For events that have no method below.
  void GlobalTrack(Text n, int32_t v, Text st1, Text st2 = "", Text st3 = "", Json::Value data = {},
                   uint8_t l = 0) override;
  // Information about the player, the purse and the current battle.
  Json::Value DefaultExtraData(const BattleInstance* biOverRideForDifficulty = nullptr) const;
  uint8_t GetPlayerLevel() const;
  const BattleInstance* GetBattleInstance() const;  // the current battle, or null (battle/OutpostManager.cpp)
  struct BattleInfo {
    std::string Difficulty;  // "normal", "hard", or "" if the battle is not on a map
  };
  BattleInfo GetBattleInfo(Text protoID) const;
  // "pve", "live_event", "pvp" or "survival_mode"; "" if no open campaign contains the battle.
  std::string GetCampaignKind(Text scriptedBattleId) const;
  static std::string GetCurrencyTypeString(const Currency& currency);
  static std::string ConstructPlayModeString(bool combatAuto, int32_t combatSpeed);  // "AUTO_2x"
  // Combines everything into one object of strings.
  Json::Value KontagentDataToAdjustData(Text n, Text st1, Text st2, Text st3,
                                        const Json::Value& extraData) const;

  void UpdateUserProperties(const ProfileData& profileData);
  void UpdateAllianceUserProperties(bool isInAlliance);

  // --- the store (PurchaseEvents.cpp)
  enum class SpendMethod : int32_t {
    store,
    talent_tree,
    character_upgrade,
    item_upgrade,
    item_purchase,
    revive
  };
  struct Product {
    float price = 0;
    std::string localizedPrice, currencyLocale;
  };
  struct Offer {
    std::string id, catalogId, iapPackageId;
    bool IsIAP = false, featured = false;
    std::optional<Product> product;  // of iapPackageId, if the platform's store knows it
  };
  struct InlinePurchase {
    std::string gameItemProtoId;
    bool isMaterial = false;
    std::string currencyRequired;  // what was bought, unless it was a material
    std::string costType;
    int32_t costAmount = 0;
  };
  // `cost` is ignored if the offer costs real money.
  void TrackPurchase(const Offer& offer, Costs cost, SpendMethod method = SpendMethod::store,
                     Text methodDescription = "");
  void TrackInvalidPurchase(const Offer& offer);
  void TrackInProgressPurchase(const Offer& offer);
  void TrackPendingReceiptVerification(const Offer& offer);
  void TrackInlinePurchase(const InlinePurchase& purchase);
  void TrackRevenue(Text productIdentifier, Text currency, double price, Text receipt);
  void IAP(Text sku, int32_t v);
  void TrackCustomizedOfferSeen(Text offerId, int64_t remainingTime);
  void TrackStoreMoreButtonClicked(Text tabName, bool movingRight);
  void TrackHeroProfileBuyShards(Text packID, Text storeTab, int32_t badgedPacks);

  // --- gains and expenses (EconomyEvents.cpp)
  void AddItem(Text proto, Text source, int32_t v);
  void AddCurrency(Text rewardId, Text st2, Text st3, const Json::Value& extraData, int32_t v) override;
  void AddHero(Text proto, Text source, int32_t value, Text location = "");
  void AddXPItem(Text proto, Text source, int32_t value, Text location = "");
  void AddMaterial(Text proto, Text source, int32_t value, int32_t rank, Text location = "");
  // Reports all currencies, materials, shards and experience items in the list with the methods above.
  void AddRewards(const std::vector<Reward>& rewards, Text source, Text location = "");
  void CurrencySpent(Costs currencies, Text n, Text sub1, Text sub3, Text purchaseLocation);
  void InsufficientCurrency(Costs currency, Text analyticsSt1, Text analyticsSt2) override;
  void TrackLoginBonus(const Json::Value& loginBonusData) override;
  void TrackDailySpin(Costs costs);
  void TrackPvpReward(const InboxMessage& message);
  void TrackRefreshPvp(Costs refresh);
  void TrackRefreshUpgradeEvents(Text location, const Currency& cost);

  // --- heroes, in their state before the change (HeroEvents.cpp)
  void CharacterRankUp(Hero character, Costs costs, int32_t remainingShards) override;
  void CharacterLevelUp(Hero character, Costs costs) override;
  void ApplyHeroXP(Hero character, Costs costs) override;
  void CharacterPrestige(Hero character, Costs costs);
  void CharacterUnlockSkinChange(Hero character, Costs costs);
  void GearLevelUp(Hero character, Text gearProtoId, Costs costs) override;
  void GearRankUp(Hero character, Costs costs) override;
  void SkillLevelUp(Hero character, Text skillId, Costs costs);
  void TrackCharacterCheckedPrestige(Hero character);
  void TrackCharacterSeenPrestigePopup(Hero character);
  void TrackPrestigeFTUESeen(Hero character);
  void TrackCharacterPrestiged(Hero character);
  void TrackCharacterSkinChange(Text protoId, Text fromSkin, Text toSkin);

  // --- teams (HeroEvents.cpp)
  void AssignSuperteam(const TeamChange& change) override;
  void RemoveSuperteam(const TeamChange& change) override;
  // While the player chooses a team for a battle, missing currency is reported as missing for that battle.
  struct TeamScreen {
    bool isBattle = false;
    std::string scriptedBattleID;
    std::string pvpBattleInstanceID, matchmakingBand;  // in the arena
  };
  void SuperteamUIControllerActive(const TeamScreen& screen) { _activeParams = screen; }
  void SuperteamUIControllerDeActive() { _activeParams = {}; }

  // --- battles (BattleEvents.cpp)
  struct SurvivalRun {
    int32_t nodesCleared = 0;
    std::vector<std::string> team;  // ids of heroes
    std::vector<std::string> dead;  // all heroes without health in this run
  };
  // `opponent` is the arena's entry for this battle, if there is one.
  void StartedBattle(const BattleInstance& battle, bool combatAuto, int32_t combatSpeed,
                     const std::optional<ArenaOpponent>& opponent = std::nullopt);
  void CurrencySpentForBattle(const BattleInstance& battle);
  void FinishedBattle(const BattleResultData& results, const BattleInstance& battle, bool combatAuto,
                      int32_t combatSpeed);
  void TrackCombatRating(Text source, int32_t value, Text location);
  void TrackAutoResolve(const BattleResultData& results, int32_t sweeps = 1);
  void TrackHeroicBattleRefresh(const Json::Value& battleRefreshData);
  void PvpAbandon(Text st2);
  void TrackSurvivalBattle(const BattleResultData& results, bool abandoned, const SurvivalRun& run);
  void TrackSurvivalModePaidReset(int32_t resetNumber, Costs resetCost, int64_t timeRemaining);

  // --- missions (MissionEvents.cpp)
  struct AllianceGoal {
    std::string missionId, missionName;
    int64_t secondsRemaining = 0;
    int32_t goalIndex = 0, progressCount = 0, targetCount = 0;  // of the player's own goal
  };
  void TrackMissionStart(const MissionInstance& mission);
  void TrackMissionCompleted(const MissionInstance& mission);
  void TrackMissionFailed(Text protoId);
  void TrackMissionCompletedRewardsCollected(const MissionInstance& mission);
  void TrackAllianceMissionGoalCompletedRewardsCollected(const AllianceGoal& goal);

  // --- alliances (AllianceEvents.cpp)
  void TrackAllianceCreate();
  void TrackAllianceJoin();
  void TrackAllianceJoinOrigin(Text originClick);
  void TrackAllianceJoinSuccess();
  void TrackAllianceCancelJoin();
  void TrackAllianceCancelJoinOrigin(Text originClick);
  void TrackAllianceAcceptJoinRequest();
  void TrackAllianceAcceptRequest();
  void TrackAllianceIgnoreRequest();
  void TrackAddAllianceMember(Text allianceId, Text userIdAdded, int32_t memberCount);
  void TrackDeleteAllianceMember(Text allianceId, Text userIdDeleted, int32_t memberCount);
  void TrackDisbandAlliance(Text allianceId);

  // --- screens, consent and the device (PlayerEvents.cpp)
  void TrackUINavigationEntered(Text navigationLocation, Text tabClicked);
  void TrackReturnToSkyholm();
  void TrackSkyholmRoomUnlock(Text roomName);
  void TrackInspectProfile(Text inspectName, Text id, Text previousMenuName, Text menuAction) override;
  void TrackFTUEStart();
  void TrackFTUEComplete();
  void TrackSeenFlag(Text flag) override;
  void TrackGDPRToSSeen(Text country);
  void TrackGDPRToSAccepted(Text country);
  void TrackGDPRConsentsSeen(Text country);
  void TrackGDPRConsentsChanged(Text country, Text consent1aValue, Text consent1bValue);
  void TrackSocialAuth();
  void TrackSocialAuthDelay(int32_t seconds);
  void TrackRateMe(Text buttonName, Text generalCategory, Text categorySpecifics, Text experiment);
  void TrackNativeShare(Text name) override;
  void TrackKTEvent(Text eventName, Text st1, Text st2 = "", Text st3 = "");
  void TrackInsufficientDiskSpace(int64_t freeSpaceInMB);
  void QualityDetected(Text description) override;  // once per device

  // --- used only by tests so far
  void TrackInvalidInlinePurchase(const InlinePurchase& purchase);
  void TrackItemPreviewed(Text itemType, Text itemName);
  void ItemEquipped(Text itemName, Text characterId);
  void ItemRemoved(Text itemName, Text characterId);
  void TrackTalentPoint(Hero character, Text abilityId, int32_t cost);
  void ToggleAutoComplete(bool autoCompleteActive, int32_t combatSpeed, const BattleInstance& battle);
  void ToggleBattleSpeed(bool battleSpeedAccelerated, const BattleInstance& battle);
  void TrackStatusEffectInfoClicked(Text characterProtoId, int32_t numStatusEffects);
  void CombatantDeath(const CombatantInstance& dead, const CombatantInstance* killer, Text abilityProtoID);
  void PvpHarvest(Text st2);
  void TrackQuestStart();
  void TrackEventMessage(Text message, Text messageAction, Text type, int32_t expirationTime);

 private:
  friend class TrackedEvent;

  Json::Value Identity() const;
  std::string AllianceOfPlayer() const;  // "" for none (alliance/AllianceController.cpp)
  void Publish(const Json::Value& block, const Json::Value& data);

  OstrelApp* _app = nullptr;  // between Setup and Teardown
  std::string _uuid, _platformId, _transactionId, _modelProductName, _adjustId;
  TeamScreen _activeParams;
};
