#include "game/profile/LeaderboardInstance.h"

#include "game/cellar/ServerTime.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/profile/Profile.h"

void LeaderboardInstance::GetLeaderboardData() {
  const int32_t fresh = _profile.Services().config.leaderboardRefreshTime;
  if (_fetchingData || ServerTime::Now < _lastFetchTime + fresh) return SendDataMessage();
  _fetchingData = true;
  _profile.SendProfileTransaction("LeaderboardController", "GetDefaultLeaderboard",
                                  Json::Value::Object({{"type", Json::NameOf(_type)}}),
                                  {this, &LeaderboardInstance::OnGetLeaderboardData},
                                  {this, &LeaderboardInstance::OnGetLeaderboardDataFailed}, true);
}

void LeaderboardInstance::SendDataMessage() {
  _events.QueueEvent(ReceivedLeaderboardData, LeaderboardEvent{_type, _leaderboardData});
}

void LeaderboardInstance::OnGetLeaderboardData(const Json::Value& rows) {
  _leaderboardData.clear();
  for (const Json::Value& row : rows.Elements()) {
    _leaderboardData.push_back({row["userKey"].Text(), row["name"].Text(), row["score"].AsLong(),
                                static_cast<int32_t>(_leaderboardData.size()) + 1});
  }
  _lastFetchTime = ServerTime::Now;
  _fetchingData = false;
  SendDataMessage();
}

void LeaderboardInstance::OnGetLeaderboardDataFailed(const Json::Value&) {
  _fetchingData = false;
  _profile.Services().askToRetry("tf_cant_get_leaderboards",
                                 {this, &LeaderboardInstance::GetLeaderboardData});
}
