#include "game/profile/LoginRewardManager.h"

#include <chrono>

#include "engine/base/Clock.h"
#include "game/cellar/Files.h"
#include "game/cellar/LoggingManager.h"
#include "game/cellar/Statistics.h"
#include "game/data/config/ConfigFile.h"
#include "game/profile/Profile.h"

namespace {

constexpr const char* collectAction = "CollectDailyLoginBonus";

using Days = std::chrono::sys_days;

Days DayOf(int64_t unixTime) {
  return std::chrono::floor<std::chrono::days>(std::chrono::sys_seconds(std::chrono::seconds(unixTime)));
}

}  // namespace

LoginRewardManager::LoginRewardModel::LoginRewardModel(const Json::Value& day)
    : Highlight(day["Highlight"].AsBoolean()),
      Sash(day["Sash"].AsBoolean()),
      SashText(day["SashText"].Text()),
      AsJson(Json::Factory::Clone(day)) {
  AsJson.SetItem("ID", day["Reward"]);
  Reward.ID = day["Reward"].Text();
  Reward.Type = day["Type"].Text();
  Reward.Amount = day["Amount"].AsLong();
  Reward.Rank = day["Rank"].AsInt();
  Reward.SetPotentialRange(day["Amount"].Text());
}

void LoginRewardManager::Setup(Profile& profile, EventManager& events) {
  _profile = &profile;
  _events = &events;
}

void LoginRewardManager::Teardown() {
  _newDay.Cancel();
  _loginRewardData.clear();
  UnlockLoginRewardData();  // for the next player
}

// --- the table

void LoginRewardManager::ReloadData(const DataLoader& load) {
  _startTime = Clock::SinceStart();
  _loading = true;
  load(Files::loginRewardDataFile, {this, &LoginRewardManager::OnFileLoaded});
}

void LoginRewardManager::OnFileLoaded(const DataFile& file) {
  ReadConfigFile(file, [this](const Json::Value& years) {
    Load(years);
    if (_events) _events->QueueEvent(LoginRewardDataLoadedEvent);
  });
  _loading = false;
  const std::string seconds = std::to_string(Clock::SinceStart() - _startTime);
  LoggingManager::Log("ProgressionDataLoader: " + file.name + " loaded in " + seconds);
  LoggingManager::Log("ProgressionDataLoader Load in " + seconds);
}

void LoginRewardManager::Load(const Json::Value& years) {
  if (years.IsNull()) return;
  _loginRewardData.clear();
  for (const auto& [year, months] : years.Members()) {
    std::vector<Month>& table = _loginRewardData[year];
    for (const Json::Value& month : months.Elements()) {
      Month& days = table.emplace_back();
      for (const Json::Value& day : month.Elements()) days.emplace_back(day);
    }
  }
}

std::vector<std::string> LoginRewardManager::MemberNames() const {
  std::vector<std::string> years;
  for (const auto& [year, months] : _loginRewardData) years.push_back(year);
  return years;
}

const LoginRewardManager::Month* LoginRewardManager::GetRewardsForMonth(std::string_view year,
                                                                        int32_t month) const {
  const auto months = _loginRewardData.find(year);
  if (months == _loginRewardData.end() || month < 0 || month >= std::ssize(months->second)) return nullptr;
  return &months->second[month];
}

const LoginRewardManager::LoginRewardModel* LoginRewardManager::GetRewardForDay(std::string_view year,
                                                                                int32_t month,
                                                                                int32_t day) const {
  const Month* days = GetRewardsForMonth(year, month);
  return days && day >= 1 && day <= std::ssize(*days) ? &(*days)[day - 1] : nullptr;
}

int32_t LoginRewardManager::NumberOfRewardsForMonth(std::string_view year, int32_t month) const {
  const Month* days = GetRewardsForMonth(year, month);
  return days ? static_cast<int32_t>(days->size()) : 0;
}

int32_t LoginRewardManager::NumberOfRewardsInCurrentMonth() const {
  const std::chrono::year_month_day date = DayOf(_lastTimeUpdated);
  return NumberOfRewardsForMonth(std::to_string(int{date.year()}),
                                 static_cast<int32_t>(unsigned{date.month()}) - 1);
}

int64_t LoginRewardManager::GetTimeRemainingUntilReset(int64_t now) {
  const std::chrono::year_month_day date = DayOf(now);
  const Days next = Days((date.year() / date.month() + std::chrono::months(1)) / 1);
  return std::chrono::seconds(next.time_since_epoch()).count() - 1 - now;
}

// --- the player

void LoginRewardManager::UpdateProfileData(const Json::Value& record) {
  if (!_canUpdateLoginRewardData) return;
  _timesCollectedThisMonth = record["TimesCollectedThisMonth"].AsInt();
  _lastTimeCollected = record["LastTimeCollected"].AsLong();
  _lastTimeUpdated = record["LastTimeUpdated"].AsLong();
  _canCollectDailyLoginReward = DayOf(_lastTimeCollected) != DayOf(_lastTimeUpdated) &&
                                _timesCollectedThisMonth < NumberOfRewardsInCurrentMonth();
  if (_events) _events->QueueEvent(LoginRewardProfileDataUpdatedEvent);
  _newDay.At(Moment::EndOfDay(), {this, &LoginRewardManager::OnNewDay});
}

void LoginRewardManager::OnNewDay() {
  if (_profile && _profile->Ready) Send("UpdateUser", {}, {}, false);
}

void LoginRewardManager::CollectReward(Action<bool> callback, bool blocking) {
  const Json::Value body =
      Json::Value::Object({{"TimeToCollect", Json::Factory::CreateLong(_lastTimeUpdated)},
                           {"TimesCollectedThisMonth", _timesCollectedThisMonth}});
  Send(collectAction, body, callback, blocking);
  UnlockLoginRewardData();
}

void LoginRewardManager::UpdateUser(Action<bool> callback) {
  Send("UpdateUser", {}, callback, true);
}

void LoginRewardManager::Send(const char* action, const Json::Value& body, const Action<bool>& callback,
                              bool blocking) {
  const bool collects = std::string_view(action) == collectAction;
  const Profile::OnReply replied(this, [this, collects, callback](const Json::Value& record) {
    const bool agreed = record["error"].IsEmpty();
    if (agreed) UpdateProfileData(record);
    if (agreed && collects) Statistics::Current().TrackLoginBonus(record);
    callback(agreed);
  });
  const auto failed = [profile = _profile, collects, callback](const Json::Value& reason) {
    callback(false);
    // The game sends the other action by itself, so the player does not wait for it.
    if (profile && collects) WhenRefused::Say().Run(reason, profile->Services());
  };
  _profile->SendProfileTransaction(ServerLoginRewardController, action, body, replied, failed, blocking);
}
