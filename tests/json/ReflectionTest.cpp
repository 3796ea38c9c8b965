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

struct Person {
  std::string name;
  static void Describe(Type<Person>& type) { type.Field("name", &Person::name).Parsable("id"); }
};

struct Member : Person {
  Rank rank = Rank::None;
  std::vector<int32_t> scores;
  Badge badge;
  int32_t secret = 7;
  int32_t cache = 8;

  int32_t Months() const { return _years * 12; }
  void SetMonths(int32_t months) { _years = months / 12; }
  const std::string& Title() const { return badge.text; }

  static void Describe(Type<Member>& type) {
    type.Base<Person>();
    JSON_FIELDS(Member, rank, scores, badge);
    type.Field("secret", &Member::secret).NonPublic();
    type.Field("cache", &Member::cache).NonParsable();
    type.Property("Months", &Member::Months, &Member::SetMonths).Parsable();
    type.Property("Title", &Member::Title);
  }

  int32_t _years = 2;
};

using enum Json::ParseObjectFlag;

template <class T>
std::string TextOf(const T& object, Json::ParseObjectFlag flags = None) {
  return Json::Writer::Write(Parser::ParseObject(object, flags), false);
}

template <class T>
T Filled(T object, std::string_view text, Json::ParseObjectFlag flags = AllPublic) {
  Json::Writer::WriteToReflection(Parser::Parse(text), object, flags);
  return object;
}

const Member ann{{"Ann"}, Rank::Leader, {1, 2}, {"old", 3}};

TEST(JsonReflection, WritesTheMembersThatTheFlagsSelect) {
  const std::pair<Json::ParseObjectFlag, std::string_view> cases[] = {
      {PublicFields, R"([{"id":"Ann","rank":"Leader","scores":[1,2],"badge":{"text":"old","count":3}}])"},
      {None, "[{}]"},
      {Public, "[{}]"},
      {NonPublic | Fields, R"([{"secret":7}])"},
      {PublicProperties, R"([{"Months":24,"Title":"old"}])"},
      {AllPublic | OnlyTagged, R"([{"id":"Ann","Months":24}])"},
      {AllPublic | OnlyTagged | InstanceOnly, R"([{"Months":24}])"},
  };
  for (const auto& [flags, text] : cases) EXPECT_EQ(TextOf(std::vector{ann}, flags), text);
  EXPECT_EQ(TextOf(std::map<int32_t, std::optional<Rank>>{{5, Rank::Officer}, {6, {}}}),
            R"({"5":"Officer","6":null})");
}

struct Twice {
  int32_t a = 0, b = 0;
  static void Describe(Type<Twice>& type) {
    type.Field("a", &Twice::a);
    type.Field("b", &Twice::b).Parsable("a");
  }
};

TEST(JsonReflection, FailsWhereSomethingWouldBeLost) {
  EXPECT_THROW(TextOf(Twice(), AllPublic), std::invalid_argument);
  EXPECT_THROW(Filled(ann, R"({"rank":"Nobody"})"), std::invalid_argument);
  EXPECT_THROW(Filled(ann, R"({"Title":"no setter"})"), std::invalid_argument);
  EXPECT_THROW(Filled(std::map<int32_t, bool>(), R"({"five":true})"), std::invalid_argument);
}

TEST(JsonReflection, FillsObjectsAndKeepsWhatIsNotThere) {
  const char* text =
      R"({"id":null,"rank":1,"scores":[4],"badge":{"count":2},"secret":1,"cache":1,"Months":"36","more":true})";
  const Member member = Filled(ann, text);
  EXPECT_EQ(TextOf(member, AllPublic | NonPublic),
            R"({"id":"Ann","rank":"Officer","scores":[4],"badge":{"text":"new","count":2},"secret":7,)"
            R"("Months":36,"Title":"new"})");
  EXPECT_EQ(member.cache, 8);
  EXPECT_EQ(Filled(ann, text, NonPublic | Fields).secret, 1);
  EXPECT_EQ(Filled(ann, text, None).rank, Rank::Leader);

  Member other;
  Json::Writer::WriteToObjectReflection(Parser::Parse(R"({"id":"Bo"})"), &other, AllPublic,
                                        Json::TypeInfo::Of<Member>());
  EXPECT_EQ(other.name, "Bo");
}

TEST(JsonReflection, FillsListsArraysAndMapsInPlace) {
  EXPECT_EQ(TextOf(Filled(std::vector{1, 2}, "[7]")), "[7,2]");
  EXPECT_EQ(TextOf(Filled(std::vector{1, 2}, "[3,4,5]")), "[3,4,5]");
  EXPECT_EQ(TextOf(Filled(std::array{1, 2}, "[3,4,5]")), "[3,4]");
  EXPECT_EQ(Filled(std::vector{ann}, R"([{"rank":"None"},null])")[0].name, "Ann");
  const std::map<Rank, float> pay{{Rank::None, 1}, {Rank::Officer, 2}};
  EXPECT_EQ(TextOf(Filled(pay, R"({"Leader":4,"Officer":3})")), R"({"None":1,"Officer":3,"Leader":4})");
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
