#include "json/Reflection.h"

#include <gtest/gtest.h>

#include "json/Parser.h"
#include "json/StringlyTypedJsonHelper.h"
#include "json/Writer.h"

namespace {

using Json::Parser;
using Json::Value;

JSON_ENUM(Rank, None, Officer, Leader = 5);

struct Badge {
  std::string text = "new";
  int32_t count = 1;
  static void Describe(Type<Badge>& type) { JSON_FIELDS(Badge, text, count); }
};

struct Member {
  std::string name;
  Rank rank = Rank::None;
  std::vector<int32_t> scores;
  Badge badge;
  int32_t secret = 7;
  static void Describe(Type<Member>& type) {
    type.Field("id", &Member::name);
    JSON_FIELDS(Member, rank, scores, badge);
  }
};

TEST(JsonReflection, WritesObjectsByTheirDescription) {
  const std::vector<Member> members{{"Ann", Rank::Leader, {1, 2}, {"old", 3}}};
  EXPECT_EQ(Json::Writer::Write(Json::ParseObject(members), false),
            R"([{"id":"Ann","rank":"Leader","scores":[1,2],"badge":{"text":"old","count":3}}])");
}

TEST(JsonReflection, FillsObjectsAndKeepsWhatIsNotThere) {
  Member member{"Ann", Rank::Leader, {1, 2}, {"old", 3}};
  Json::WriteToReflection(
      Parser::Parse(R"({"id":null,"rank":1,"scores":[4],"badge":{"count":2},"more":true})"), member);
  EXPECT_EQ(member.name, "Ann");
  EXPECT_EQ(member.rank, Rank::Officer);
  EXPECT_EQ(member.scores, std::vector<int32_t>{4});
  EXPECT_EQ(member.badge.text, "new");  // made anew, not merged
  EXPECT_EQ(member.badge.count, 2);
  EXPECT_THROW(Json::WriteToReflection(Parser::Parse(R"({"rank":"Nobody"})"), member), std::invalid_argument);

  std::vector<int32_t> list{1, 2};
  Json::WriteToReflection(Parser::Parse("[7]"), list);
  EXPECT_EQ(list, (std::vector<int32_t>{7, 2}));
  Json::WriteToReflection(Parser::Parse("[3,4,5]"), list);
  EXPECT_EQ(list, (std::vector<int32_t>{3, 4, 5}));
}

TEST(StringlyTypedJsonHelper, WritesQueries) {
  const Value json = Parser::Parse(R"({"a":1,"b":true,"c":null,"d e":"x &\u00e9+"})");
  EXPECT_EQ(StringlyTypedJsonHelper::JsonObjectToQueryString(json), "a=1&b=true&c=&d%20e=x%20%26%C3%A9%2B");
  EXPECT_EQ(StringlyTypedJsonHelper::JsonObjectToQueryString(Parser::Parse(R"({"a":1})"), true), "&a=1");
  EXPECT_EQ(StringlyTypedJsonHelper::JsonObjectToQueryString(Value::Object(), true), "");
  EXPECT_THROW(StringlyTypedJsonHelper::JsonObjectToQueryString(Parser::Parse(R"({"a":[]})")),
               std::invalid_argument);
}

TEST(StringlyTypedJsonHelper, ReadsQueries) {
  const std::pair<const char*, const char*> cases[] = {
      {"x=TRUE&y=hello%20world+&z", R"({"x":true,"y":"hello world+","z":null})"},
      {"a=b=c&k%20=7&a=100%&&", R"({"a":"100%","k%20":"7","":null})"},
      {"", R"({"":null})"},
  };
  for (const auto& [query, json] : cases) {
    EXPECT_EQ(Json::Writer::Write(StringlyTypedJsonHelper::QueryStringToJsonObject(query), false), json);
  }
  using Pairs = std::vector<std::pair<std::string, std::string>>;
  EXPECT_EQ(StringlyTypedJsonHelper::QueryStringToJsonObject(Pairs{{"a", "x%26y"}})["a"].View(), "x&y");
  EXPECT_THROW(StringlyTypedJsonHelper::QueryStringToJsonObject(Pairs{{"a", ""}, {"a", ""}}),
               std::invalid_argument);
}

}  // namespace
