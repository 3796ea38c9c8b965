#include "tests/game/profile/Fixtures.h"

namespace {

// A player with six heroes, and enough of everything.
class HeroesTest : public PlayerTest {
 protected:
  HeroesTest() : PlayerTest("rich") {}
  const CharacterInstance& Hero() { return *profile.CharacterManager().OwnedCharacters().at(0); }
  int32_t Shards(const CharacterInstance& hero) {
    return profile.InventoryManager().ShardInventoryData.GetItemStackCount(hero.GetPrototype()->shardProtoId);
  }
  // Returns the reason of a refusal, or "" after a success.
  std::string Outcome() {
    const Json::Value result = Answered();
    return result.IsString() ? result.Text() : result["error"].Text();
  }
};

TEST_F(HeroesTest, RankUpShowsAtOnceAndHolds) {
  const auto hero = profile.CharacterManager().OwnedCharacters().at(0);
  const int64_t points = Held("HeroPoints");
  const int32_t shards = Shards(*hero), rank = hero->Rank();
  const auto row = progression.HeroStatsData().GetHeroStats(hero->ProtoID(), rank);
  ASSERT_TRUE(profile.PerformHeroRankUp(*hero, Answer(), Answer()));
  const auto expectDone = [&] {
    EXPECT_EQ(Held("HeroPoints"), points - row->RankUpCost);
    EXPECT_EQ(Shards(*hero), shards - row->RankUpItemQty);
    EXPECT_EQ(profile.CharacterManager().GetCharacterById(hero->ID())->Rank(), rank + 1);
  };
  expectDone();
  EXPECT_EQ(Outcome(), "");
  expectDone();

  // A locked hero is unlocked with the first rank.
  const std::string other = "ysolde";
  ASSERT_FALSE(profile.CharacterManager().OwnsCharacter(other));
  const auto shown = profile.CharacterManager().GetCharacterByProtoId(other);
  ASSERT_TRUE(profile.PerformHeroRankUp(*shown, Answer(), Answer()));
  EXPECT_EQ(Outcome(), "");
  EXPECT_TRUE(profile.CharacterManager().OwnsCharacter(other));

  profile.InventoryManager().ShardInventoryData.Items.clear();
  EXPECT_FALSE(profile.PerformHeroRankUp(*profile.CharacterManager().OwnedCharacters().at(0)));
}

TEST_F(HeroesTest, LearnsFromItems) {
  const std::string id = Hero().ID();
  const auto apply = [&](int32_t pages, int32_t price) {
    profile.PerformApplyXPItemsToHero(
        id,
        [&] {
          Json::OrderedMap<int32_t> items;
          items["xpitem_page"] = pages;
          return items;
        }(),
        {{"HeroPoints", price}}, Answer(), Refused());
    return Outcome();
  };
  const int32_t pages = profile.InventoryManager().XPItems.GetItemStackCount("xpitem_page");
  const int64_t points = Held("HeroPoints");
  EXPECT_EQ(apply(pages + 1, 0), "Don't actually have required items to level up.");
  EXPECT_EQ(apply(2, 1), "The price has changed");
  EXPECT_EQ(Held("HeroPoints"), points);
  CharacterInstance expected = Hero();
  expected.AddXP(104, profile.GetMaxHeroLevel());
  EXPECT_EQ(apply(2, 52), "");
  EXPECT_EQ(Hero().Level(), expected.Level());
  EXPECT_EQ(Hero().XP(), expected.XP());
  EXPECT_EQ(Held("HeroPoints"), points - 52);
  EXPECT_EQ(profile.InventoryManager().XPItems.GetItemStackCount("xpitem_page"), pages - 2);
}

// Half a coin is rounded up, and float arithmetic decides what counts as half a coin.
struct OddPricesTest : PlayerTest {
  OddPricesTest()
      : PlayerTest("rich",
                   R"({"data/ProtoDB": {"XPItem": {"xpitem_page": {"XPValue": 5, "XPSCRatio": 0.7}}}})") {}
};

TEST_F(OddPricesTest, ABookCostsWhatTheGameReckons) {
  Json::OrderedMap<int32_t> pages;
  pages["xpitem_page"] = 1;
  profile.PerformApplyXPItemsToHero(profile.CharacterManager().OwnedCharacters().at(0)->ID(), pages,
                                    {{"HeroPoints", RoundToInt(5 * 0.7f)}}, Answer(), Refused());
  EXPECT_EQ(Answered()["error"].Text(), "");
}

TEST_F(HeroesTest, GearRisesPieceByPiece) {
  const std::string id = Hero().ID();
  const auto raiseGear = [&] {
    profile.PerformCharacterGearLevelUp(id, Answer(), Refused());
    return Outcome();
  };
  EXPECT_EQ(raiseGear(), "Character level does not meet the new gear level requirement");
  Json::OrderedMap<int32_t> pages;
  pages["xpitem_page"] = 5;
  profile.PerformApplyXPItemsToHero(id, pages, {{"HeroPoints", 130}}, Answer(), Refused());
  EXPECT_EQ(Outcome(), "");
  EXPECT_EQ(raiseGear(), "Not all the character gear pieces are at the level required");
  std::vector<std::string> pieces;
  for (const auto& [piece, level] : Hero().GearDictionary()) pieces.push_back(piece);
  for (const std::string& piece : pieces) {
    profile.PerformCharacterGearPieceLevelUp(id, piece, Answer(), Refused());
    EXPECT_EQ(Outcome(), "") << piece;
    EXPECT_EQ(Hero().GetPieceOfGearLevel(piece), 2);
  }
  profile.PerformCharacterGearPieceLevelUp(id, pieces[0], Answer(), Refused());
  EXPECT_EQ(Outcome(), "Gear piece cannot be level up until character gear is level up");
  EXPECT_EQ(raiseGear(), "");
  EXPECT_EQ(Hero().GearLevel(), 2);

  profile.PrestigeHero(Hero(), Answer(), Refused());
  EXPECT_EQ(Outcome(), "This hero is not ready for prestige");
  profile.PerformCharacterMoveUpgrade(id, "bleed", 99, false, Answer(), Refused());
  EXPECT_EQ(Outcome(), "The move has no such upgrade");
}

TEST_F(HeroesTest, LooksAreBought) {
  const int64_t tempus = Held("Tempus");
  const auto hero = profile.CharacterManager().OwnedCharacters().at(0);
  hero->SetSkinName(CharacterViewData::LEGENDARY_SKIN);
  profile.PerformHeroSkinChange(*hero, Answer(), Answer());
  EXPECT_EQ(Outcome(), "This look has not been activated");
  for (int i = 0; i < 2; ++i) {
    profile.ActivateHeroSkinChange(*hero, Answer(), Answer());
    EXPECT_EQ(Outcome(), "");
    EXPECT_EQ(Held("Tempus"), tempus - 20) << "paid once";
  }
  profile.PerformHeroSkinChange(*hero, Answer(), Answer());
  EXPECT_EQ(Outcome(), "");
  EXPECT_EQ(Hero().SkinName(), CharacterViewData::LEGENDARY_SKIN);
}

}  // namespace
