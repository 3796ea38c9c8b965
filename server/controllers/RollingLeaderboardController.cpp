// The tournaments of the arena, their leaders, and the rewards of each league.
#include "server/Arena.h"
#include "server/ArenaPoints.h"
#include "server/LiveEvents.h"

namespace {

constexpr int32_t rowsOfTheBoard = 100;

// Shows only the leader of each player's team.
Json::Value GetTop100(Call& call) {
  const std::string event = Arena::EventOf(call);
  const ArenaBoard board(call, event);
  const ArenaBoard::Place place = board.PlaceOf(call.player.Id());
  const Json::Value top = board.Top(rowsOfTheBoard);
  for (const Json::Value row : top.Elements()) {
    const Json::Value heroes = row["data"]["Characters"];
    row["data"].SetItem("Characters", heroes.IsEmpty() ? heroes : Json::Value::Array({heroes[0]}));
  }
  return Json::Value::Object({{"playerRank", place.rank}, {"playerLeague", place.league}, {"top100", top}});
}

Json::Value GetPvPRewardsAndUpdateUserPosition(Call& call) {
  const std::string event = Arena::EventOf(call);
  const ArenaBoard board(call, event);
  const ArenaBoard::Place place = board.PlaceOf(call.player.Id());
  const Json::Value leagues = Json::Value::Array();
  for (const Json::Value league : board.Ladder().Elements())
    leagues.Append(PromiseOf(call.content, league["LootTableRank"].View()));
  return Json::Value::Object({{"playerRank", place.rank},
                              {"playerLeague", place.league},
                              {"playerScore", place.score},
                              {"rewardList", leagues},
                              {"completionReward", PromiseOf(call.content, Arena::rewardOfAStreak)}});
}

Json::Value GetAllPvPEventData(Call& call) {
  const Json::Value open = Json::Value::Object();
  for (const auto& [id, event] : call.content.Records("PvPEventData").Members()) {
    if (LiveEvents::IsOn(call.player, event["campaignId"].View())) open.SetItem(id, event);
  }
  return open;
}

// For today and tomorrow, in case somebody plays past midnight.
Json::Value GetBonusPvpSchedules(Call& call) {
  const Json::Value schedules = Json::Value::Array();
  const int64_t today = call.now / secondsPerDay;
  for (const auto& [id, event] : call.content.Records("PvPEventData").Members()) {
    for (const int64_t day : {today, today + 1}) {
      const Json::Value heroes = Json::Value::Array();
      for (const std::string& hero : ArenaPoints::BonusHeroes(call.player, id, day))
        heroes.Append(Json::Value::Object({{"characterProtoId", hero}}));
      // The client excludes both ends of the window.
      schedules.Append(Json::Value::Object({{"campaignId", event["campaignId"]},
                                            {"active", day == today},
                                            {"timeWindowStart", day * secondsPerDay - 1},
                                            {"timeWindowSize", secondsPerDay + 1},
                                            {"characters", heroes}}));
    }
  }
  return Json::Value::Object({{"schedules", schedules}});
}

// Contains only what an opponent can see in a fight anyway.
Json::Value InspectPvPProfile(Call& call) {
  const std::string event = call.body["eventId"].Text(), id = call.body["OtherUserID"].Text();
  const ArenaBoard board(call, event);
  const Json::Value card = board.CardOf(id);
  if (card.IsNull()) throw Refusal("There is no such player");
  const ArenaBoard::Place place = board.PlaceOf(id);
  const Json::Value places = Json::Value::Array();
  for (const Json::Value hero : card["Characters"].Elements()) places.Append(hero["ID"]);
  while (places.Size() < Player::placesInATeam) places.Append("");
  const Json::Value team = Json::Value::Object({{"Index", 0}, {"Name", ""}, {"Heroes", places}});
  return Json::Value::Object(
      {{"ProfileData",
        Json::Value::Object({{"Name", card["userName"]},
                             {"Level", card["Level"]},
                             {"Currencies", Json::Value::Object({{"VictoryPoints", place.score}})}})},
       {"CharacterData", Json::Value::Object({{"OwnedCharacters", card["Characters"]}})},
       {"SuperteamData", Json::Value::Object({{"Teams", Json::Value::Array({team})}})},
       {"PvPMatchData", Json::Value::Object({{"rank", place.rank}})}});
}

// Pays for a place among the first in a finished tournament.
Json::Value ClaimReward(Call& call) {
  const std::string id = call.body["LeaderboardId"].Text();
  const Json::Value finished = call.player.User()["Leaderboards"]["expired"];
  for (int32_t i = 0; i < finished.Size(); ++i) {
    if (finished[i]["id"].View() != id) continue;
    const Json::Value rewards = finished.Remove(i)["rewards"];
    for (const Json::Value reward : rewards.Elements()) call.player.Grant(reward);
    return Json::Value::Object({{"rewards", rewards}});
  }
  throw Refusal("There is nothing to collect");
}

const Controller claims("LeaderboardController", {{"ClaimReward", ClaimReward}});
const Controller board("RollingLeaderboardController",
                       {{"GetTop100", GetTop100},
                        {"GetPvPRewardsAndUpdateUserPosition", GetPvPRewardsAndUpdateUserPosition}});
const Controller events("ProtoDBController", {{"GetAllPvPEventData", GetAllPvPEventData, Reply::Plain}});
const Controller players("UserController", {{"GetBonusPvpSchedules", GetBonusPvpSchedules, Reply::Plain},
                                            {"InspectPvPProfile", InspectPvPProfile, Reply::Plain}});

}  // namespace
