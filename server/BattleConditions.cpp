#include "server/BattleConditions.h"

namespace {

bool Compares(int64_t value, const Json::Value& condition) {
  const std::string_view how = condition["Operator"].View();
  const int64_t with = condition["Value"].AsLong();
  if (value == with) return how == "Equal" || how == "HigherOrEqual" || how == "LowerOrEqual";
  return how == "NotEqual" || how.starts_with(value > with ? "Higher" : "Lower");
}

bool Agrees(bool is, const Json::Value& condition) {
  return condition["Operator"].View() == (is ? "Equal" : "NotEqual");
}

// Empty if this condition does not check each hero.
std::optional<bool> HoldsForHero(const Content& content, const Json::Value& condition,
                                 const Json::Value& hero) {
  const std::string_view type = condition["Type"].View(), value = condition["Value"].View();
  const Json::Value design = content.Record("Character", hero["ProtoID"].View());
  if (type == "CharacterAffinityCondition") return Agrees(design["damageType"].View() == value, condition);
  if (type == "CharacterTagCondition") return Agrees(IndexOf(design["tags"], value) >= 0, condition);
  if (type == "CharacterLevelCondition") return Compares(hero["Level"].AsLong(), condition);
  if (type == "CharacterRankCondition") return Compares(hero["Rank"].AsLong(), condition);
  return std::nullopt;
}

bool HoldsForMission(const Player& player, const Json::Value& condition) {
  const std::string_view id = condition["Value"].View();
  const Json::Value held = player.User()["MissionData"][id];
  if (held.IsNull() && !player.User()["MissionDataFinished"].Has(id)) return false;
  return (held.IsNull() || held["state"].View() == "Collectable") == condition["Operator"].AsBoolean();
}

// A condition on heroes must hold for all of them as a requirement, and for at least one as a restriction.
bool Holds(const Player& player, const Json::Value& condition, const Json::Value& heroes,
           bool isRequirement) {
  const std::string_view type = condition["Type"].View(), value = condition["Value"].View();
  if (type == "CharactersInTeamCondition") return Compares(heroes.Size(), condition);
  if (type == "PlayerLevelCondition") return Compares(player.Level(), condition);
  if (type == "BattleCompletedCondition")
    return (player.Wins(value) > 0) == condition["Operator"].AsBoolean();
  if (type == "MissionCompletedCondition") return HoldsForMission(player, condition);

  int32_t matches = 0;
  for (const Json::Value hero : heroes.Elements()) {
    if (type == "CharacterProtoIdCondition" && hero["ProtoID"].View() == value) return true;
    matches += HoldsForHero(player.Design(), condition, hero).value_or(false);
  }
  return isRequirement ? matches == heroes.Size() : matches > 0;
}

}  // namespace

UnmetList UnmetBy(const Player& player, std::string_view id, const Json::Value& heroes) {
  const Json::Value conditions = player.Design().Table("BattleSpecialConditions")[id];
  const Json::Value texts = player.Design().Table("Text_English");
  UnmetList unmet;
  for (const bool isRequirement : {true, false}) {
    for (const Json::Value condition :
         conditions[isRequirement ? "Requirements" : "Restrictions"].Elements()) {
      if (Holds(player, condition, heroes, isRequirement) != isRequirement)
        unmet.emplace_back("Condition", texts[condition["Description"].View()].Text());
    }
  }
  return unmet;
}

void RequireConditions(const Player& player, std::string_view id, const Json::Value& heroes) {
  const UnmetList unmet = UnmetBy(player, id, heroes);
  if (!unmet.empty()) throw Unmet("This team does not meet the battle's conditions", unmet);
}
