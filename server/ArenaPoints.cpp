#include "server/ArenaPoints.h"

#include "server/BattleConditions.h"
#include "server/Rivals.h"

int32_t ArenaPoints::For(const Content& content, const Json::Value& attackers, const Json::Value& defenders) {
  constexpr double least = 10, most = 40;
  const Json::Value design = content.Record("PvPBattle", "pvpbattle_arena");
  const auto own = static_cast<double>(std::max(StrengthOf(content, attackers), int64_t{1}));
  const double share = static_cast<double>(StrengthOf(content, defenders)) / own;
  return static_cast<int32_t>(std::clamp(design["PvPPoints"].AsFloat() * share, least, most));
}

std::vector<std::string> ArenaPoints::BonusHeroes(const Player& player, std::string_view event, int64_t day) {
  constexpr size_t heroesADay = 2;
  const Content& content = player.Design();
  if (!content.Table("RuntimeVars")["PVP_CHARACTER_BONUS_ACTIVE"].AsBoolean()) return {};
  const std::string campaign = content.Record("PvPEventData", event)["campaignId"].Text();
  std::vector<std::string> heroes;
  for (const Json::Value hero : content.Table("CharacterIndex")["OwnableCharacters"].Elements()) {
    const Json::Value alone = Json::Value::Array({Json::Value::Object({{"ProtoID", hero}})});
    if (UnmetBy(player, event, alone).empty()) heroes.push_back(hero.Text());
  }
  std::ranges::sort(heroes, {},
                    [&](const std::string& hero) { return Rivals::Chance(campaign + hero, day); });
  heroes.resize(std::min(heroes.size(), heroesADay));
  return heroes;
}
