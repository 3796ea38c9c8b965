#include "tools/check/Loot.h"

std::vector<std::string> RolledBesides(const ContentReading& content, std::string_view lootTable) {
  const Json::Value tables = content.Records("LootTable");
  std::vector<std::string> found;
  const auto add = [&](const Json::Value& loot) {
    for (const Json::Value more : loot["AdditionalRolls"].Elements()) {
      if (std::ranges::count(found, more.View()) == 0) found.push_back(more.Text());
    }
  };
  add(tables[lootTable]);
  for (size_t i = 0; i < found.size(); ++i) add(tables[found[i]]);
  return found;
}

// If tables lead back to each other, the server would roll forever.
static const Check circles([](ContentReading& content) {
  content.In(content.Open("ProtoDB"), "LootTable", [&](const Json::Value& tables) {
    content.Each(tables, [&](const Json::Value&) {
      const std::vector<std::string> rolled = RolledBesides(content, content.Key());
      content.Expect(std::ranges::count(rolled, content.Key()) == 0, "its AdditionalRolls lead back to it");
    });
  });
});
