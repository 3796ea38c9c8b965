#include "json/Converter.h"

#include <gtest/gtest.h>

#include "json/Parser.h"

JSON_ENUM(TestStat, None, Health, Speed = 21, Power, Fastest = Speed);

class Panel {
 public:
  JSON_MEMBER_ENUM(Flag, Unset, NoBackKey = 1 << 2, Transitory = 64);
};

namespace {

using Json::Converter;
using Json::Parser;
using Json::Value;

TEST(JsonEnum, KnowsNamesWithGapsAndRepeatedValues) {
  EXPECT_EQ(Json::NameOf(TestStat::Power), "Power");
  EXPECT_EQ(Json::NameOf(TestStat::Fastest), "Speed");
  EXPECT_EQ(Json::NameOf(TestStat(99)), "");
  EXPECT_EQ(Json::EnumFromName<TestStat>("Fastest"), TestStat::Speed);
  EXPECT_EQ(Json::EnumFromName<Panel::Flag>("NoBackKey"), Panel::Flag::NoBackKey);
  EXPECT_THROW(Json::EnumFromName<TestStat>("21"), std::invalid_argument);
}

TEST(JsonConverter, ReadsEnumsByExactName) {
  const std::pair<Value, int> cases[] = {
      {"Speed", 21},        {" Speed ", 21}, {"speed", 0}, {"21", 21},   {"99", 99},
      {"Speed,Nothing", 0}, {21, 0},         {"", 0},      {Value(), 0},
  };
  for (const auto& [value, expected] : cases) {
    EXPECT_EQ(static_cast<int>(Converter::AsEnum<TestStat>(value)), expected) << value.Text();
  }
  EXPECT_EQ(Converter::AsEnum(Value("none"), TestStat::Power), TestStat::Power);
  EXPECT_EQ(static_cast<int>(Converter::AsEnum<Panel::Flag>("NoBackKey, Transitory")), 68);

  using Stats = std::vector<TestStat>;
  EXPECT_EQ(Converter::AsEnumList<TestStat>(Parser::Parse(R"(["Speed",5,"x"])")),
            (Stats{TestStat::Speed, TestStat::None, TestStat::None}));
  EXPECT_EQ(Converter::AsEnumArray<TestStat>(Parser::Parse(R"({"a":1,"b":2})")), Stats(2));
  EXPECT_EQ(Converter::AsEnumList<TestStat>("text"), Stats());
}

TEST(JsonConverter, TakesOnlyTheExactKindWhenThereIsADefault) {
  const Value one = Parser::Parse("1");
  EXPECT_EQ(Converter::AsFloat(one, 2.5f), 2.5f);
  EXPECT_EQ(Converter::AsFloat(one), 1);
  EXPECT_EQ(Converter::AsLong(one, 7), 7);
  EXPECT_EQ(Converter::AsInt(one, 7), 1);
  EXPECT_EQ(Converter::AsString(one, "none"), "none");
  EXPECT_EQ(Converter::AsBoolean(one, false), false);
}

TEST(JsonConverter, ReadsListsAndMaps) {
  const Value mixed = Parser::Parse(R"([1,"2",3.9,null])");
  EXPECT_EQ(Converter::AsIntList(mixed), (std::vector<int32_t>{1, 2, 3, 0}));
  EXPECT_EQ(Converter::AsIntList("text", {4}), std::vector<int32_t>{4});
  const auto map = Converter::AsObjectDictionary<int32_t>(Parser::Parse(R"({"z":1,"a":2})"), &Value::AsInt);
  EXPECT_EQ(map.begin()->first, "z");
  EXPECT_EQ(map.at("a"), 2);
}

TEST(OrderedMap, KeepsItsOrderThroughErasing) {
  Json::OrderedMap<int> map;
  for (const char* key : {"z", "m", "a"}) map[key] = key[0];
  EXPECT_TRUE(map.erase("m"));
  EXPECT_FALSE(map.erase("m"));
  EXPECT_EQ(map.at("a"), 'a');
  EXPECT_EQ(map.find("m"), map.end());
  EXPECT_THROW(map.at("m"), std::out_of_range);
  EXPECT_EQ(map.begin()->first, "z");
}

}  // namespace
