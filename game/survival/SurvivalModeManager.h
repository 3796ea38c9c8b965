#pragma once

#include <deque>

#include "game/cellar/Event.h"
#include "game/cellar/Moment.h"
#include "game/combat/sim/BattleResultData.h"
#include "game/data/records/ThreatNodePrototype.h"
#include "game/data/tables/CostManager.h"

class OstrelApp;

// The survival mode, or "long table", as the server last described it: the threats of the day, the team with
// its wounds, and battles that were interrupted. It also notices the end of the day.
class SurvivalModeManager final : public Tracked {
 public:
  static constexpr EventName<> SurvivalModeOpenedMessage{"SurvivalModeOpened"};
  static constexpr EventName<> SurvivalModeClosedMessage{"SurvivalModeClosed"};  // all threats are cleared
  static constexpr EventName<> SurvivalModeRolledOverMessage{"SurvivalModeRolledOver"};
  static constexpr EventName<> SurvivalModeUserDataUpdatedMessage{"SurvivalModeUserDataUpdated"};
  static constexpr EventName<> SurvivalModePaidResetHappenedMessage{"SurvivalModePaidResetHappened"};

  JSON_MEMBER_ENUM(StartBattleResultCode, Success, TransactionFailure, NoNodesData = 10, InvalidNodeIndex,
                   AnotherNodeAlreadyEngaged, NodeAlreadyCleared, EmptyTeamProvided, EmptyFinalTeam,
                   SurvivalModeExpired, BattleCouldNotBeStarted, ModeNotRunning);

  struct ThreatNode {
    std::string NodeProtoId, ThreatId;
    bool Cleared = false;
    Json::Value BattleJson;

    std::shared_ptr<const ThreatNodePrototype> PrototypeNode() const;  // null if the game does not know it
    const ThreatNodePrototype::Threat* PrototypeThreat() const;
    std::string ScriptedBattle() const { return BattleJson["ScriptedBattle"].Text(); }
  };

  // The team, and the condition of everybody who has fought today.
  struct SurvivalModePlayerData {
    using Team = std::vector<std::string>;  // ids of heroes, "" for an empty place

    bool LockLocalTeam = false;  // true while the player edits the team
    Team ServerTeam, LocallyModifiedTeam;
    CharacterStatusMap playersCharacterStatusData;

    const CharacterStatusData* TryGetCharacterStatus(std::string_view characterId) const;  // null: unhurt
    void UpdateFromJson(const Json::Value& record);
    // A negative position means the hero's present place, or else the first free one.
    bool AddCharacterToTeamLocally(const std::string& characterId, int32_t teamPosition);
    bool RemoveCharacterFromTeamLocally(const std::string& characterId);
  };

  void Setup(OstrelApp& hostApp);
  void Teardown();

  bool DataLoaded() const { return _dataLoaded; }
  int32_t TotalNodes() const { return static_cast<int32_t>(_nodes.size()); }
  const ThreatNode* GetNodeByIndex(int32_t index) const;  // null if there is none
  int64_t TimeRemaining() const;
  // How dangerous the day has become: the number of special tiers that are cleared.
  int32_t SpecialTiersCleared() const;

  int64_t NextRolloverTime = 0;
  int32_t NumNodesCleared = 0;
  bool SurvivalModeComplete = false;
  int32_t EngagedNode = -1;
  int32_t NumResetsMade = 0;
  CostManager::Cost NextResetCost;
  bool ActiveBattleExists = false;
  int32_t ActiveBattleRewardsTier = 0;
  bool ActiveBattleStartedPreRollover = false;
  bool LastBattleIsOfToday = true;
  SurvivalModePlayerData PlayerData;

  // --- requests
  void RefetchData(Action<> onFetched = {});
  void PopulateData(const Json::Value& result);
  void FlushTeam(Action<bool> onComplete = {}, bool blocking = true);
  void StartBattle(int32_t nodeIndex, Action<StartBattleResultCode> onComplete = {});
  void OnBattleFinished(const BattleResultData& results);
  void PerformPaidReset(Action<bool> onComplete, bool blocking);

  int32_t NumAbandonedBattles() const { return static_cast<int32_t>(_abandonedBattleResults.size()); }
  std::shared_ptr<BattleResultData> PopNextAbandonedBattleResults();  // null when all have been shown
  void TrackBattle(const BattleResultData& results, bool abandoned) const;

 private:
  void OnDayEnded();
  void UpdateSurvivalModeData(const Json::Value& record);
  void OnStartAnswered(int32_t nodeIndex, const Json::Value& result,
                       const Action<StartBattleResultCode>& onComplete);
  void Send(const char* action, Json::Value body, Action<const Json::Value&> success,
            Action<const Json::Value&> failure, bool blocking) const;

  Ref<OstrelApp> app;
  std::vector<ThreatNode> _nodes;
  std::deque<std::shared_ptr<BattleResultData>> _abandonedBattleResults;
  Moment _dayEnds;
  int64_t _toldRollover = 0;
  bool _dataLoaded = false, _isFetchingData = false;
  Action<> _onFetched;
};
