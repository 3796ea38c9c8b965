#include "game/arena/LeaderboardManagerV2.h"

#include "game/analytics/TrackingManager.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/profile/ProfilePart.h"

namespace {

const ProfilePart<LeaderboardManagerV2> leaderboard(
    {.make = [](Profile&) { return std::make_unique<LeaderboardManagerV2>(); },
     .load =
         [](LeaderboardManagerV2& boards, Profile&, const Json::Value& user) {
           if (!user["Leaderboards"].IsNull()) boards.Load(user["Leaderboards"]);
         },
     .tearDown = &LeaderboardManagerV2::Teardown});

}  // namespace

LeaderboardManagerV2& Profile::LeaderboardManagerV2() {
  return leaderboard.Of(*this);
}

void LeaderboardManagerV2::Load(const Json::Value& standings) {
  _currentLeaderboard.clear();
  for (const Json::Value& board : standings["current"].Elements())
    _currentLeaderboard.push_back(board["id"].Text());
  _collectibles.clear();
  for (const Json::Value& board : standings["expired"].Elements()) {
    _collectibles.push_back({board["id"].Text(), board["name"].Text(), board["userRank"].AsLong(),
                             board["count"].AsLong(), board["eligible"].AsBoolean(), board["rewards"]});
  }
}

void LeaderboardManagerV2::Teardown() {
  _collectibles.clear();
  _currentLeaderboard.clear();
}

const LeaderboardCollectible* LeaderboardManagerV2::GetCollectible() const {
  return _collectibles.empty() ? nullptr : &_collectibles.front();
}

void LeaderboardManagerV2::UpdateLeaderboardDelta(const Json::Value& gains) {
  const auto level = static_cast<uint8_t>(App().GetProfile().ProfileData().Level);
  for (const auto& [board, gain] : gains.Members()) {
    TrackingManager::Current().GlobalTrack("leaderboard_points_earned", gain.AsInt(), "economy",
                                           "leaderboard", "", {}, level);
  }
}

std::string LeaderboardManagerV2::GetRankPercentile(int64_t rank, int64_t count) {
  if (count <= 0) return "";
  const float all = static_cast<float>(count), share = static_cast<float>(rank) / all * 100;
  const bool isInUpperHalf = static_cast<float>(rank) <= all * 0.5f + 0.5f;
  const int percent = std::max(static_cast<int>(std::nearbyint(isInUpperHalf ? share : 100 - share)), 1);
  return T(isInUpperHalf ? "tf_top" : "tf_bottom") + " " + std::to_string(percent) + "%";
}
