#include "game/combat/sim/BattleModel.h"
#include "game/data/records/Currency.h"
#include "tests/game/profile/Fixtures.h"

namespace {

struct FirstRewardsTest : PlayerTest {
  FirstRewardsTest() : PlayerTest("newcomer") {}
};

TEST_F(FirstRewardsTest, ShowWhatANewPlayerHasAlready) {
  ASSERT_FALSE(profile.CharacterManager().OwnedCharacters().empty());
  std::vector<std::string> expected, shown;
  for (const auto& [id, count] : profile.InventoryManager().ShardInventoryData.Items)
    expected.push_back(id + " " + std::to_string(count));
  expected.push_back("proto_currency_heropoints " +
                     std::to_string(profile.GetCurrency(Currency::HeroPoints)));
  expected.push_back("proto_currency_tempus " + std::to_string(profile.GetCurrency(Currency::Tempus)));
  for (const Reward& reward : BattleModel::GenerateFTUERewards(profile))
    shown.push_back(reward.ID + " " + std::to_string(reward.Amount));
  EXPECT_EQ(shown, expected);
}

}  // namespace
