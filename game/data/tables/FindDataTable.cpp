#include "game/data/tables/FindDataTable.h"

void FindDataTable::BattleData::Describe(Type<BattleData>& type) {
  JSON_FIELDS(BattleData, ProtoID, Campaign, Map, Node, Percentage, OnlyFirst);
}

void FindDataTable::StoreData::Describe(Type<StoreData>& type) {
  JSON_FIELDS(StoreData, LoottableID, Percentage);
}

void FindDataTable::FindDataEntry::Describe(Type<FindDataEntry>& type) {
  JSON_FIELDS(FindDataEntry, BattleDataList);
  type.Field("StoreOfferProtoIDs", &FindDataEntry::StoreOfferIDs);
  JSON_FIELDS(FindDataEntry, MissionProtoIDs);
}

FindDataTable::FindDataEntry FindDataTable::FindDataEntry::ConvertFromJSON(const Json::Value& value) {
  return ReadData<FindDataEntry>(value);
}

Json::Value FindDataTable::FindDataEntry::ConvertToJSON(const FindDataEntry& entry) {
  return Json::FieldOf<FindDataEntry>::Write(entry);
}

void FindDataTable::ReloadData(const Json::Value& root) {
  Teardown();
  if (!root.IsObject()) throw std::invalid_argument("an object is expected");
  _entries = root;
}

std::optional<FindDataTable::FindDataEntry> FindDataTable::GetFindDataEntry(std::string_view itemProtoID,
                                                                            int32_t rank) const {
  if (rank < 0 || rank >= GetMaxRankForItem(itemProtoID)) return std::nullopt;
  return FindDataEntry::ConvertFromJSON(_entries[itemProtoID][rank]);
}

int32_t FindDataTable::GetMaxRankForItem(std::string_view itemProtoID) const {
  const Json::Value ranks = _entries[itemProtoID];
  return ranks.IsArray() ? ranks.Size() : 0;
}

std::vector<std::string> FindDataTable::MemberNames() const {
  std::vector<std::string> names = _entries.MemberNames();
  std::erase_if(names, [this](const std::string& item) { return GetMaxRankForItem(item) == 0; });
  return names;
}
