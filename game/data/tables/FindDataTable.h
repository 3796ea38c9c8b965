#pragma once

#include "game/data/tables/IStaticData.h"

class CampaignPrototype;
class MapPrototype;
class MissionPrototype;
class ScriptedBattlePrototype;

// Where players can find items, by rank: in battles, in rewards of missions and in the store.
class FindDataTable : public IStaticData {
 public:
  struct BattleData {
    Id<ScriptedBattlePrototype> ProtoID;
    Id<CampaignPrototype> Campaign;
    Id<MapPrototype> Map;
    std::string Node;
    float Percentage = 0;    // the chance that it drops; 1 is always
    bool OnlyFirst = false;  // only for the first victory
    static void Describe(Type<BattleData>& type);
  };
  struct StoreData {
    OfferId LoottableID;
    float Percentage = 0;
    static void Describe(Type<StoreData>& type);
  };
  struct FindDataEntry {
    std::vector<BattleData> BattleDataList;
    std::vector<StoreData> StoreOfferIDs;
    std::vector<Id<MissionPrototype>> MissionProtoIDs;

    static FindDataEntry ConvertFromJSON(const Json::Value& value);
    static Json::Value ConvertToJSON(const FindDataEntry& entry);
    static void Describe(Type<FindDataEntry>& type);
  };
  using Shape = Json::OrderedMap<std::vector<FindDataEntry>>;

  void ReloadData(const Json::Value& root) override;
  void Teardown() override { _entries = Json::Value(); }

  // A copy, from which the caller can remove what the player cannot use. Empty for an unknown item or rank.
  std::optional<FindDataEntry> GetFindDataEntry(std::string_view itemProtoID, int32_t rank) const;
  int32_t GetMaxRankForItem(std::string_view itemProtoID) const;  // how many ranks are listed
  std::vector<std::string> MemberNames() const;

 private:
  Json::Value _entries;  // read in place, because only a few of them are needed
};
