#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <random>
#include <thread>

#include "json/Parser.h"
#include "json/Writer.h"

namespace {

using Json::Parser;
using Json::Value;
using Json::ValueType;
using Json::Writer;

TEST(JsonParser, ReadsWhatTheFormatAllows) {
  struct Case {
    std::string_view text;
    std::string_view written;
  };
  const Case cases[] = {
      {"", "null"},
      {" { } ", "{}"},
      {"[ ]", "[]"},
      {"\u00A0[1 ,\t-0,007 ]\u3000", "[1,0,7]"},
      {R"({"a":1,"b":[{"c":null}],"a":2})", R"({"a":2,"b":[{"c":null}]})"},
      {"[true,false,null,1.0,1E2,-2e-3]", "[true,false,null,1,100,-0.002]"},
      {R"("a\u0041b\/\b\u  41\u00e9\u20ac")", "\"aAb/\\u0008A\u00e9\u20ac\""},
      {"\"raw\tand\nlines\"", R"("raw\tand\nlines")"},
      {R"("\u41")", R"("41")"},
      {std::string_view("1\0 rest", 7), "1"},
      {"\"\xff\xe2\x82 \xf0\x9f\x98\x80\"", "\"\uFFFD\uFFFD\uFFFD \U0001F600\""},
  };
  for (const Case& one : cases)
    EXPECT_EQ(Writer::Write(Parser::Parse(one.text), false), one.written) << one.text;
}

TEST(JsonParser, ChoosesTheKindOfANumberByItsForm) {
  const std::pair<const char*, ValueType> cases[] = {
      {"2147483647", ValueType::Int},  {"2147483648", ValueType::Long},
      {"-2147483648", ValueType::Int}, {"-2147483649", ValueType::Long},
      {"1.0", ValueType::Float},       {"9223372036854775807", ValueType::Long},
  };
  for (const auto& [text, type] : cases) {
    EXPECT_EQ(Parser::Parse(text).Type(), type) << text;
    if (type != ValueType::Float) {
      EXPECT_EQ(Parser::Parse(text).Text(), text);
    }
  }
  EXPECT_EQ(Parser::Parse("1e-400").AsFloat(), 0);
}

// Expects numbers to be rounded to double first, as the standard library does.
TEST(JsonParser, ReadsNumbersOfAnyLengthExactly) {
  std::mt19937_64 random(5);
  std::vector<std::string> texts = {"16777217.00000000001", "16777217.0", "0.30000001192092896",
                                    "1.00000005960464477539"};
  for (int i = 0; i < 20000; ++i) {
    const std::string digits = std::to_string(random() >> (random() % 60));
    const size_t point = 1 + random() % digits.size();
    texts.push_back(digits.substr(0, point) + "." + digits.substr(point) + std::to_string(random() % 1000));
  }
  for (const std::string& text : texts)
    ASSERT_EQ(Parser::Parse(text).AsFloat(), static_cast<float>(std::strtod(text.c_str(), nullptr))) << text;
  for (int i = 0; i < 20000; ++i) {
    const int64_t whole = static_cast<int64_t>(random()) >> (random() % 64);
    ASSERT_EQ(Parser::Parse("[" + std::to_string(whole) + "]")[0].AsLong(), whole);
  }
}

TEST(JsonParser, SaysWhatIsWrongAndWhere) {
  const std::pair<std::string, std::string> cases[] = {
      {"  ", "Unexpected end of file"},
      {"[", "Unexpected end of file"},
      {"1 2", "End of file not found."},
      {"[1,]", "Invalid token at Line 1 Column 3\n[1,\n"},
      {R"({"a":1,})", "Malformed Object at Line 1 Column 7\n"},
      {"{\n  \"a\" 1}", "Missing ':' in Object at Line 2 Column 7\n"},
      {R"({"a":1 "b":2})", "Missing ',' or '}' in Object at Line 1 Column 7\n"},
      {"[1 2]", "Missing ',' or ']' in Array at Line 1 Column 3\n"},
      {"[TRUE]", "Failed to parse token at Line 1 Column 1\n"},
      {"[nul]", "Failed to parse token at Line 1 Column 1\n"},
      {".5", "Failed to parse token at Line 1 Column 0\n"},
      {"\"open\\", "Failed to parse token at Line 1 Column 0\n"},
      {"[\"\u00e9\U0001F600\", \"\\q\"]", "Unknown escape sequence at Line 1 Column 11\n"},
      {"-", "Failed to parse Int at Line 1 Column 0\n"},
      {"9223372036854775808", "Failed to parse Int at Line 1 Column 0\n"},
      {"1.2.3", "Failed to parse Float at Line 1 Column 0\n"},
      {"[4e38]", "Failed to parse Float at Line 1 Column 1\n"},
      {R"("\ud83d\ude00")", "Unknown character code at Line 1 Column 3\n"},
      {std::string(600, '['), "Too many values inside each other at Line 1 Column 512\n"},
  };
  for (const auto& [text, problem] : cases) {
    try {
      Parser::Parse(text);
      ADD_FAILURE() << "was read: " << text;
    } catch (const Json::ParseException& exception) {
      EXPECT_TRUE(std::string_view(exception.what()).starts_with(problem)) << text << "\n"
                                                                           << exception.what();
    }
  }
}

TEST(JsonParser, KnowsThePlaceAlsoWhereItsMessageDoesNot) {
  try {
    Parser::Parse("[1]\n  ]");
    ADD_FAILURE();
  } catch (const Json::ParseException& exception) {
    EXPECT_STREQ(exception.what(), "End of file not found.");
    EXPECT_EQ(std::pair(exception.Line(), exception.Column()), std::pair(2, 3));
  }
}

TEST(JsonParser, ExpectsOfWhatPeopleWriteThatNoNameIsLost) {
  std::string many = "{";
  for (int i = 0; i < 100; ++i) many += "\"name " + std::to_string(i) + "\": {\"a\": 1},\n";
  const std::pair<std::string, std::string> cases[] = {
      {"{\"a\": {\"a\": 1}, \"b\": 2,\n\"a\": 3}", "\"a\" is there twice, at Line 2"},
      {many + "\"name 70\": 1}", "\"name 70\" is there twice, at Line 101"},
      {"[\"caf\xe9\"]", "this is no UTF-8"},
      {many + "\"last\": 1}", ""},
  };
  for (const auto& [text, problem] : cases) {
    std::string said;
    try {
      Parser::ParseWritten(text);
    } catch (const Json::ParseException& exception) {
      said = exception.what();
    }
    EXPECT_TRUE(said.starts_with(problem) && said.empty() == problem.empty()) << said;
  }
}

TEST(JsonParser, PassesAnyAmountOfWideBlanks) {
  std::string text;
  for (int i = 0; i < 500000; ++i) text += "\u00A0 ";
  EXPECT_EQ(Parser::Parse(text + "7").AsInt(), 7);
}

TEST(JsonParser, ReadsFilesInAnyEncodingWithAMark) {
  const std::string path = testing::TempDir() + "text.json";
  for (const std::string_view bytes :
       {std::string_view("[\"\u00e9\U0001F600\"]"), std::string_view("\uFEFF[\"\u00e9\U0001F600\"]"),
        std::string_view("\xff\xfe[\0\"\0\xe9\0\x3d\xd8\x00\xde\"\0]\0", 16),
        std::string_view("\xfe\xff\0[\0\"\0\xe9\xd8\x3d\xde\x00\0\"\0]", 16)}) {
    std::ofstream(path, std::ios::binary) << bytes;
    EXPECT_EQ(Parser::ParseFile(path)[0].View(), "\u00e9\U0001F600");
  }
  std::filesystem::remove(path);
  EXPECT_THROW(Parser::ParseFile(path), std::runtime_error);
}

TEST(JsonParser, ParsesAndWritesBesideTheCaller) {
  Value read;
  Parser::Task task = Parser::ParseAsync("[1]", [&](Value value) { read = std::move(value); });
  while (!task.Step()) std::this_thread::yield();
  EXPECT_EQ(read[0].AsInt(), 1);

  Parser::Task broken = Parser::ParseAsync("[", [](const Value&) { ADD_FAILURE(); });
  EXPECT_THROW(while (!broken.Step()) std::this_thread::yield(), Json::ParseException);

  std::string written;
  Writer::WriteAsync(
      read, [&](std::string text) { written = std::move(text); }, false)
      .get();
  EXPECT_EQ(written, "[1]");

  std::ostringstream stream;
  const auto copy = [&] { written = stream.str(); };
  Writer::WriteAsync(Value::Array({2}), stream, copy, false).get();
  EXPECT_EQ(written, "[2]");
  stream.setstate(std::ios::badbit);
  const auto never = [] { ADD_FAILURE(); };
  EXPECT_THROW(Writer::WriteAsync(read, stream, never).get(), std::ios_base::failure);
}

TEST(JsonParser, LetsPartsOutliveTheirDocument) {
  Value part;
  {
    std::string text = "[";
    for (int i = 0; i < 20000; ++i) text += R"({"name":"item )" + std::to_string(i) + R"(","list":[1,2]},)";
    const Value document = Parser::Parse(text + "0]");
    part = document[12345];
    document[5].SetItem("part", part);
  }
  part["list"].Append("more");
  part.SetItem("name", part["name"]);
  EXPECT_EQ(Writer::Write(part, false), R"({"name":"item 12345","list":[1,2,"more"]})");
}

TEST(JsonWriter, WritesCompactAndPretty) {
  const Value value = Parser::Parse(R"({"a":[1,2],"b":{},"c":[]})");
  EXPECT_EQ(Writer::Write(value, false), R"({"a":[1,2],"b":{},"c":[]})");
  EXPECT_EQ(Writer::Write(value, true, "\t"),
            "{\n\t\"a\" : [\n\t\t1,\n\t\t2\n\t],\n\t\"b\" : {},\n\t\"c\" : []\n}");
}

TEST(JsonWriter, WritesEveryKind) {
  const std::pair<Value, std::string_view> cases[] = {
      {Value::Object({{"k\"\\", "q\" n\n r\r t\t b\\ \b/\u00e9"}}),
       R"({"k\"\\":"q\" n\n r\r t\t b\\ \u0008/é"})"},
      {0.1f, "0.1"},
      {1234567.8f, "1234568"},
      {12345678.f, "1.234568E+07"},
      {0.0001f, "0.0001"},
      {0.00001f, "1E-05"},
      {std::numeric_limits<float>::max(), "3.402823E+38"},
      {std::numeric_limits<float>::infinity(), "Infinity"},
      {std::numeric_limits<int32_t>::min(), "-2147483648"},
      {std::numeric_limits<int64_t>::max(), "9223372036854775807"},
      {Value::Data("\1\2\3"), "<AQID>"},
      {Value::Data("\1\2\3\xff"), "<AQID/w==>"},
  };
  for (const auto& [value, text] : cases) EXPECT_EQ(Writer::Write(value, false), text);

  std::string typed = R"(a\n)";
  for (int i = 0; i < 40000; ++i) typed += static_cast<char>(i % 128);
  EXPECT_EQ(Parser::Parse(Writer::Write(Value::Object({{typed, typed}})))[typed].View(), typed);
}

}  // namespace
