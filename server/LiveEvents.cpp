#include "server/LiveEvents.h"

#include "server/Feature.h"

namespace {

constexpr int64_t endOfTime = 221845392000;  // the year 9000

// The state of a schedule at some moment.
struct Standing {
  Json::Value schedule;
  bool isOn;
  int64_t intervalEnd;
  int64_t sequenceEnd;
};

// Empty before the schedule begins and after its last interval.
std::optional<Standing> StandingOf(const Content& content, const Json::Value& schedule, int64_t now) {
  const Json::Value intervals =
      content.Record("EventTimingSequence", schedule["SequenceID"].View())["Sequence"];
  int64_t period = 0;
  for (const Json::Value interval : intervals.Elements()) period += interval["Duration"].AsLong();
  if (!schedule["Active"].AsBoolean() || period <= 0) return std::nullopt;

  const int64_t start = schedule["TimeWindowStart"].AsLong(), size = schedule["TimeWindowSize"].AsLong();
  const int64_t window = size > 0 ? std::min(size, endOfTime - start) : endOfTime - start;
  const int64_t plays = schedule["SequenceRepeat"].AsLong() + 1;
  const int64_t end = start + (plays <= 0 || plays > window / period ? window : plays * period);
  if (now < start || now >= end) return std::nullopt;

  int64_t intervalEnd = now - (now - start) % period;
  for (const Json::Value interval : intervals.Elements()) {
    intervalEnd += interval["Duration"].AsLong();
    if (now < intervalEnd)
      return Standing{schedule, interval["State"].AsBoolean(), std::min(intervalEnd, end), end};
  }
  return std::nullopt;
}

std::vector<Standing> RunningSchedules(const Player& player, std::string_view campaign,
                                       std::string_view mapSet) {
  std::vector<Standing> running;
  for (const auto& [id, schedule] : player.Design().Records("EventSchedule").Members()) {
    if (schedule["CampaignId"].View() != campaign) continue;
    if (!mapSet.empty() && schedule["MapId"].View() != mapSet) continue;
    if (const auto standing = StandingOf(player.Design(), schedule, player.Now()))
      running.push_back(*standing);
  }
  return running;
}

// When the progress will be reset; 0 for never.
int64_t NextReset(const Standing& standing, int64_t now) {
  const std::string mechanism = standing.schedule["ProgressResetMechanism"].Text();
  const int64_t every = standing.schedule["ProgressResetInterval"].AsLong();
  if (mechanism == "EndInterval") return standing.intervalEnd;
  if (mechanism == "EndSchedule") return standing.sequenceEnd;
  if (mechanism == "EndDay") return StartOfDay(now) + secondsPerDay;
  if (mechanism != "RegularIntervals" || every <= 0) return 0;
  return now - (now - standing.schedule["TimeWindowStart"].AsLong()) % every + every;
}

void Forget(Player& player, const std::string& battle) {
  for (const char* table : {"MapState", "BattleRating"}) player.User()["MapStateData"][table].Remove(battle);
  const Json::Value harvested = player.User()["PveNodeStateData"];
  if (const int32_t index = IndexOf(harvested, battle); index >= 0) harvested.Remove(index);
}

void TakeBackExpiredProgress(Call& call) {
  Player& player = call.player;
  const Json::Value expiries = player.User()["MapStateData"]["Expiration"];
  for (const std::string& map : expiries.MemberNames()) {
    if (player.Now() < expiries[map].AsLong()) continue;
    expiries.Remove(map);
    for (const auto& [id, node] : player.Design().Record("Map", map)["Nodes"].Members()) {
      for (const Json::Value battle : node["Battles"].Elements()) Forget(player, battle.Text());
    }
  }
}

const Feature feature({.name = "LiveEvents", .catchUp = TakeBackExpiredProgress});

}  // namespace

bool LiveEvents::IsOn(const Player& player, std::string_view campaign, std::string_view mapSet) {
  const std::string type = player.Design().Record("Campaign", campaign)["Type"].Text();
  if (type != "LiveEvent" && type != "PvP") return true;
  return std::ranges::any_of(RunningSchedules(player, campaign, mapSet), &Standing::isOn);
}

void LiveEvents::SetExpiry(Player& player, const BattlePlace& place) {
  const std::vector<Standing> running = RunningSchedules(player, place.campaign, place.mapSet);
  const int64_t reset = running.empty() ? 0 : NextReset(running.front(), player.Now());
  if (reset > 0) player.User()["MapStateData"]["Expiration"].SetItem(place.map, reset);
}
