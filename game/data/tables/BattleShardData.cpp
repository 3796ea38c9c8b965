#include "game/data/tables/BattleShardData.h"

std::string BattleShardData::GetShardForBattle(std::string_view battleProtoID) const {
  const auto shard = Rows().find(battleProtoID);
  return shard == Rows().end() ? std::string() : std::string(shard->second);
}
