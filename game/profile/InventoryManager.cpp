#include "game/profile/InventoryManager.h"

#include "game/data/records/GearPrototype.h"
#include "game/profile/MoveUpgrade.h"

void Inventory::Load(const Json::Value& counts) {
  Items.clear();
  for (const auto& [id, count] : counts.Members()) Items[id] = count.AsInt();
}

int32_t Inventory::GetItemStackCount(std::string_view id) const {
  const auto found = Items.find(id);
  return found == Items.end() ? 0 : found->second;
}

void Inventory::SetItemStackCount(std::string_view id, int32_t count) {
  if (count > 0) {
    Items[id] = count;
  } else {
    Items.erase(id);
  }
}

void RankedInventory::Load(const Json::Value& items) {
  Items.clear();
  for (const Json::Value& item : items.Elements()) {
    Items.push_back({item["ID"].Text(), item["RK"].AsInt(), item["NUM"].AsInt()});
  }
}

void RankedInventory::Item::Init(const Json::Value& record) {
  if (record["itemID"].IsString()) itemID = record["itemID"].Text();
  if (record["rank"].IsInt()) rank = record["rank"].AsInt();
  if (record["count"].IsInt()) count = record["count"].AsInt();
}

const RankedInventory::Item* RankedInventory::TryGetItem(std::string_view id, int32_t rank) const {
  const auto found =
      std::ranges::find_if(Items, [&](const Item& item) { return item.itemID == id && item.rank == rank; });
  return found == Items.end() ? nullptr : &*found;
}

int32_t RankedInventory::GetItemIndex(std::string_view id, int32_t rank) const {
  const Item* item = TryGetItem(id, rank);
  return item ? static_cast<int32_t>(item - Items.data()) : -1;
}

int32_t RankedInventory::GetItemCountForRank(std::string_view id, int32_t rank) const {
  const Item* item = TryGetItem(id, rank);
  return item ? item->count : 0;
}

std::vector<RankedInventory::Item> RankedInventory::Filter(
    const std::function<bool(const Item&)>& wanted) const {
  std::vector<Item> found;
  std::ranges::copy_if(Items, std::back_inserter(found), wanted);
  return found;
}

void InventoryManager::Load(const Json::Value& record) {
  if (record.IsNull()) return;
  ShardInventoryData.Load(record["Shards"]);
  XPItems.Load(record["XPItems"]);
  GearMaterials.Load(record["GearMaterials"]);
  _events.TriggerEvent(InventoryLoadedEventName);
}

void InventoryManager::Teardown() {
  ShardInventoryData.Items.clear();
  XPItems.Items.clear();
  GearMaterials.Items.clear();
}

bool InventoryManager::CanFulfillGearRecipe(std::string_view gearProtoId, int32_t rank) const {
  const auto gear = _protoDB.GetPrototype<GearPrototype>(gearProtoId);
  if (!gear || rank < 1 || rank > std::ssize(gear->RankData)) return false;
  return std::ranges::all_of(gear->GetGearRankData(rank).RecipeList, [this](const Reward& item) {
    return GearMaterials.GetItemCountForRank(item.ID, item.Rank) >= item.Amount;
  });
}

bool InventoryManager::CanFulfillMoveUpgradeRecipe(const std::vector<MoveUpgradeCost>& recipe) const {
  return std::ranges::all_of(recipe, [this](const MoveUpgradeCost& item) {
    return GearMaterials.GetItemCountForRank(item.Id, 0) >= item.Amount;
  });
}
