#include "game/data/tables/BattleShardData.h"

std::string BattleShardData::GetShardForBattle(std::string_view battleProtoID) const {
  const auto shard = Rows().find(battleProtoID);
  return shard == Rows().end() ? std::string() : std::string(shard->second);
}

std::vector<std::string> BattleShardData::MemberNames() const {
  std::vector<std::string> names;
  for (const auto& [battle, shard] : Rows()) names.push_back(battle);
  return names;
}
