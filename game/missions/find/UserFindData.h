#pragma once

#include "game/data/records/CampaignPrototype.h"
#include "game/data/tables/FindDataTable.h"
#include "game/store/StoreOffer.h"

class ArenaPrototype;
class MapPrototype;
class ScriptedBattlePrototype;

JSON_ENUM(UserFindDataType, None, Store, Battle, Mission);

// A place where the player can get an item.
struct IUserFindData {
  virtual ~IUserFindData() = default;
  virtual UserFindDataType Type() const = 0;

  int32_t sortKey = 0;
};

struct UserFindBattleData final : IUserFindData {
  UserFindDataType Type() const override { return UserFindDataType::Battle; }

  std::shared_ptr<const ScriptedBattlePrototype> battle;
  std::shared_ptr<const ArenaPrototype> arena;  // may be null
  std::shared_ptr<const CampaignPrototype> campaign;
  std::shared_ptr<const MapPrototype> map;
  std::string mapNode;
  int32_t mapIndex = 0;              // the chapter's place within the campaign
  int32_t mode = 0;                  // normal or hard
  bool isNodeAvailable = false;      // the easier battles there have been won, too
  bool isCampaignMapLocked = false;  // also true if the event is closed
  float percentage = 0;              // the chance that it drops; 1 means always
  bool isOnlyFirst = false;          // only the first victory gives it, and that is still to come

  const CampaignMap& Chapter() const { return campaign->Maps.at(mapIndex); }
  bool IsLiveEvent() const { return campaign->Type == CampaignType::LiveEvent; }
};

struct UserFindStoreData final : IUserFindData {
  UserFindDataType Type() const override { return UserFindDataType::Store; }

  Offer offer;
};

// All places where an item of a certain rank can be found, the most useful ones first.
class UserFindDataEntry {
 public:
  using Source = std::shared_ptr<const IUserFindData>;

  void AddBattleData(const FindDataTable::BattleData& place);  // unless the player cannot get there at all
  void AddStoreData(const Offer& offer);

  bool HasFindData() const { return !_findData.empty(); }
  const std::vector<Source>& FindData();

 private:
  void Add(std::shared_ptr<IUserFindData> source, uint32_t rank);
  void SetLocks(UserFindBattleData& source) const;

  std::vector<Source> _findData;
  bool _isSorted = true;
};
