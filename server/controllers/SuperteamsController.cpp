#include <set>

#include "server/Controller.h"

namespace {

constexpr size_t longestName = 60;

Json::Value Teams(const Call& call) {
  return call.player.User()["SuperteamData"]["Teams"];
}

Json::Value HeroesOf(const Call& call, const Json::Value& places) {
  if (!places.IsArray() || places.Size() > Player::placesInATeam) throw Refusal("A team has four places");
  const Json::Value heroes = Json::Value::Array();
  std::set<std::string> placed;
  for (const Json::Value place : places.Elements()) {
    const std::string id = place["characterId"].Text();
    if (!id.empty() && call.player.Hero(id).IsNull()) throw Refusal("This hero is not yours");
    if (!id.empty() && !placed.insert(id).second) throw Refusal("A hero cannot stand in two places");
    heroes.Append(id);
  }
  while (heroes.Size() < Player::placesInATeam) heroes.Append("");
  return heroes;
}

// Teams that are not mentioned stay as they are.
Json::Value UpdateSuperteams(Call& call) {
  const Json::Value wanted = call.body["SuperTeam"];
  if (!wanted.IsArray() || wanted.Size() > Teams(call).Size()) throw Refusal("There is no such team");
  for (int32_t index = 0; index < wanted.Size(); ++index) {
    const Json::Value team = Teams(call)[index], places = wanted[index];
    team.SetItem("Heroes", HeroesOf(call, places));
    team.SetItem("LastUpdated", call.now);
    if (places.IsEmpty()) continue;
    const std::string name = places[0]["teamName"].Text();
    if (name.size() > longestName) throw Refusal("This name is too long");
    team.SetItem("Name", name);
  }
  return Done();
}

Json::Value RenameSuperteam(Call& call) {
  const auto index = static_cast<int32_t>(call.Number("teamIndex", 0, Teams(call).Size() - 1));
  Teams(call)[index].SetItem("Name", call.Text("name", longestName));
  return Done();
}

const Controller controller("SuperteamsController",
                            {{"UpdateSuperteams", UpdateSuperteams}, {"RenameSuperteam", RenameSuperteam}});

}  // namespace
