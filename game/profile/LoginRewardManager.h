#pragma once

#include "game/cellar/DataLoader.h"
#include "game/cellar/EventManager.h"
#include "game/cellar/Moment.h"
#include "game/data/records/Reward.h"
#include "json/OrderedMap.h"

class Profile;

// The rewards for the days on which the player comes back, by month, and how many of this month's were taken.
class LoginRewardManager : public Tracked {
 public:
  static constexpr const char* ServerLoginRewardController = "LoginRewardController";
  static constexpr EventName<> LoginRewardDataLoadedEvent{"LoginRewardDataLoadedEvent"};
  static constexpr EventName<> LoginRewardProfileDataUpdatedEvent{"LoginRewardProfileDataUpdatedEvent"};

  struct LoginRewardModel {
    explicit LoginRewardModel(const Json::Value& day);

    ::Reward Reward;
    bool Highlight;
    bool Sash;
    std::string SashText;
    Json::Value AsJson;  // in the form that reward lists read
  };
  using Month = std::vector<LoginRewardModel>;

  void Setup(Profile& profile, EventManager& events);
  void Teardown();
  void ReloadData(const DataLoader& load);
  void Load(const Json::Value& years);
  bool IsLoading() const { return _loading; }
  bool IsLoaded() const { return !_loading; }

  // --- the table. Months count from 0, days from 1. Null if there is no such entry.
  std::vector<std::string> MemberNames() const;  // the years
  const Month* GetRewardsForMonth(std::string_view year, int32_t month) const;
  const LoginRewardModel* GetRewardForDay(std::string_view year, int32_t month, int32_t day) const;
  int32_t NumberOfRewardsForMonth(std::string_view year, int32_t month) const;
  int32_t NumberOfRewardsInCurrentMonth() const;
  static int64_t GetTimeRemainingUntilReset(int64_t now);  // seconds until the month's last one

  // --- the player. While this data is locked, new records are ignored.
  void UpdateProfileData(const Json::Value& record);
  void UnlockLoginRewardData() { _canUpdateLoginRewardData = true; }
  int32_t TimesCollectedThisMonth() const { return _timesCollectedThisMonth; }
  int64_t LastTimeUpdated() const { return _lastTimeUpdated; }
  bool CanCollectDailyLoginReward() const { return _canCollectDailyLoginReward; }

  // The callbacks get whether the server agreed.
  void CollectReward(Action<bool> callback, bool blocking);
  void UpdateUser(Action<bool> callback);

  // --- used only by tests so far
  void LockLoginRewardData() { _canUpdateLoginRewardData = false; }

 private:
  void OnFileLoaded(const DataFile& file);
  void OnNewDay();
  void Send(const char* action, const Json::Value& body, const Action<bool>& callback, bool blocking);

  Ref<Profile> _profile;
  Ref<EventManager> _events;
  Json::OrderedMap<std::vector<Month>> _loginRewardData;  // by year
  bool _loading = false;
  double _startTime = 0;
  bool _canUpdateLoginRewardData = true;
  int32_t _timesCollectedThisMonth = 0;
  int64_t _lastTimeCollected = 0;
  int64_t _lastTimeUpdated = 0;
  bool _canCollectDailyLoginReward = false;
  Moment _newDay;
};
