#include "game/combat/sim/BattleModel.h"
#include "game/data/records/Currency.h"
#include "game/profile/Profile.h"

std::vector<Reward> BattleModel::GenerateFTUERewards(Profile& profile) {
  constexpr int64_t shardsOfAHero = 10;
  std::vector<Reward> rewards;
  for (const auto& hero : profile.CharacterManager().OwnedCharacters()) {
    if (hero->GetPrototype())
      rewards.push_back({hero->GetPrototype()->shardProtoId, Reward::RewardShard, shardsOfAHero});
  }
  rewards.push_back(
      {"proto_currency_heropoints", Reward::RewardCurrency, profile.GetCurrency(Currency::HeroPoints)});
  rewards.push_back({"proto_currency_tempus", Reward::RewardCurrency, profile.GetCurrency(Currency::Tempus)});
  return rewards;
}
