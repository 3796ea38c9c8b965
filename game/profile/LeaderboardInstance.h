#pragma once

#include "game/cellar/EventManager.h"
#include "json/Enum.h"
#include "json/Value.h"

class Profile;

JSON_ENUM(LeaderboardType, Individual, IntraLeague, InterLeague, TournamentIndividual, TournamentLeague);

struct LeaderboardEntry {
  std::string UserKey;
  std::string Name;
  int64_t Score = 0;
  int32_t Rank = 0;  // from 1
};

struct LeaderboardEvent {
  LeaderboardType Type;
  std::vector<LeaderboardEntry> Entries;
};

// One leaderboard, which is fetched again when its data is too old. The data arrives as an event.
class LeaderboardInstance : public Tracked {
 public:
  static constexpr EventName<LeaderboardEvent> ReceivedLeaderboardData{"ReceivedLeaderboardData"};

  LeaderboardInstance(LeaderboardType type, Profile& profile, EventManager& events)
      : _type(type), _profile(profile), _events(events) {}
  void GetLeaderboardData();

  LeaderboardType Type() const { return _type; }

  // --- used only by tests so far
  const std::vector<LeaderboardEntry>& LeaderboardData() const { return _leaderboardData; }
  int64_t LastFetchTime() const { return _lastFetchTime; }
  bool FetchingData() const { return _fetchingData; }

 private:
  void SendDataMessage();
  void OnGetLeaderboardData(const Json::Value& rows);
  void OnGetLeaderboardDataFailed(const Json::Value& error);

  const LeaderboardType _type;
  Profile& _profile;
  EventManager& _events;
  std::vector<LeaderboardEntry> _leaderboardData;
  int64_t _lastFetchTime = 0;
  bool _fetchingData = false;
};
