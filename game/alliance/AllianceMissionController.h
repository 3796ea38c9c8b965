#pragma once

#include "game/alliance/AllianceMissionInfo.h"
#include "game/cellar/Listening.h"
#include "game/cellar/Moment.h"

class OstrelApp;
struct SkyholmInfo;
enum class CampaignType : int32_t;

// The missions that the members of an alliance do together, and the ranking of all alliances. When a mission
// ends, this loads the new state by itself.
class AllianceMissionController : public Tracked {
 public:
  using RewardTiers = std::vector<AllianceLeaderboardRewardsData>;
  using Ranking = std::vector<AllianceLeaderboardData>;

  static constexpr EventName<> AllianceMissionsRefreshName{"AllianceMissionsRefresh"};
  static constexpr EventName<> AllianceContributorsRefreshName{"AllianceContributorsRefresh"};
  static constexpr EventName<AllianceScoreRank> AllianceTopRankRefreshName{"AllianceTopRankRefresh"};
  static constexpr EventName<RewardTiers> AllianceTopRewardsRefreshName{"AllianceTopRewardsRefresh"};
  static constexpr EventName<Ranking> AllianceTopRefreshName{"AllianceTopRefresh"};
  static constexpr EventName<int64_t> AllianceMissionTimerEventName{"AllianceMissionsTimerUpdate"};
  static constexpr EventName<int32_t> AllianceMissionCollectedName{"AllianceMissionCollected"};
  static constexpr EventName<> AllianceMissionCollectFailedName{"AllianceMissionCollectFailed"};

  void Setup(OstrelApp& app);
  void Teardown();

  void RequestAllianceMissionInfo(bool blocking);
  void RequestAllianceMissionContributorInfo(bool blocking);
  void RequestAllianceLeaderboardInfo(bool blocking);
  void RequestCollectMissionRewards(int32_t missionGoalIndex);
  void RequestMarkSeenAllianceMission();

  // These are empty before the first reply.
  const std::optional<AllianceMissionInfo>& GetCurrentAllianceMissionInfo() const { return _missionInfo; }
  const std::optional<AllianceContributorsInfo>& GetAllianceContributorsInfo() const { return _contributors; }
  int64_t GetMissionTimeLeft() const;  // until it ends, or else until the next one begins
  int64_t GetCurrentAllianceLeaderboardTimeLeft() const;
  bool HasUnclaimedGoal() const;
  bool HasSeenNewMissions() const;
  // Whether the mission asks for this hero in such a battle. Missions for the campaign count only heroic
  // maps.
  bool IsRequired(const std::string& heroPrototype, CampaignType battle, bool isHeroic) const;

  static bool MeetsAllianceMissionBattleTypeRequirement(CampaignType campaignType,
                                                        AllianceMissionBattleType battleType);

 private:
  using OnReply = Action<const Json::Value&>;
  void Send(const char* controller, const char* action, const Json::Value& body, const OnReply& success,
            bool blocking, const Action<>& failed = {});
  void OnSkyholmInfo(const SkyholmInfo& info);
  void OnRequestAllianceMissionInfo(const Json::Value& result);
  void OnRequestAllianceLeaderboardInfo(const Json::Value& result);
  void Refresh();
  int64_t GetMissionChange() const;

  int32_t _updateTask = -1;
  Moment _missionEnds;
  Listening _heard;
  std::optional<AllianceMissionInfo> _missionInfo;
  std::optional<AllianceContributorsInfo> _contributors;
  int64_t _topLeaderboardEndTime = 0;
};
