#include "server/AlliancePoints.h"

#include "server/AllianceTimetable.h"
#include "server/Database.h"

int64_t AlliancePoints::Stored(const std::string& alliance, const std::string& account,
                               int64_t mission) const {
  const auto points = _call.database.One(
      "SELECT points FROM alliance_deeds WHERE alliance = ? AND account = ? AND mission = ?",
      {alliance, account, mission});
  return points ? std::stoll(*points) : 0;
}

int64_t AlliancePoints::Of(const std::string& alliance, const std::string& account, int64_t mission) const {
  const AllianceTimetable time(_call);
  if (!_alliances.IsRival(account)) return Stored(alliance, account, mission);
  const int64_t from = std::max(time.Begin(mission), _alliances.PlaceOf(account).active);
  const int64_t to = std::min(time.Begin(mission + 1), _call.now);
  return std::max<int64_t>(to - from, 0) * _alliances.ZealOf(account) / secondsPerDay;
}

void AlliancePoints::Add(const std::string& alliance, const std::string& account, int64_t mission,
                         int64_t points) const {
  _call.database.Run(
      "INSERT INTO alliance_deeds VALUES (?1, ?2, ?3, ?4) ON CONFLICT DO UPDATE SET points = points + ?4",
      {alliance, account, mission, points});
}

// The points of rivals are not stored while they are members.
void AlliancePoints::KeepOf(const std::string& rival) const {
  const Alliances::Place place = _alliances.PlaceOf(rival);
  const AllianceTimetable time(_call);
  for (int64_t mission = time.now; time.Begin(mission + 1) > place.active; --mission)
    Add(place.alliance, rival, mission, Of(place.alliance, rival, mission));
}

// An alliance keeps the points of members who have left.
int64_t AlliancePoints::OfAll(const std::string& alliance, int64_t mission) const {
  const auto given = _call.database.One(
      "SELECT coalesce(sum(points), 0) FROM alliance_deeds WHERE alliance = ? AND mission = ?",
      {alliance, mission});
  int64_t sum = std::stoll(given.value());
  for (const std::string& member : _alliances.Members(alliance)) {
    if (_alliances.IsRival(member)) sum += Of(alliance, member, mission);
  }
  return sum;
}

std::vector<AlliancePoints::Helper> AlliancePoints::Helpers(const std::string& alliance,
                                                            int64_t mission) const {
  std::vector<Helper> helpers;
  for (const std::string& member : _alliances.Members(alliance))
    helpers.push_back({member, Of(alliance, member, mission)});
  std::ranges::stable_sort(helpers, std::greater<>(), &Helper::points);
  return helpers;
}

Json::Value AlliancePoints::RewardFor(int64_t points, const std::vector<Helper>& helpers) const {
  const Json::Value rewards = AllianceTimetable::Design(_call)["ContributorRewards"];
  const auto place = static_cast<int32_t>(
      std::ranges::count_if(helpers, [points](const Helper& other) { return other.points > points; }));
  return points > 0 && place < rewards.Size() ? rewards[place] : Json::Value::Array();
}

int64_t AlliancePoints::InRanking(const std::string& alliance, int64_t lastMission) const {
  int64_t score = 0;
  for (int64_t mission = AllianceTimetable(_call).FirstOfRanking(lastMission); mission <= lastMission;
       ++mission)
    score += OfAll(alliance, mission);
  return score;
}

std::vector<AlliancePoints::Standing> AlliancePoints::Standings(int64_t lastMission) const {
  std::vector<Standing> standings;
  for (const std::string& alliance : _alliances.All())
    standings.push_back({alliance, InRanking(alliance, lastMission)});
  std::ranges::stable_sort(standings, std::greater<>(), &Standing::score);
  return standings;
}
