#include "json/Value.h"

#include <gtest/gtest.h>

#include "json/Builder.h"
#include "json/Merger.h"
#include "json/Parser.h"
#include "json/Writer.h"

namespace {

using Json::Factory;
using Json::Value;

std::string Compact(const Value& value) {
  return Json::Writer::Write(value, false);
}

TEST(JsonValue, ReadsEveryKindAsEveryOther) {
  struct Case {
    Value value;
    bool boolean;
    int32_t integer;
    int64_t wide;
    float real;
    std::optional<std::string> text;
    int32_t size;
    bool empty;
  };
  const float nan = std::numeric_limits<float>::quiet_NaN();
  const Case cases[] = {
      {Value(), false, 0, 0, 0, std::nullopt, 0, true},
      {true, true, 1, 1, 1, "true", 0, false},
      {0, false, 0, 0, 0, "0", 0, false},
      {(int64_t{1} << 32) + 1, true, 1, (int64_t{1} << 32) + 1, 0x1p32f, "4294967297", 0, false},
      {-2.9f, true, -2, -2, -2.9f, "-2.9", 0, false},
      {3e9f, true, 2147483647, 3000000000, 3e9f, "3E+09", 0, false},
      {" 42 ", true, 42, 42, 42, " 42 ", 4, false},
      {"3000000000", true, 0, 3000000000, 3e9f, "3000000000", 10, false},
      {"+-5", true, 0, 0, 0, "+-5", 3, false},
      {"3.4028235e38", true, 0, 0, std::numeric_limits<float>::max(), "3.4028235e38", 12, false},
      {"4.5", true, 0, 0, 4.5f, "4.5", 3, false},
      {"(1,234.5)", true, 0, 0, -1234.5f, "(1,234.5)", 9, false},
      {"false", true, 0, 0, 0, "false", 5, false},
      {"", false, 0, 0, 0, "", 0, true},
      {"\u00e9\U0001F600", true, 0, 0, 0, "\u00e9\U0001F600", 3, false},
      {Value::Data("abc"), true, 0, 0, 0, std::nullopt, 3, false},
      {Value::Array({1, 2}), true, 0, 0, 0, std::nullopt, 2, false},
      {Value::Object({{"a", 1}}), true, 0, 0, 0, std::nullopt, 1, false},
  };
  for (const Case& one : cases) {
    SCOPED_TRACE(Compact(one.value));
    EXPECT_EQ(one.value.AsBoolean(), one.boolean);
    EXPECT_EQ(one.value.AsInt(), one.integer);
    EXPECT_EQ(one.value.AsLong(), one.wide);
    EXPECT_FLOAT_EQ(one.value.AsFloat(), one.real);
    EXPECT_EQ(one.value.AsString(), one.text);
    EXPECT_EQ(one.value.Size(), one.size);
    EXPECT_EQ(one.value.IsEmpty(), one.empty);
  }
  EXPECT_EQ(Value(nan).AsInt(), 0);
  EXPECT_TRUE(Value(nan).AsBoolean());
}

TEST(JsonValue, ArraysGrowUpToTheIndexAndRejectNegativeOnes) {
  const Value array = Value::Array();
  EXPECT_TRUE(array[5].IsNull());
  EXPECT_EQ(array.Size(), 6);
  array.SetItem(1, "x");
  array.Append(7);
  EXPECT_EQ(Compact(array), R"([null,"x",null,null,null,null,7])");
  EXPECT_EQ(array.Remove(1).View(), "x");
  EXPECT_TRUE(array.Remove(6).IsNull());
  EXPECT_EQ(array.Size(), 6);
  EXPECT_THROW(array[-1], std::out_of_range);
  EXPECT_THROW(array.SetItem(-1, 0), std::out_of_range);
}

TEST(JsonValue, ObjectsKeepOrderAndReuseTheLastFreedPlace) {
  const Value object = Value::Object({{"a", 1}, {"b", 2}, {"c", 3}});
  object.SetItem("a", 9);
  EXPECT_EQ(Compact(object), R"({"a":9,"b":2,"c":3})");
  EXPECT_EQ(object.Remove("a").AsInt(), 9);
  object.SetItem("d", 4);
  object.SetItem("", 5);
  EXPECT_EQ(Compact(object), R"({"d":4,"b":2,"c":3,"":5})");
  EXPECT_TRUE(object["A"].IsNull());
  EXPECT_EQ(object.Size(), 4);
}

TEST(JsonValue, LargeObjectsFindWhatIsThereThroughAnyChange) {
  const Value object = Value::Object();
  std::map<std::string, int> expected;
  uint32_t random = 1;
  for (int i = 0; i < 5000; ++i) {
    random = random * 1664525 + 1013904223;
    const std::string key = "key" + std::to_string(random >> 24);
    if (random & 0x10000) {
      EXPECT_EQ(object.Remove(key).IsNull(), expected.erase(key) == 0);
    } else {
      object.SetItem(key, i);
      expected[key] = i;
    }
  }
  EXPECT_EQ(object.Size(), static_cast<int32_t>(expected.size()));
  for (const auto& [key, value] : object.Members()) EXPECT_EQ(value.AsInt(), expected.at(std::string(key)));
  for (const auto& [key, value] : expected) EXPECT_EQ(object[key].AsInt(), value);
}

TEST(JsonValue, LargeObjectsUniteWhatTheirTextRepeats) {
  std::string text = "{";
  for (int i = 0; i < 3000; ++i)
    text += "\"name " + std::to_string(i % 2999) + "\": " + std::to_string(i) + ", ";
  const Value object = Json::Parser::Parse(text + "\"last\": 0}");
  EXPECT_EQ(object.Size(), 3000);
  EXPECT_EQ(object["name 0"].AsInt(), 2999);
  EXPECT_EQ(object["name 2998"].AsInt(), 2998);
}

TEST(JsonValue, ContainersAreSharedAndOnlyCloneCopies) {
  const Value shared = Value::Array({1});
  const Value tree = Value::Object({{"a", shared}, {"b", shared}});
  const Value copy = Factory::Clone(tree);
  shared.Append(2);
  EXPECT_EQ(Compact(tree), R"({"a":[1,2],"b":[1,2]})");
  EXPECT_EQ(Compact(copy), R"({"a":[1],"b":[1]})");
  EXPECT_TRUE(tree["a"].Is(tree["b"]));
  EXPECT_FALSE(copy["a"].Is(copy["b"]));
  EXPECT_TRUE(tree["none"].Is(Factory::Null));
}

TEST(JsonBuilder, BuildsByAssignment) {
  Json::Builder body;
  EXPECT_TRUE(body.IsNull());
  body["controller"] = "Battle";
  body["data"]["count"] = 5;
  body["data"]["list"][1] = true;
  Json::Builder data = body["data"];
  data["later"] = 1.5f;
  const Value sent = body;
  data["even later"] = body["data"]["count"];
  EXPECT_EQ(Compact(sent),
            R"({"controller":"Battle","data":{"count":5,"list":[null,true],"later":1.5,"even later":5}})");
}

TEST(JsonBuilder, ReplacesWhatIsNoContainerButReachesThroughNone) {
  Json::Builder list(Value::Array({1, 2}));
  list["a"] = 1;
  EXPECT_EQ(Compact(list), R"({"a":1})");
  EXPECT_THROW(Json::Builder(Value::Array())[-1] = 1, std::out_of_range);

  Json::Builder text("text");
  text["a"]["b"] = 1;
  EXPECT_EQ(Compact(text), R"("text")");

  Json::Builder object(Value::Object());
  const Value read = object["x"];
  EXPECT_TRUE(read.IsNull());
  EXPECT_EQ(Compact(object), R"({"x":null})");

  const std::map<std::string, int> ages{{"a", 1}, {"b", 2}};
  EXPECT_EQ(Compact(Json::Builder::Build(ages, Factory::CreateInt)), R"({"a":1,"b":2})");
  EXPECT_EQ(Compact(Json::Builder::Build(std::vector{3, 4}, Factory::CreateInt)), "[3,4]");
  EXPECT_EQ(Compact(Json::Builder::Build(5, Factory::CreateInt)), "5");
}

TEST(JsonMerger, ReachesOnlyIntoWhatIsThere) {
  const std::array<const char*, 3> cases[] = {
      {R"({"a":1,"b":{"c":2}})", R"({"a":5,"b":{"d":3},"e":"x"})", R"({"a":5,"b":{"c":2,"d":3},"e":"x"})"},
      {R"({"a":1})", R"({"n":{"m":1}})", R"({"a":1,"n":null})"},
      {"[1,2,3]", "[9]", "[9,2,3]"},
      {"[]", "[1,2]", "[1,2]"},
      {R"({"a":1})", "null", R"({"a":1})"},
      {R"({"a":1})", "7", "7"},
  };
  for (const auto& [target, options, merged] : cases) {
    Value value = Json::Parser::Parse(target);
    Json::Merger::Merge(value, Json::Parser::Parse(options));
    EXPECT_EQ(Compact(value), merged);
  }
}

}  // namespace
