#include "game/common/HelpersTexts.h"
#include "engine/device/Preferences.h"
#include "game/cellar/Files.h"
#include "game/cellar/Mathl.h"
#include "game/cellar/SingleUseCallback.h"
#include "game/cellar/StatePool.h"
#include "game/cellar/Tally.h"
#include "game/common/HelpersJson.h"
#include "game/common/HelpersLookups.h"
#include "game/common/RewardsManager.h"
#include "game/data/records/MapPrototype.h"

#include <gtest/gtest.h>

namespace {

TEST(JsonGettersTest, AMemberOfAnotherKindGivesTheDefault) {
  const Json::Value object =
      Json::Parser::Parse(R"({"int": 3, "long": 5000000000, "float": 1.5, "text": "7", "null": null})");
  EXPECT_EQ(Helpers::GetJsonValue(object, "int", 0), 3);
  EXPECT_EQ(Helpers::GetJsonValue(object, "int", int64_t{0}), 3);
  EXPECT_EQ(Helpers::GetJsonValue(object, "long", int64_t{0}), 5'000'000'000);
  EXPECT_EQ(Helpers::GetJsonValue(object, "text", "none"), "7");
  EXPECT_EQ(Helpers::GetJsonValue(object, "int", 0.5f), 0.5f);
  EXPECT_EQ(Helpers::GetJsonValue(object, "int", "none"), "none");
  EXPECT_EQ(Helpers::GetJsonValue(object, "int", false), false);
  for (const char* key : {"long", "float", "text", "null", "missing"}) {
    EXPECT_EQ(Helpers::GetJsonValue(object, key, -1), -1) << key;
    EXPECT_EQ(Helpers::GetJsonValue(object, key, std::vector{-1}), std::vector{-1}) << key;
  }
}

TEST(JsonGettersTest, WhatCollectionsHoldIsConverted) {
  const Json::Value object = Json::Parser::Parse(
      R"({"list": ["7", 2, "x", 4.9, null], "map": {"b": 1, "a": "z"}, "stat": "HP", "big": "X", "empty": ""})");
  EXPECT_EQ(Helpers::GetJsonValue(object, "list", std::vector<int32_t>()), (std::vector{7, 2, 0, 4, 0}));
  const auto map = Helpers::GetJsonValue(object, "map", Json::OrderedMap<std::string>());
  EXPECT_EQ(std::vector(map.begin(), map.end()),
            (std::vector<std::pair<std::string, std::string>>{{"b", "1"}, {"a", "z"}}));
  EXPECT_TRUE(Helpers::GetJsonValue(object, "list", Json::OrderedMap<bool>()).empty());

  EXPECT_EQ(Helpers::GetJsonValueAsEnum(object, "stat", HeroStat::None), HeroStat::HP);
  EXPECT_EQ(Helpers::GetJsonValueAsEnum(object, "list", HeroStat::Any), HeroStat::Any);
  EXPECT_THROW(Helpers::GetJsonValueAsEnum(object, "big", HeroStat::None), std::invalid_argument);
  EXPECT_EQ(Helpers::StringArrayFromJsonKeys(object, {"big", "missing", "empty"}, true),
            std::vector<std::string>{"x"});
  EXPECT_EQ(Helpers::IntArrayFromJsonKeys(object["map"], {"b", "missing"}), (std::vector{1, 0}));
}

TEST(FilesTest, IconsAreFoundByTheirEntry) {
  EXPECT_EQ(Files::Find("heroPrefab_200"), "Prefabs/UI/HeroPickerFragment_172");
  EXPECT_EQ(Files::Find("heroPrefab_52"), std::nullopt);
}

TEST(SingleUseCallbackTest, AListIsInvokedWithWhatIsAddedMeanwhile) {
  std::string calls;
  std::vector<SingleUseCallback<>> list;
  list.emplace_back([&] {
    calls += "a";
    list.front().Invoke();
    list.emplace_back([&] { calls += "b"; });
  });
  SingleUseCallback<>::Invoke(list);
  SingleUseCallback<>::Invoke(list);
  EXPECT_EQ(calls, "ab");
}

TEST(SingleUseCallbackTest, AGroupCountsEachMemberOnce) {
  int done = 0;
  const SingleUseCallbackGroup group(3, [&] { ++done; });
  for (const int32_t member : {0, 0, 1, 7}) group.Item(member).Invoke();
  EXPECT_EQ(std::pair(group.Returned(), done), std::pair(2, 0));
  group.Item(2).Invoke();
  EXPECT_EQ(done, 1);
}

TEST(StatePoolTest, KeepsOnlyWhatDiffersAndOutlivesDamage) {
  OptionsManager options;
  options.Setup();
  options.SetStringSlow("Read", "{not json");
  std::string changes;
  const auto open = [&] {
    return StatePool<bool>(options, "Read", false, Json::Factory::CreateBoolean, &Json::Value::AsBoolean,
                           [&](const std::string& key, bool) { changes += key; });
  };
  StatePool<bool> pool = open();
  for (const char* key : {"a", "a", "b", "c"}) pool.Set(key, true);
  pool.Set("b", false);
  EXPECT_EQ(changes, "abcb");
  EXPECT_EQ(Json::Parser::Parse(options.GetStringSlow("Read", "")).MemberNames(),
            (std::vector<std::string>{"a", "c"}));

  pool.GarbageCollect({"c", "d"});
  EXPECT_FALSE(open().Get("a"));
  EXPECT_TRUE(open().Get("c"));
  options.Remove("Read");
}

TEST(MathlTest, LargeAmountsArriveExactly) {
  EXPECT_EQ(Mathl::Lerp(0, 100, 0.25f), 25);
  EXPECT_EQ(Mathl::Lerp(1, 9'000'000'000'000'001, 2), 9'000'000'000'000'001);
  EXPECT_EQ(Mathl::Clamp(-3, 10, 0), 0);
  EXPECT_EQ(Mathl::FloorToLong(-2.5), -3);
}

TEST(TallyTest, OnlyALimitIsReached) {
  Tally endless(-1), two(2);
  EXPECT_EQ((++ ++ ++endless).ToString(), "3/infinity");
  EXPECT_EQ((++ ++two).ToString(), "2/2 (Reached)");
}

TEST(RewardsManagerTest, DamageShakesLooseWholeThingsOnly) {
  struct Chest : RewardsManager::IRewardSource {
    std::vector<Reward> GetRewardsOnDamage() const override {
      return {{"gold", "Currency", 10, 2}, {"ring", "Currency", 3}};
    }
    std::vector<Reward> GetRewardsOnDestroy() const override { return {}; }
  };
  const std::vector<Reward> loose = RewardsManager::GetRewardsFromDamage(Chest(), 0.3f);
  ASSERT_EQ(loose.size(), 1u);
  EXPECT_EQ(std::tuple(loose[0].ID, loose[0].Amount, loose[0].Rank), std::tuple("gold", 3, 0));
}

TEST(MapLookupTest, TheFirstNodeAndItsHardestBattleCount) {
  MapPrototype map;
  map.Nodes["z"].Battles = {{"wolf"}, {"bear"}, {"wolf"}};
  map.Nodes["a"].Battles = {{"wolf"}};
  const auto place = Helpers::GetNodeAndBattleIdsFromScriptedBattle(map, "wolf").value();
  EXPECT_EQ(std::pair(place.nodeId, place.difficulty), std::pair(std::string("z"), 2));
  EXPECT_FALSE(Helpers::GetNodeAndBattleIdsFromScriptedBattle(map, "hare"));
}

}  // namespace
