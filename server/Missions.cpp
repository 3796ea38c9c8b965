#include "server/Missions.h"

#include "server/Campaigns.h"
#include "server/Feature.h"

namespace {

constexpr int64_t secondsPerHour = 3600;

// A mission of the design, for one player.
class Mission {
 public:
  Mission(Player& player, std::string_view id)
      : _player(player), _id(id), _design(player.Design().Record("Mission", id)) {}

  void Review(const std::vector<Player::Deed>& deeds) {
    const int64_t today = StartOfDay(_player.Now());
    // While a reward of an earlier day is waiting, today's deeds are counted in advance.
    if (IsIn("Collectable") && IsDaily() && IsDue() && IsTierOpen()) {
      if (History()["AheadOn"].AsLong() != today) History().SetItem("Ahead", Json::Value::Array());
      History().SetItem("AheadOn", today);
      Count(deeds, History()["Ahead"]);
    }
    if (IsIn("Active")) {
      Count(deeds, Held()["storedGoalProgress"]);
      if (HasRunOut()) {
        End();
        _player.Alert(_id, "Failed");
      }
    }
    // A daily mission is no longer finished on the next day, even if it is not offered again yet.
    if (IsDaily() && Held().IsNull() && History()["Ended"].AsLong() < today)
      _player.User()["MissionDataFinished"].Remove(_id);
    if (Held().IsNull() && IsOnOffer() && IsDue() && IsForThisPlayer()) Begin();
    if (IsIn("Active")) {
      Measure();
      if (IsFulfilled()) Enter("Collectable", _player.Now());
    }
  }

  Json::Value Collect() {
    if (!IsIn("Collectable")) throw Refusal("This mission has nothing to collect");
    End();
    History().SetItem("Collected", TimesCollected(_id) + 1);
    _player.User()["MissionDataFinished"].SetItem(_id, _player.Now());
    return _player.GrantPrize(_design["playerXPReward"].AsLong(), _design["rewardsLootTableProtoID"].View());
  }

 private:
  Json::Value Held() const { return _player.User()["MissionData"][_id]; }
  bool IsIn(std::string_view state) const { return Held()["state"].View() == state; }
  bool IsDaily() const { return _design["category"].View() == "Daily"; }
  bool Repeats() const { return IsDaily() || _design["cooldown"].AsLong() > 0; }

  // {Began, Ended, Collected}; null until the mission has been offered.
  Json::Value History() const { return _player.Hidden("Missions")[_id]; }
  int32_t TimesCollected(std::string_view id) const {
    return _player.Hidden("Missions")[id]["Collected"].AsInt();
  }

  // --- when it is offered, and to whom

  bool IsOnOffer() const {
    const int64_t end = _design["endDate"].AsLong();
    return _design["isEnabled"].AsInt() == 1 && _player.Now() >= _design["startDate"].AsLong() &&
           (end <= 0 || _player.Now() < end);
  }

  bool IsDue() const {
    if (History().IsNull()) return true;
    if (IsDaily()) return History()["Began"].AsLong() < StartOfDay(_player.Now());
    return Repeats() &&
           _player.Now() >= History()["Ended"].AsLong() + _design["cooldown"].AsLong() * secondsPerHour;
  }

  bool HasRunOut() const {
    const int64_t hours = _design["duration"].AsLong(), began = History()["Began"].AsLong();
    return !IsOnOffer() || (hours > 0 && _player.Now() >= began + hours * secondsPerHour) ||
           (IsDaily() && began < StartOfDay(_player.Now()));
  }

  // The harder missions of a day come when the easier ones have been collected.
  bool IsTierOpen() const {
    if (!IsDaily()) return true;
    for (const auto& [id, held] : _player.User()["MissionData"].Members()) {
      const Json::Value other = _player.Design().Record("Mission", id);
      if (other["category"].View() == "Daily" && other["tier"].AsInt() < _design["tier"].AsInt())
        return false;
    }
    return true;
  }

  bool IsForThisPlayer() const {
    const int32_t level = _player.Level(), highest = _design["maxPlayerLevel"].AsInt();
    if (level < _design["minPlayerLevel"].AsInt() || (highest > 0 && level > highest)) return false;

    // A condition that the design leaves out always holds.
    const auto holds = [this](const char* member, const auto& condition) {
      return _design[member].IsEmpty() || condition(_design[member].Text());
    };
    const auto isCollected = [this](int32_t times) {
      return [this, times](const std::string& id) { return TimesCollected(id) >= std::max(times, 1); };
    };
    const auto isOwned = [this](const std::string& hero) {
      return _player.HeroOfKind(hero)["Rank"].AsInt() >= std::max(_design["ownedHeroMinRank"].AsInt(), 1);
    };
    const auto isOpen = [this](const std::string& battle) {
      const std::optional<BattlePlace> place = FindBattle(_player.Design(), battle);
      return place && IsBattleOpen(_player, *place);
    };
    return IsTierOpen() && holds("previousMission", isCollected(1)) &&
           holds("completedMissionProtoID", isCollected(_design["completedMissionCount"].AsInt())) &&
           holds("ownedHeroProtoID", isOwned) && holds("unlockedBattleID", isOpen) &&
           holds("completedBattleID",
                 [this](const std::string& battle) { return _player.Wins(battle) > 0; }) &&
           holds("incompleteBattleID",
                 [this](const std::string& battle) { return _player.Wins(battle) == 0; });
  }

  // --- its states

  void Begin() {
    const Json::Value progress = Json::Value::Array();
    for (int32_t goal = 0; goal < _design["goals"].Size(); ++goal) progress.Append(HeadStart(goal));
    _player.User()["MissionData"].SetItem(_id, Json::Value::Object({{"storedGoalProgress", progress}}));
    _player.User()["MissionDataFinished"].Remove(_id);

    // The client computes the remaining time from this moment.
    const int64_t began = IsDaily() ? StartOfDay(_player.Now()) : _player.Now();
    _player.Hidden("Missions")
        .SetItem(_id, Json::Value::Object({{"Began", began}, {"Collected", TimesCollected(_id)}}));
    Enter("Active", began);
  }

  void Enter(std::string_view state, int64_t time) {
    Held().SetItem("state", state);
    Held().SetItem("stateChangeTimestamp", time);
    if (state != "Active") return _player.Alert(_id, state);
    if (_design["category"].View() != "Achievement")
      _player.Alert(_id, "Activated");  // a new achievement is not worth a message
  }

  void End() {
    _player.User()["MissionData"].Remove(_id);
    History().SetItem("Ended", _player.Now());
  }

  // --- its goals

  // Battles of the story that the player has already won count for this mission.
  int64_t HeadStart(int32_t number) const {
    if (History()["AheadOn"].AsLong() == StartOfDay(_player.Now()))
      return History()["Ahead"][number].AsLong();
    const Json::Value goal = _design["goals"][number];
    if (Repeats() || goal["eventID"].View() != "BattleWon" || goal["condition1"].View() != "BattleID")
      return 0;
    return std::min<int64_t>(_player.Wins(goal["condition1Value"].View()), goal["count"].AsLong());
  }

  static bool Serves(const Player::Deed& deed, const Json::Value& goal) {
    for (const std::string condition : {"condition1", "condition2", "condition3"}) {
      const std::string about = goal[condition].Text();
      if (!about.empty() && deed.details[about].Text() != goal[condition + "Value"].Text()) return false;
    }
    return goal["eventID"].View() == deed.what;
  }

  int64_t Progress(int32_t goal) const { return Held()["storedGoalProgress"][goal].AsLong(); }
  void SetProgress(int32_t goal, int64_t progress) {
    Held()["storedGoalProgress"].SetItem(goal, std::min(progress, _design["goals"][goal]["count"].AsLong()));
  }

  void Count(const std::vector<Player::Deed>& deeds, const Json::Value& progress) const {
    for (const Player::Deed& deed : deeds) {
      for (int32_t goal = 0; goal < _design["goals"].Size(); ++goal) {
        const int64_t most = _design["goals"][goal]["count"].AsLong();
        if (Serves(deed, _design["goals"][goal]))
          progress.SetItem(goal, std::min(progress[goal].AsLong() + deed.times, most));
      }
    }
  }

  void Measure() {
    for (int32_t goal = 0; goal < _design["goals"].Size(); ++goal) {
      const std::string what = _design["goals"][goal]["eventID"].Text();
      if (what == "HeroOwned") SetProgress(goal, _player.HeroCount());
      if (what == "PlayerLevel") SetProgress(goal, _player.Level());
    }
  }

  bool IsFulfilled() const {
    for (int32_t goal = 0; goal < _design["goals"].Size(); ++goal) {
      if (Progress(goal) < _design["goals"][goal]["count"].AsLong()) return false;
    }
    return true;
  }

  Player& _player;
  const std::string _id;
  const Json::Value _design;
};

Json::Value NoMissions(const Player&) {
  return Json::Value::Object(
      {{"MissionData", Json::Value::Object()}, {"MissionDataFinished", Json::Value::Object()}});
}

void Review(Call& call, const std::vector<Player::Deed>& deeds) {
  for (const auto& [id, design] : call.content.Records("Mission").Members())
    Mission(call.player, id).Review(deeds);
}

const Feature feature({.name = "Missions", .initial = NoMissions, .count = Review});

}  // namespace

Json::Value Missions::Collect(Player& player, const std::string& id) {
  return Mission(player, id).Collect();
}
