#pragma once

#include "game/arena/IPvpMatchEntry.h"
#include "game/cellar/Event.h"
#include "game/data/records/Currency.h"
#include "game/profile/CharacterInstance.h"

class BattleInstance;
class EventManager;
class Profile;
class PvPEventDataPrototype;
class ScriptedBattlePrototype;
struct ArenaLadderEntry;

// The player's data in the arena: the tournament that is shown, its opponents, its leaderboard, and the
// rewards of its leagues. Replies to requests are passed on as events.
class PvPMatchManager final : public Tracked {
 public:
  using Event = std::shared_ptr<const PvPEventDataPrototype>;

  // An opponent in the list.
  struct PvPMatchEntry final : IPvpMatchEntry {
    bool cleared = false;  // the player has won
    std::vector<Reward> rewards;
    std::vector<int32_t> bonusPoints;  // additional trophies for each star
    std::shared_ptr<BattleInstance> battleInstance;
    int32_t opponentTrophies = 0;
    int32_t rank = 0;

    std::string GetOpponentName() const override;
    int32_t GetOpponentLevel() const override;
    const std::vector<Reward>& GetRewards() const override { return rewards; }
    std::shared_ptr<BattleInstance> GetBattleInstance() const override { return battleInstance; }
    int32_t GetOpponentTrophies() const override { return opponentTrophies; }
    int32_t GetOpponentRank() const override { return rank; }
    std::string CreateVpRangeStringFromMatchData() const override;
  };
  using Entry = std::shared_ptr<const PvPMatchEntry>;

  struct PvPMatchData {
    std::vector<Entry> matchList;
    int64_t expires = 0;  // in server time
    int32_t streak = 0;
    int64_t lastUpdated = 0;
    int32_t rank = 0;
  };

  // A place on the leaderboard.
  struct LeaderboardRank {
    std::shared_ptr<const CharacterInstance::SimpleCharacterInstance> CharacterLeader;
    std::string CharacterName;  // the name of the player
    std::string CharacterLeaderProtoId;
    int32_t CharacterLevel = 0;  // the level of the player
    int32_t CharacterRank = 0;
    Currency PlayerVp;
    int32_t LeaderboardPlayerRank = 0;
    std::string LeagueName, LeagueIcon;
    std::string UserId;
  };

  // A league, with its rewards at the end of the cycle.
  struct PvpRewards {
    int32_t Index = 0;  // within the ladder
    std::string LeagueName, LeagueIcon;
    Currency PlayerVp;                  // the trophies that it requires
    int32_t LeaderboardPlayerRank = 0;  // how many players it takes; 0 for all
    std::vector<Reward> Rewards;
  };

  static constexpr EventName<> PvPMatchDataUpdatedEvent{"PvPMatchDataUpdated"};
  static constexpr EventName<Json::Value> UpdateListMatchesName{"UpdatePVPListMatches"};  // with the reply
  static constexpr EventName<> ShowPvPInfoCardEvent{"ShowPvPInfoCard"};  // the player is new to the event
  static constexpr EventName<Json::Value> UpdateBattleLog{"UpdateBattleLog"};
  static constexpr const char* PvpFlagFirstTime = "FirstPvp";

  explicit PvPMatchManager(Profile& profile) : _profile(profile) {}
  void Teardown();

  // --- the tournaments
  const std::string& CurrentEventId() const { return _currentEventId; }
  void SetEventId(const std::string& eventId);  // forgets everything about the last one but the score
  // After a refusal, the player can try again.
  void GetUserPvpDataFromServer(Action<const Json::Value&> onReady = {}, bool blocking = false,
                                Action<> onRefused = {});
  const std::optional<std::vector<Event>>& EventData() const { return _eventData; }  // empty until loaded
  void SetEventData(std::vector<Event> events) { _eventData = std::move(events); }
  std::string GetArenaType(const std::string& eventId) const;
  std::string GetArenaType() const { return GetArenaType(_currentEventId); }
  // Null for an unknown id. If no events are loaded yet, this also logs an error.
  Event GetEventDataForProtoID(const std::string& protoId) const;
  Event GetEventDataForScheduleID(const std::string& scheduleId) const;

  // --- requests. If one fails, nothing changes.
  void GetMatchData();
  void GetNewMatchData(bool checkCurrency);
  void GetTop100();
  void GetBattleLog();
  void GetRewards();
  std::string GetRefreshCostId() const;

  // --- present state
  bool HasLoadedData() const { return _hasLoadedData; }
  const std::optional<PvPMatchData>& MatchData() const { return _matchData; }
  const std::vector<LeaderboardRank>& Top100() const { return _top100; }
  const std::optional<std::vector<PvpRewards>>& Leagues() const { return _pvpRewards; }  // the highest first
  const std::vector<Reward>& CompletionRewards() const { return _completionRewards; }    // for beating all
  int32_t PlayerRank() const { return _playerRank; }
  int32_t PlayerLeague() const { return _playerLeague; }
  Entry GetPvPMatchByBattleId(std::string_view battleId) const;  // null if there is none
  void Load(const Json::Value& matches);

  // --- battles. If these return false, nothing was sent, and the player has been told why.
  bool StartMatchBattle(int32_t superteamIndex, const std::string& battleId);
  // All battles in the arena start with this, whatever kind they are. Null is refused like a battle that is
  // not in the game's data any more.
  using CostIdOf = std::function<std::string(const ScriptedBattlePrototype&)>;
  bool StartBattle(const char* controller, const char* action, const BattleInstance* battle,
                   int32_t superteamIndex, const CostIdOf& costIdOf);

 private:
  using Answer = void (PvPMatchManager::*)(const Json::Value&);

  void Ask(const char* controller, const char* action, const Json::Value& body, Answer answer,
           const char* refusal = "request_refused");
  Json::Value EventBody() const;
  void OnMatchData(const Json::Value& result);
  void OnNewMatchData(const Json::Value& result);
  void OnTop100(const Json::Value& result);
  void OnBattleLog(const Json::Value& result);
  void OnRewards(const Json::Value& result);
  void OnStartBattleSuccess(const Json::Value& result);
  std::vector<ArenaLadderEntry> Ladder() const;
  std::string T(const std::string& textId) const;
  EventManager& Events() const;

  Profile& _profile;
  std::string _currentEventId;
  std::optional<std::vector<Event>> _eventData;
  bool _hasLoadedData = false;
  std::optional<PvPMatchData> _matchData;
  std::vector<LeaderboardRank> _top100;
  std::optional<std::vector<PvpRewards>> _pvpRewards;
  std::vector<Reward> _completionRewards;
  int32_t _playerRank = 0, _playerLeague = 0;
};

// The trophies among the rewards: "+20-28" if stars can add to them, and "-10" for a loss.
std::string VictoryPointRange(const std::vector<Reward>& rewards, const std::vector<int32_t>& bonusPoints);
