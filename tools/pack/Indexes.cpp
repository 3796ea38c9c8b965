#include <cmath>

#include "tools/pack/Data.h"

namespace {

constexpr const char* nobody = "data";  // data that is computed here has no file of its own

Json::Value IdsOf(const Json::Value& records) {
  const Json::Value ids = Json::Value::Array();
  for (const auto [id, record] : records.Members()) ids.Append(id);
  return ids;
}

// The ids of the records, by the value of this member.
Json::Value Join(const Json::Value& records, const char* key) {
  const Json::Value ids = Json::Value::Object();
  for (const auto [id, record] : records.Members()) {
    if (!record[key].IsEmpty()) ids.SetItem(record[key].View(), id);
  }
  return ids;
}

Json::Value Choreographies(const Json::Value& moves) {
  const Json::Value ids = Json::Value::Object();
  for (const Json::Value move : moves.Elements()) {
    if (!move["ChoreographyId"].IsEmpty()) ids.SetItem(move["Id"].View(), move["ChoreographyId"]);
  }
  return ids;
}

// The chance that this drop comes at least once in all rolls of its table.
float ChanceOf(const Json::Value& drop, const Json::Value& loot) {
  float weights = 0;
  for (const Json::Value other : loot["itemsAndWeights"].Elements()) weights += other["weight"].AsFloat();
  if (weights <= 0) return 0;
  return 1 - std::pow(1 - drop["weight"].AsFloat() / weights, loot["RollCount"].AsFloat());
}

// Nobody buys a parcel for an item that it contains less often than this.
constexpr float worthSearching = 0.25f;

// The places where each item can be found, by its rank.
class Finds {
 public:
  explicit Finds(const DataTables& tables) : _tables(tables) {}

  Json::Value Collect() {
    for (const auto [campaign, record] : _tables.Records("Campaign").Members()) {
      for (const Json::Value chapter : record["Maps"].Elements()) AddChapter(campaign, chapter["MapID"]);
    }
    for (const auto [id, mission] : _tables.Records("Mission").Members()) {
      const Json::Value loot = _tables.Records("LootTable")[mission["rewardsLootTableProtoID"].View()];
      for (const Json::Value drop : loot["itemsAndWeights"].Elements())
        Entry(drop)["MissionProtoIDs"].Append(id);
    }
    for (const Json::Value offer : _tables.Table("StoreOffers").Elements()) AddOffer(offer);
    return _items;
  }

 private:
  void AddChapter(std::string_view campaign, const Json::Value& mapset) {
    const Json::Value set = _tables.Records("Mapset")[mapset.View()];
    for (const Json::Value& map : {set.IsNull() ? mapset : set["NormalMapId"], set["HardMapId"]}) {
      for (const auto [node, record] : _tables.Records("Map")[map.View()]["Nodes"].Members()) {
        for (const Json::Value battle : record["Battles"].Elements()) AddBattle(campaign, map, node, battle);
      }
    }
  }

  void AddBattle(std::string_view campaign, const Json::Value& map, std::string_view node,
                 const Json::Value& battle) {
    const Json::Value record = _tables.Records("ScriptedBattle")[battle.View()];
    for (const bool isFirst : {false, true}) {
      const Json::Value table = record[isFirst ? "FirstRewardTable" : "SubsequentRewardTable"];
      const Json::Value loot = _tables.Records("LootTable")[table.View()];
      for (const Json::Value drop : loot["itemsAndWeights"].Elements()) {
        const Json::Value places = Entry(drop)["BattleDataList"];
        const bool isNamed =
            !places.IsEmpty() && places[places.Size() - 1]["ProtoID"].View() == battle.View();
        if (isFirst && isNamed) continue;  // later victories also give it
        places.Append(Json::Value::Object({{"ProtoID", battle},
                                           {"Campaign", campaign},
                                           {"Map", map},
                                           {"Node", node},
                                           {"Percentage", ChanceOf(drop, loot)},
                                           {"OnlyFirst", isFirst}}));
      }
    }
  }

  void AddOffer(const Json::Value& offer) {
    const auto add = [&offer](const Json::Value& entry, float chance) {
      if (chance < worthSearching) return;
      entry["StoreOfferProtoIDs"].Append(
          Json::Value::Object({{"LoottableID", offer["id"]}, {"Percentage", chance}}));
    };
    for (const Json::Value reward : offer["Rewards"].Elements()) {
      if (reward["Type"].View() != "LootTable") {
        add(Entry(reward["ID"].View(), reward["Rank"].AsInt()), 1);
        continue;
      }
      AddLoot(reward["ID"], add);
    }
    for (const Json::Value inside : offer["LookIn"].Elements()) AddLoot(inside["LoottableId"], add);
    // The player sees which item of the pool has been drawn, so it is certain.
    const Json::Value pool = _tables.Records("LootTable")[offer["Pool"].View()];
    for (const Json::Value drop : pool["itemsAndWeights"].Elements()) add(Entry(drop), 1);
  }

  template <class F>
  void AddLoot(const Json::Value& table, const F& add) {
    const Json::Value loot = _tables.Records("LootTable")[table.View()];
    for (const Json::Value drop : loot["itemsAndWeights"].Elements()) add(Entry(drop), ChanceOf(drop, loot));
  }

  Json::Value Entry(const Json::Value& drop) { return Entry(drop["item"].View(), drop["rank"].AsInt()); }

  // Items without ranks are looked up at rank 1.
  Json::Value Entry(std::string_view item, int32_t itemRank) {
    if (!_items.Has(item)) _items.SetItem(item, Json::Value::Array());
    const Json::Value ranks = _items[item];
    const int32_t rank = std::max(itemRank, 1);
    while (ranks.Size() <= rank) {
      ranks.Append(Json::Value::Object({{"BattleDataList", Json::Value::Array()},
                                        {"MissionProtoIDs", Json::Value::Array()},
                                        {"StoreOfferProtoIDs", Json::Value::Array()}}));
    }
    return ranks[rank];
  }

  const DataTables& _tables;
  const Json::Value _items = Json::Value::Object();
};

}  // namespace

void AddIndexes(DataTables& tables, const Json::Value& company) {
  const std::pair<const char*, Json::Value> index[] = {
      {"OwnableCharacters", company},
      {"AllCharacters", IdsOf(tables.Records("Character"))},
      {"AllSynergies", IdsOf(tables.Records("Synergy"))},
      {"XPItemIDs", IdsOf(tables.Records("XPItem"))},
      {"CampaignIDs", IdsOf(tables.Records("Campaign"))},
      {"MapIDs", IdsOf(tables.Records("Map"))},
      {"ScheduleIDs", IdsOf(tables.Records("EventSchedule"))},
      {"ShardIDToProtoID", Join(tables.Records("Character"), "shardProtoId")},
      {"CurrencyProtoIDByType", Join(tables.Records("Currency"), "typeName")},
      {"ScriptedBattlePotentialRewards", Join(tables.Records("ScriptedBattleRewards"), "ScriptedBattleId")},
      {"AbilityChoreoJoin", Choreographies(tables.Table("Moves"))},
      {"Conditionals", Json::Value::Object()},
      {"UpgradeCategoryProtoIDs", Json::Value::Array()}};
  for (const auto& [section, ids] : index) {
    tables.Add("CharacterIndex", section, ids, ids.Is(company) ? "data/rules/company.json" : nobody);
  }
  const Json::Value finds = Finds(tables).Collect();
  for (const auto [item, ranks] : finds.Members()) tables.Add("FindTableData", item, ranks, nobody);
}
