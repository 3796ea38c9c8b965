#pragma once

#include "engine/base/Action.h"
#include "game/cellar/BattleWords.h"
#include "game/data/records/Currency.h"
#include "json/Value.h"

class BattleInstance;
class BattleModel;
class BattleResultData;
class CharacterInstance;
class EventManager;
class GameCondition;
class OstrelApp;
class Profile;
class StatusEffectSnapshot;
struct BattleSpecialConditions;

// Talks to the server about battles: it starts them, sends their results, sweeps them, and asks how often
// they may be fought. These are the steps of a battle:
//
//   StartPvEFight -> the server's battle -> TurnBasedCombatReadyState (the arena is loaded)
//   -> TurnBasedCombatCameraIntroState -> TurnBasedCombatState (the BattleManager runs it)
//   -> FinishBattle -> "BattleFinished" -> CombatSummaryState (the result screen) -> the hub
//
// Functions that return false have sent nothing, and have told the player why. The game never subtracts a
// price itself: each reply contains what the player has left.
class OutpostManager final : public Tracked {
 public:
  using Battle = std::shared_ptr<BattleInstance>;
  using Results = std::shared_ptr<BattleResultData>;
  using Conditions = std::vector<std::shared_ptr<const GameCondition>>;
  using Effects = std::vector<StatusEffectSnapshot>;
  using OnReply = Action<const Json::Value&>;
  using Id = const std::string&;

  struct CoolDownData {
    std::string BattleInstanceID;  // of the scripted battle
    int32_t DailyRefreshCount = 0;
    int32_t DailyBattleFought = 0;
  };
  struct MapCoolDownData {
    std::string MapSetId;
    int32_t DailyBattlesFought = 0;
    int64_t CooldownEndTime = 0;
    int32_t ResetCount = 0;
  };
  struct BattleAllowedCharacter {
    std::shared_ptr<CharacterInstance> character;
    Effects battleEffects;  // those of the stage that affect this hero
  };

  static constexpr const char* ServerBattleController = "BattleController";

  // Each start that was sent triggers one of these two. If the connection was lost, it may trigger both,
  // because a retry can still succeed.
  static constexpr EventName<> StartBattleSuccessEventName{"StartBattleSuccessEventName"};
  static constexpr EventName<> StartBattleFailEventName{"StartBattleFailEventName"};
  static constexpr EventName<> StartBattleFailed{"StartBattleFailed"};  // the server names unmet requirements
  // If the player has left without sending the result, the event names no scripted battle.
  static constexpr auto BattleFinishedEventName = BattleWords::BattleFinishedEventName;
  static constexpr EventName<Results> AutoResolveEventName{"AutoResolve"};
  static constexpr EventName<std::string> BattleReplayLoadedEventName{"BattleReplayLoaded"};
  static constexpr EventName<std::string> PVPTargetsFoundEventName{"PVPTargetsFound"};  // the battle's id
  static constexpr EventName<CoolDownData> CoolDownDataEventName{"Cooldown"};
  static constexpr EventName<std::vector<CoolDownData>> ListCoolDownDataEventName{"CooldownList"};
  static constexpr EventName<MapCoolDownData> MapCoolDownDataEventName{"MapCooldownEvent"};
  static constexpr EventName<std::vector<MapCoolDownData>> ListMapCoolDownDataEventName{"MapCooldownList"};
  static constexpr EventName<> CoolDownRefusedEventName{"CooldownRefused"};  // no counters will arrive
  // The value says whether it succeeded.
  static constexpr EventName<bool> RefreshMapTransactionCompleteEventName{"RefreshMapTransactionComplete"};
  static constexpr EventName<bool> ResetMapBattleCountTransactionCompleteEventName{
      "ResetMapBattleCountTransactionComplete"};

  explicit OutpostManager(Profile& profile) : _profile(profile) {}
  void Load(const Json::Value& outpostData);
  void LoadBattleInstances(const Json::Value& records);  // replaces all but the fake ones
  void Teardown();

  // --- the battles that the player can start, or has started. Pointers to them stay valid after a load.
  Battle CurrentBattleInstance;    // the one that is being started or fought
  int32_t AttackSuperTeamID = -1;  // the team that was sent into it
  // True from the server's start to its verdict. A player who restarts the game in between loses the battle.
  bool IsInBattle() const;
  const std::vector<Battle>& BattleInstances() const { return _battleInstances; }
  Battle GetBattleInstanceById(std::string_view battleID) const;  // null if there is none
  void AddNewBattleInstance(Battle battle) { _battleInstances.push_back(std::move(battle)); }
  void ClearBattleInstances();

  // --- fighting
  bool StartPvEFight(Id scriptedBattleId, int32_t superteamIndex);
  // Against the opponent whom FindPvPTarget has found (arena/OutpostManagerPvP.cpp).
  bool StartPvPBattle(Id battleId, int32_t superteamIndex);
  // From the last blow on, the result is stored on the device until the server has it. If sending it fails,
  // the player can retry or leave. A result that is left over, even by a crash, is sent when the hub opens.
  Json::Value KeepResult(const BattleModel& battleModel) const;  // returns the request that sends it
  void FinishBattle(const BattleModel& battleModel);
  void SendUnsentResult();
  bool HasUnsentResult() const { return UnsentResult().IsObject(); }
  // The scene that the hub plays after a first victory. Kept until it is over, even if the game is closed.
  std::string SceneAtHome() const;  // "" if there is none
  void ForgetSceneAtHome() const;
  // If a sweep fails, this asks for the battle's counters, so "Cooldown" follows instead of "AutoResolve".
  bool AutoResolve(Id scriptedBattleId);
  bool MultiAutoResolve(Id scriptedBattleId, int32_t autoResolveCount);
  void LoadBattleReplay(Id battleReplayId);

  // --- for features that start other kinds of battles
  bool Refuse(Id titleId, Id bodyId) const;  // shows a pop-up that says why, and returns false
  bool CheckFunds(const std::vector<Currency>& costs, int64_t times = 1) const;
  // Every battle starts with this. If there is a stored result, it is sent first.
  void SendStart(const char* controller, const char* action, const Json::Value& body, OnReply started,
                 OnReply refused);
  void Enter(const Json::Value& battle);            // with the battle from the server's reply
  void OnStartRefused(const Json::Value& refusal);  // `refusal` is null if the connection was lost

  // --- who may enter a battle, and what its stage does to them (OutpostManagerConditions.cpp)
  Conditions GetBattleRequirements(Id battleProtoId) const;
  Conditions GetBattleRestrictions(Id battleProtoId) const;
  Effects GetBattleAttackerEffects(Id battleProtoId) const;
  bool CanStartBattle(Id battleProtoId, int32_t superteamIndex) const;
  bool CanStartBattle(Id battleProtoId, int32_t superteamIndex, Conditions& requirementsFailed,
                      Conditions& restrictionsFailed) const;
  static bool CharacterMeetsCriteria(const CharacterInstance& character, const Conditions& requirements,
                                     const Conditions& restrictions);
  // The heroes that no restriction excludes; nobody if the battle has no conditions.
  std::vector<std::string> GetAllowedCharactersIDForBattle(
      Id battleProtoId, const std::vector<std::string>& characterProtoIDs) const;
  Effects GetModifiersAffectingCharacter(CharacterInstance& character, Id battleProtoId) const;
  void CharacterHasStageModifier(CharacterInstance& character, Id scriptedBattleID, bool& hasBuff,
                                 bool& hasDebuff) const;

  // --- how often battles can be fought today (OutpostManagerCooldowns.cpp). The answers arrive as events.
  void GetCoolDownData(Id scriptedBattleId);
  void GetCoolDownDataForBattles(const std::vector<std::string>& battleIds);
  void GetMapCoolDownData(Id mapSetId);
  void GetMapCoolDownDataForBattles(const std::vector<std::string>& mapSetIds);
  void RefreshBattle(Id scriptedBattleId, const Currency& cost);
  void RefreshMap(Id mapSetId, const Currency& cost);
  void ResetMapBattleCount(Id mapSetId, const Currency& cost);
  // The next map of the story to play, in the mode that was used last.
  static void GetNextCampaignAndMap(const OstrelApp& app, std::string& campaignID, std::string& mapID,
                                    bool forceHeroicMode);

  // --- used only by tests so far
  void ClearFakeBattleInstances();
  Effects GetBattleDefenderEffects(Id battleProtoId) const;
  std::vector<BattleAllowedCharacter> GetAllowedCharactersForBattle(Id battleProtoId) const;
  // Other players on the nodes of a map (arena/OutpostManagerPvP.cpp).
  int64_t PvPLastSearchTime() const { return _pvpLastSearchTime; }
  bool PvPLastSearchValid() const;
  bool FindPvPTarget(Id campaignId, Id mapId, Id nodeId, bool force);
  bool RevengePvP(Id campaignId, Id mapId, Id nodeId);

 private:
  EventManager& Events() const;
  std::string T(Id textId) const;
  bool CheckTeam(int32_t superteamIndex) const;
  bool CheckEntry(Id scriptedBattleId, int32_t superteamIndex) const;
  bool IsOnOpenMap(Id scriptedBattleId) const;  // campaign/OutpostManagerRoad.cpp
  std::string TournamentId() const;             // the one that is being shown; it is sent with every result

  void SendStart(const char* action, const Json::Value& body);
  void StartBattleCallback(const Json::Value& result);
  void Upload(const Json::Value& body);
  void FinishBattleCallback(Id battleId, const Json::Value& result);
  std::string UnsentResultKey() const;
  std::string SceneAtHomeKey() const;
  Json::Value UnsentResult() const;
  void ForgetUnsentResult(const Json::Value& body) const;
  void OnUploadFailed(const Json::Value& body, const Json::Value& error);
  void LeaveWithoutResult();
  bool Sweep(const char* action, const Json::Value& body, int32_t count);

  std::shared_ptr<const BattleSpecialConditions> ConditionsOf(Id battleProtoId) const;

  bool MarkInFlight(Id id);
  void Ask(const char* action, const Json::Value& body, void (OutpostManager::*answered)(const Json::Value&),
           const std::vector<std::string>& inFlight);
  void CoolDownDataCallback(const Json::Value& result);
  void CoolDownBattlesDataCallback(const Json::Value& result);
  void MapCoolDownDataCallback(const Json::Value& result);
  void MapCoolDownBattlesDataCallback(const Json::Value& result);
  void PayForMap(const char* action, Id mapSetId, const Currency& cost, EventName<bool> complete,
                 Id refusalTitleId, Id refusalBodyId);

  Profile& _profile;
  std::vector<Battle> _battleInstances;
  int64_t _pvpLastSearchTime = 0;
  std::vector<std::string> _inFlight;  // battles and map sets whose counters have been asked for
};
