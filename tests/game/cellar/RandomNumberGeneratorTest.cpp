#include "game/cellar/RandomNumberGenerator.h"

#include <gtest/gtest.h>

#include <random>

namespace {

TEST(RandomNumberGeneratorTest, TwisterGivesTheReferenceSequence) {
  MersenneTwisterNumberGenerator twister;
  for (const int32_t seed : {5489, -1}) {
    twister.SetSeed(seed);
    std::mt19937 reference(static_cast<uint32_t>(seed));
    for (int i = 0; i < 1300; ++i) ASSERT_EQ(twister.GenRand(), reference()) << seed << ", number " << i;
    EXPECT_EQ(twister.Seed(), seed);
  }
  twister.InitByArray(std::array<uint32_t, 4>{0x123, 0x234, 0x345, 0x456});
  EXPECT_EQ(twister.GenRand(), 1067595299u);
  EXPECT_EQ(twister.GenRand(), 955945823u);
}

TEST(RandomNumberGeneratorTest, RangesDrawOnlyWhenThereIsAChoice) {
  MersenneTwisterNumberGenerator twister, untouched;
  twister.SetSeed(7);
  untouched.SetSeed(7);
  EXPECT_EQ(twister.Range(5, 5), 5);
  EXPECT_EQ(twister.Range(7, 3), 7);
  EXPECT_EQ(twister.Range(2.0f, 2.0f), 2.0f);
  EXPECT_EQ(twister.Range(0, 1), 0);
  untouched.GenRand();
  EXPECT_EQ(twister.GenRand(), untouched.GenRand()) << "one number was drawn";
  for (int i = 0; i < 1000; ++i) {
    const int32_t number = twister.Range(-2000000000, 2000000000);
    ASSERT_TRUE(number >= -2000000000 && number < 2000000000);
  }
}

TEST(RandomNumberGeneratorTest, TheFactoryKnowsFourKinds) {
  const auto fixed =
      RandomNumberGeneratorFactory::CreateRandomNumberGenerator(RandomNumberGeneratorType::Static);
  fixed->SetSeed(150);
  EXPECT_EQ(fixed->RandFloat(), 1.0f);
  EXPECT_EQ(fixed->Range(10, 20), 10);
  fixed->SetSeed(-20);
  EXPECT_EQ(fixed->RandFloat(), 0.0f);
  for (int32_t type = 0; type < 4; ++type) {
    EXPECT_TRUE(RandomNumberGeneratorFactory::CreateRandomNumberGenerator(RandomNumberGeneratorType(type)));
  }
  EXPECT_FALSE(RandomNumberGeneratorFactory::CreateRandomNumberGenerator(RandomNumberGeneratorType(4)));
}

}  // namespace
