#include "json/local/LocalJson.h"

#include <gtest/gtest.h>

namespace LocalJson {

TEST(LocalJson, ForgivesMarksInPlaceOfValues) {
  EXPECT_TRUE(Parser::Parse("]").IsNull());
  EXPECT_EQ(Writer::Write(Parser::Parse("[,]"), false), "[null]");
  EXPECT_THROW(Parser::Parse("[1,]"), Parser::ParseException);
  EXPECT_EQ(Parser::Parse("[]").Type(), ValueType::Array);
  EXPECT_EQ(static_cast<int>(ValueType::Object), 7);
  const Value text = "a\"b\nc\t\\";
  EXPECT_EQ(Writer::Write(text), "\"a\\\"b\nc\t\\\"");
}

TEST(LocalJson, BuildsByAssignmentAndByType) {
  Builder body;
  body["a"] = 1;
  body["b"]["c"] = "x";
  const std::map<std::string, std::vector<double>> map{{"m", {1.5}}};
  body["d"] = Builder::Build(map);
  body["e"] = Builder::Build(std::vector<int32_t>{1, 2});
  const Builder later = body["f"];
  later[0] = Builder::Build(std::vector<uint8_t>{1});
  EXPECT_EQ(Writer::Write(body, false), R"({"a":1,"b":{"c":"x"},"d":{"m":null},"e":[1,2],"f":[[null]]})");
}

TEST(LocalJson, CompilesToAFormOfItsOwn) {
  const std::string file = Compiler::Compile(Parser::Parse(R"({"a":1})"));
  EXPECT_EQ(file.size(), 41u);
  EXPECT_EQ(file.substr(16, 4), "\x16\x7E\xD6\xEB");
  EXPECT_EQ(Compiler::Compile(Parser::Parse(R"({"a":0})")).size(), 41u);

  const Value source = Parser::Parse(R"({"b":["",-5,126,127,2.5],"a":"\u00e9","\u00e9":0,"":true})");
  const Value value = Compiler::Parse(Compiler::Compile(source, 0, 70000));
  EXPECT_EQ(Writer::Write(value, false), Writer::Write(source, false));
  EXPECT_EQ(value["b"][1].AsInt(), -5);
  EXPECT_TRUE(value[""].AsBoolean());
  EXPECT_FALSE(value["b"][1].IsEmpty());
  EXPECT_EQ(value["a"].Size(), 2);

  std::string damaged = file;
  damaged.back() ^= 1;
  try {
    Compiler::Parse(damaged);
    ADD_FAILURE();
  } catch (const Compiler::CompilerException& exception) {
    EXPECT_STREQ(exception.what(), "File hashes do not match");
  }
}

}  // namespace LocalJson
