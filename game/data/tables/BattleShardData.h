#pragma once

#include "game/data/tables/IStaticData.h"

class ShardPrototype;

// Which shard the map shows on each battle.
class BattleShardData : public StaticTable<Json::OrderedMap<Id<ShardPrototype>>> {
 public:
  std::string GetShardForBattle(std::string_view battleProtoID) const;  // "" for none
  std::vector<std::string> MemberNames() const { return KeysOf(Rows()); }
};
