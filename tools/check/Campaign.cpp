#include "tools/check/ContentReading.h"

// Each battle of the story must be harder than the one before, and the heroic maps must begin where the
// normal ones end.
namespace {

void CheckRoad(ContentReading& content, const Json::Value& database, const Json::Value& campaign) {
  int32_t before = 0;
  const auto check = [&](const Json::Value& battle) {
    const int32_t power = battle["RecommendedPowerScore"].AsInt();
    content.Expect(power > before, "it asks for a power of " + std::to_string(power) +
                                       ", and the battle before it for " + std::to_string(before));
    before = power;
  };
  for (const char* mode : {"NormalMapId", "HardMapId"}) {
    for (const Json::Value chapter : campaign["Maps"].Elements()) {
      const Json::Value map = database["Map"][database["Mapset"][chapter["MapID"].View()][mode].View()];
      for (const auto [id, node] : map["Nodes"].Members()) {
        content.Expect(node["Battles"].Size() <= 3,
                       chapter["MapID"].Text() + ": a trial has at most three levels");
        if (node["Battles"].Size() > 1) continue;  // a trial, which is not part of the road
        content.In(database, "ScriptedBattle", [&](const Json::Value& battles) {
          content.In(battles, node["Battles"][0].View(), check);
        });
      }
    }
  }
}

const Check roads([](ContentReading& content) {
  const Json::Value database = content.Open("ProtoDB");
  std::set<std::string, std::less<>> shown;
  for (const auto [id, campaign] : database["Campaign"].Members()) {
    if (campaign["Type"].View() == "Normal") CheckRoad(content, database, campaign);
    for (const Json::Value chapter : campaign["Maps"].Elements()) shown.insert(chapter["MapID"].Text());
  }
  content.In(database, "Mapset", [&](const Json::Value& sets) {
    content.Each(sets, [&](const Json::Value&) {
      content.Expect(shown.contains(content.Key()), "no campaign has this chapter among its \"Maps\"");
    });
  });
});

}  // namespace
