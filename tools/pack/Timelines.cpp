#include "game/assets/pipeline/TerribleYamlParser.h"
#include "json/Parser.h"
#include "json/Writer.h"
#include "tools/pack/Packing.h"
#include "tools/pack/Staging.h"

// Turns stagings (Staging.h) into timelines and cameras. Each person has a folder in Choreography/, with a
// timeline for every move, and "NAME_entrance" for a boss. Stagings that all figures share are under "common"
// in the rules.
namespace {

const std::string rulesFile = "data/rules/staging.json";

Packing::Outputs MakeTimelines(const std::string& folder, const Json::Value& stagings,
                               const Json::Value& rules, const Staging::Player& player) {
  Packing::Outputs outputs;
  for (const auto [id, staging] : stagings.Members()) {
    const std::string path = folder + std::string(id), cameraPath = path + "_camera";
    try {
      const Staging::Made made = Staging::Make(staging, rules, player, cameraPath);
      outputs.emplace_back(path + ".timeline.json", Json::Writer::Write(made.timeline, false));
      if (!made.camera.IsNull())
        outputs.emplace_back(cameraPath + ".camera.json", Json::Writer::Write(made.camera, false));
    } catch (const std::runtime_error& problem) {
      throw std::runtime_error("the staging of " + std::string(id) + ": " + problem.what());
    }
  }
  return outputs;
}

Json::Value StagingsOf(const std::string& name, const Json::Value& person) {
  const Json::Value stagings = Json::Value::Object();
  for (const Json::Value move : person["moves"].Elements()) {
    if (move.Has("Staging")) stagings.SetItem(move["Id"].View(), move["Staging"]);
  }
  if (person.Has("entrance")) stagings.SetItem(name + "_entrance", person["entrance"]);
  return stagings;
}

}  // namespace

void PackTimelines(Packing& packing) {
  if (!std::ranges::count(packing.Files("data"), rulesFile)) return;
  const auto timingsOf = [&](std::string name) {
    return [&packing, name](std::string_view state) { return TimingOf(packing, name, state); };
  };
  const std::string timings = TimingsHash(packing);

  const auto makeCommon = [&] {
    const Json::Value rules = packing.Parse(rulesFile);
    return MakeTimelines(std::string(Staging::CommonFolder), rules["common"], rules,
                         {timingsOf(rules["timedBy"].Text())});
  };
  packing.Make("the common timelines", {rulesFile}, makeCommon, timings);

  for (const std::string& file : packing.Files("data/people")) {
    const std::string name = TerribleYamlParser::TrimPath(file), figure = "figures/" + name + ".json";
    const auto make = [&] {
      return MakeTimelines("Choreography/" + name + "/", StagingsOf(name, packing.Parse(file)),
                           packing.Parse(rulesFile),
                           {timingsOf(name), packing.Parse(figure)["colors"]["accent"].Text()});
    };
    packing.Make("the timelines of " + name, {file, figure, rulesFile}, make, timings);
  }
}
