#include "game/combat/sim/BattleModel.h"
#include "game/data/records/Currency.h"
#include "tests/game/profile/Fixtures.h"

namespace {

using FirstRewardsTest = PlayerTest;

TEST_F(FirstRewardsTest, ShowWhatANewPlayerHasAlready) {
  const auto heroes = profile.CharacterManager().OwnedCharacters();
  ASSERT_FALSE(heroes.empty());
  std::vector<std::string> expected, shown;
  for (const auto& hero : heroes) expected.push_back(hero->GetPrototype()->shardProtoId + " 10");
  expected.push_back("proto_currency_heropoints " +
                     std::to_string(profile.GetCurrency(Currency::HeroPoints)));
  expected.push_back("proto_currency_tempus " + std::to_string(profile.GetCurrency(Currency::Tempus)));
  for (const Reward& reward : BattleModel::GenerateFTUERewards(profile))
    shown.push_back(reward.ID + " " + std::to_string(reward.Amount));
  EXPECT_EQ(shown, expected);
}

}  // namespace
