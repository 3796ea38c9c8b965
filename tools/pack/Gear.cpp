#include "tools/pack/Data.h"

namespace {

Json::Value Material(const std::string& id, const Json::Value& amountAndRank) {
  return Json::Value::Object(
      {{"ID", id}, {"Type", "Material"}, {"Amount", amountAndRank[0]}, {"Rank", amountAndRank[1]}});
}

}  // namespace

void AddGear(DataTables& tables, const Json::Value& gear) {
  const std::string file = "data/rules/gear.json";
  const int32_t levels = tables.Table("GearLevel").Size();
  if (gear["steps"].Size() != levels)
    throw std::runtime_error("gear can reach " + std::to_string(levels) + " levels, and each needs its step");
  for (const auto [id, piece] : gear["pieces"].Members()) {
    const Json::Value ranks = Json::Value::Array();
    for (const Json::Value step : gear["steps"].Elements()) {
      const Json::Value stats = Json::Value::Object(), recipe = Json::Value::Array();
      for (const auto [stat, perLevel] : piece["stats"].Members())
        stats.SetItem(stat, perLevel.AsFloat() * static_cast<float>(ranks.Size() + 1));
      recipe.Append(Material(piece["of"].Text(), step["main"]));
      if (step.Has("runes")) recipe.Append(Material("material_rune", step["runes"]));
      ranks.Append(Json::Value::Object({{"Rarity", step["rarity"]},
                                        {"UpgradeCost", step["price"]},
                                        {"Stats", stats},
                                        {"Recipe", recipe}}));
    }
    tables.AddRecord("Gear", id,
                     Json::Value::Object({{"Name", std::string(id) + "_name"},
                                          {"Description", std::string(id) + "_text"},
                                          {"Icon", piece["icon"]},
                                          {"RankData", ranks}}),
                     file);
  }
}
