#pragma once

#include "game/data/tables/IStaticData.h"

class ShardPrototype;

// The shard that the map shows on a battle.
class BattleShardData : public StaticTable<Json::OrderedMap<Id<ShardPrototype>>> {
 public:
  std::string GetShardForBattle(std::string_view battleProtoID) const;  // "" for none
  std::vector<std::string> MemberNames() const { return KeysOf(Rows()); }
};
