#pragma once

#include "game/cellar/EventManager.h"
#include "game/data/records/ProtoDBManager.h"
#include "json/OrderedMap.h"

struct MoveUpgradeCost;

// How many of each item, by its id.
class Inventory {
 public:
  Json::OrderedMap<int32_t> Items;

  void Load(const Json::Value& counts);
  int32_t GetItemCount() const { return static_cast<int32_t>(Items.size()); }  // of different items
  int32_t GetItemStackCount(std::string_view id) const;
  void SetItemStackCount(std::string_view id, int32_t count);
};

// How many of each item at each of its ranks.
class RankedInventory {
 public:
  struct Item {
    std::string itemID;
    int32_t rank = 0;
    int32_t count = 0;

    void Init(const Json::Value& record);  // changes only what the record names
    bool IsSameItem(const Item& other) const { return itemID == other.itemID && rank == other.rank; }
    bool IsSameItemAndCount(const Item& other) const { return IsSameItem(other) && count == other.count; }
  };
  std::vector<Item> Items;

  void Load(const Json::Value& items);
  int32_t GetItemCount() const { return static_cast<int32_t>(Items.size()); }
  // These look for the first matching entry. Without one, they return -1, null and 0.
  int32_t GetItemIndex(std::string_view id, int32_t rank) const;
  const Item* TryGetItem(std::string_view id, int32_t rank) const;
  int32_t GetItemCountForRank(std::string_view id, int32_t rank) const;
  std::vector<Item> Filter(const std::function<bool(const Item&)>& wanted) const;
};

// The player's stacks of things: shards and experience items for heroes, materials for gear and moves.
class InventoryManager {
 public:
  static constexpr const char* ServerInventoryController = "InventoryController";
  static constexpr EventName<> InventoryLoadedEventName{"InventoryChanged"};

  InventoryManager(EventManager& events, const ProtoDBManager& protoDB)
      : _events(events), _protoDB(protoDB) {}
  void Load(const Json::Value& record);
  void Teardown();

  Inventory ShardInventoryData;
  Inventory XPItems;
  RankedInventory GearMaterials;

  // Whether the player has the materials that raise the gear to that rank.
  bool CanFulfillGearRecipe(std::string_view gearProtoId, int32_t rank) const;
  bool CanFulfillMoveUpgradeRecipe(const std::vector<MoveUpgradeCost>& recipe) const;

 private:
  EventManager& _events;
  const ProtoDBManager& _protoDB;
};
