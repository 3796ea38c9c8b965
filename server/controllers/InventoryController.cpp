#include "server/Controller.h"

namespace {

// Must match the game's calculation to the last bit, or the game would show another price.
int64_t Part(int64_t value, float part) {
  return static_cast<int64_t>(std::floor(static_cast<float>(value) * part + 0.5f));
}

int64_t XPToPass(const Call& call, int32_t level) {
  enum Column { TotalXP, XPToLevel };
  const Json::Value rows = call.content.Table("HeroLevelCost")["HeroLevel"];
  return level >= 1 && level <= rows.Size() ? rows[level - 1][XPToLevel].AsLong() : 0;
}

struct Line {
  Json::Value id;
  int64_t count;
  int64_t value;  // experience that is paid for
  float price;    // of each point
  int64_t bonus;  // additional, for heroes of the item's type
};

// Items that suit the hero come first, then those that give most.
std::vector<Line> LinesOf(const Call& call, const Json::Value& hero) {
  const Json::Value type = call.content.Record("Character", hero["ProtoID"].View())["damageType"];
  std::vector<std::pair<bool, Line>> lines;
  for (const auto& [id, count] : call.body["XPItems"].Members(100)) {
    const Json::Value item = call.content.Record("XPItem", id);
    if (item.IsNull()) throw Refusal("There is no " + std::string(id));
    const int64_t value = item["XPValue"].AsLong();
    const bool suits = item["DamageType"].View() == type.View();
    const int64_t bonus = suits ? Part(value, item["DamageTypeBonus"].AsFloat()) : 0;
    lines.push_back({!suits, {id, count.Int(), value, item["XPSCRatio"].AsFloat(), bonus}});
  }
  std::ranges::stable_sort(lines, {},
                           [](const auto& line) { return std::pair(line.first, -line.second.value); });
  std::vector<Line> sorted;
  for (const auto& [rest, line] : lines) sorted.push_back(line);
  return sorted;
}

void AddXP(const Call& call, const Json::Value& hero, int64_t amount, int32_t maxLevel) {
  int64_t xp = hero["XP"].AsLong() + amount, needed = XPToPass(call, hero["Level"].AsInt());
  int32_t level = hero["Level"].AsInt();
  while (needed != 0 && xp >= needed && level < maxLevel) {
    xp -= needed;
    needed = XPToPass(call, ++level);
  }
  if (level == maxLevel && xp > needed) xp = 0;
  hero.SetItem("XP", xp);
  hero.SetItem("Level", level);
}

Json::Value ApplyXPItemsToHero(Call& call) {
  const Json::Value hero = call.player.Hero(call.body["CharacterId"].Text());
  if (hero.IsNull()) throw Refusal("This hero is not yours");
  const int32_t maxLevel = call.player.MaxHeroLevel(hero);
  if (hero["Level"].AsInt() >= maxLevel) throw Refusal("This hero cannot learn more now");
  const std::vector<Line> lines = LinesOf(call, hero);
  for (const Line& line : lines) {
    call.player.Take(Json::Value::Object({{"Type", "XPItem"}, {"ID", line.id}, {"Amount", line.count}}));
  }

  // Experience beyond the highest level costs nothing.
  int64_t left = -hero["XP"].AsLong(), price = 0;
  for (int32_t level = hero["Level"].AsInt(); level < maxLevel; ++level) left += XPToPass(call, level);
  for (const Line& line : lines) {
    for (int64_t i = 0; i < line.count && left > 0; ++i) {
      const int64_t paid = std::min(line.value, left);
      price += Part(paid, line.price);
      left -= paid;
    }
  }
  call.Pay(Json::Value::Object({{"HeroPoints", price}}));
  const int32_t before = hero["Level"].AsInt();
  for (const Line& line : lines) AddXP(call, hero, (line.value + line.bonus) * line.count, maxLevel);
  call.player.Did(
      {"HeroLevelUp", Json::Value::Object({{"HeroID", hero["ProtoID"]}}), hero["Level"].AsInt() - before});
  return Done();
}

const Controller controller("InventoryController", {{"ApplyXPItemsToHero", ApplyXPItemsToHero}});

}  // namespace
