#include <set>

#include "server/Feature.h"

namespace {

constexpr int32_t teamsOfAPlayer = 6;

// A team with the first of these heroes in it.
Json::Value NewTeam(int32_t index, const Json::Value& heroes, int64_t now) {
  const Json::Value places = Json::Value::Array();
  for (int32_t place = 0; place < Player::placesInATeam; ++place) {
    places.Append(place < heroes.Size() ? heroes[place]["ID"] : Json::Value(""));
  }
  return Json::Value::Object({{"Index", index},
                              {"Name", ""},
                              {"IconSprite", ""},
                              {"Heroes", places},
                              {"LastUpdated", now},
                              {"Locked", false}});
}

Json::Value FirstTeams(const Player& player) {
  const Json::Value teams = Json::Value::Array(), heroes = player.User()["CharacterData"]["OwnedCharacters"];
  for (int32_t index = 0; index < teamsOfAPlayer; ++index)
    teams.Append(NewTeam(index, index == 0 ? heroes : Json::Value::Array(), player.Now()));
  return Json::Value::Object({{"SuperteamData", Json::Value::Object({{"Teams", teams}})}});
}

Json::Value Teams(const Call& call) {
  return call.player.User()["SuperteamData"]["Teams"];
}

Json::Value HeroesOf(const Call& call, const std::vector<Input>& places) {
  const Json::Value heroes = Json::Value::Array();
  std::set<std::string> placed;
  for (const Input& place : places) {
    const std::string id = place["characterId"].Or("").Text();
    if (!id.empty() && call.player.Hero(id).IsNull()) throw Refusal("This hero is not yours");
    if (!id.empty() && !placed.insert(id).second) throw Refusal("A hero cannot stand in two places");
    heroes.Append(id);
  }
  while (heroes.Size() < Player::placesInATeam) heroes.Append("");
  return heroes;
}

// Teams that are not mentioned stay as they are.
Json::Value UpdateSuperteams(Call& call) {
  int32_t index = 0;
  for (const Input& wanted : call.body["SuperTeam"].List(Teams(call).Size())) {
    const Json::Value team = Teams(call)[index++];
    const std::vector<Input> places = wanted.List(Player::placesInATeam);
    team.SetItem("Heroes", HeroesOf(call, places));
    team.SetItem("LastUpdated", call.now);
    if (!places.empty()) team.SetItem("Name", places[0]["teamName"].Or("").Line(call.content.LongestName()));
  }
  return Done();
}

Json::Value RenameSuperteam(Call& call) {
  const int32_t index = call.body["teamIndex"].Int(0, Teams(call).Size() - 1);
  Teams(call)[index].SetItem("Name", call.body["name"].Line(call.content.LongestName()));
  return Done();
}

const Feature feature({.name = "Superteams", .initial = FirstTeams});
const Controller controller("SuperteamsController",
                            {{"UpdateSuperteams", UpdateSuperteams}, {"RenameSuperteam", RenameSuperteam}});

}  // namespace
