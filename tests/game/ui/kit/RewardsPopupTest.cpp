#include "engine/toolkit/ScrollView.h"
#include "game/missions/FindDataManager.h"
#include "game/profile/Profile.h"
#include "game/ui/kit/icons/ItemRewardIconHub.h"
#include "game/ui/kit/rewards/RewardsPopupHub.h"
#include "tests/game/hub/Fixtures.h"

namespace {

struct RewardsPopupTest : HubTest {
  RewardsPopupTest() {
    closed = 0;
    ledger.Close();
  }

  void Give(std::vector<Reward> rewards) {
    RewardsPopupHub::ShowFromRewards(std::move(rewards), RewardsFlowType::Store, "", "", [] { ++closed; });
    Settle();
    Pass(1);
  }
  static Reward Of(const char* type, const char* id, int64_t amount, int32_t rank = 0) {
    Reward reward;
    std::tie(reward.Type, reward.ID, reward.Amount, reward.Rank) = std::tie(type, id, amount, rank);
    return reward;
  }
  static std::vector<Ref<ItemRewardIconHub>> Icons() {
    return World::FindFirst<RewardsPopupHub>()->Owner().GetAllInTree<ItemRewardIconHub>();
  }

  static inline int32_t closed;  // static, because some pop-ups are still open after the test
};

TEST_F(RewardsPopupTest, ItCountsUpInOrderAndMarksWhatWasLookedFor) {
  App().GetProfile().InventoryManager().GearMaterials.Items = {{"material_metal", 2, 7}};
  App().GetFindDataManager().CurrentProtoIdSearchingFor = {"material_metal", 12, 2};
  Give({Of("Material", "material_metal", 3, 3), Of("Character", "ashka", 1),
        Of("Material", "material_metal", 2, 2), Of("Currency", "proto_currency_matter", 12500),
        Of("XP", "", 40)});

  std::vector<std::string> amounts, banners;
  for (const auto& icon : Icons()) {
    amounts.push_back(icon->ItemCount->Text());
    const Ref<Object> banner = icon->Owner().FindChild("Body/Found(Clone)");
    banners.push_back(banner ? banner->GetInTree<Label>()->Text() : "");
  }
  EXPECT_EQ(amounts, (std::vector<std::string>{"40", "12,500", "2", "3"}));
  EXPECT_EQ(banners, (std::vector<std::string>{"", "", "7 of 12", ""}));
  Look("rewards");

  CoverAndComeBack();
  EXPECT_EQ(closed, 0);
  Tap("CollectButton");
  EXPECT_EQ(closed, 1);
  EXPECT_EQ(GoHome(), 0);
}

TEST_F(RewardsPopupTest, ShardsOfAStrangerSayWhoseTheyAre) {
  Give({Of("Shard", "shard_thessaly", 5), Of("Shard", "shard_ysolde", 5), Of("Shard", "shard_garrick", 5),
        Of("Shard", "shard_brannoch", 5)});
  EXPECT_TRUE(Reads("Dame Ysolde") && Reads("Garrick"));
  EXPECT_FALSE(Reads("Brannoch")) << "who is with the player";
  Look("rewards_strangers");
}

TEST_F(RewardsPopupTest, ALongRowBeginsAtItsLeftEnd) {
  Give(std::vector<Reward>(12, Of("Material", "material_metal", 1, 1)));
  const Ref<Panel> window = Icons().front()->Owner().GetInParents<Panel>();
  EXPECT_TRUE(window->Shows(Icons().front()->Owner().Position()));
  EXPECT_FALSE(window->Shows(Icons().back()->Owner().Position()));
  Look("rewards_many");
  Back();
  EXPECT_EQ(closed, 1);
}

}  // namespace
