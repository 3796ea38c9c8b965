#include "json/JsonBundle.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "json/Compiler.h"
#include "json/File.h"
#include "json/LZFCompression.h"
#include "json/Parser.h"
#include "json/Writer.h"

namespace {

using Json::Compiler;
using Json::JsonBundle;
using Json::JsonBundleBuilderOptions;
using Json::LZFCompression;
using Json::Value;

TEST(LZFCompression, WritesItsFormatAndReadsItBack) {
  EXPECT_EQ(LZFCompression::Compress(std::string(100, 'a')), std::string_view("\1aa\xE0\x57\0\1aa", 9));
  EXPECT_EQ(LZFCompression::Compress("abcd"), "\3abcd");
  EXPECT_EQ(LZFCompression::Compress(""), "");

  uint32_t random = 1;
  std::string text;
  while (text.size() < 30000) {
    random = random * 1664525 + 1013904223;
    if (random >> 31)
      text += text.substr(text.size() - std::min<size_t>(text.size(), random >> 17 & 0x3FFF), 300);
    else
      text += static_cast<char>(random >> 20);
  }
  std::string back(text.size(), '\0');
  EXPECT_EQ(LZFCompression::Expand(LZFCompression::Compress(text), back), text.size());
  EXPECT_EQ(back, text);

  for (const std::string_view damaged : {std::string_view("\x05"
                                                          "ab"),
                                         std::string_view("\0a\x20\x05", 4), std::string_view("\0a\xE0", 3),
                                         std::string_view("\0a\xE0\xFF\0", 5)}) {
    std::array<char, 100> output;
    EXPECT_THROW(LZFCompression::Expand(damaged, output), std::out_of_range);
  }
}

class JsonBundleTest : public testing::Test {
 protected:
  JsonBundleTest() { std::filesystem::create_directories(_root + "/data"); }
  ~JsonBundleTest() override { std::filesystem::remove_all(_root); }

  // Adds a text file that takes up exactly this many bytes in the bundle.
  void Add(const std::string& name, size_t size) {
    std::string text(size - 2, 'a');
    for (size_t i = 0; i < text.size(); ++i) text[i] = static_cast<char>('a' + (i * i + size) % 26);
    _texts[name] = text;
    Json::WriteFile(_root + "/data" + name, "\"" + text + "\"");
    _builder.AddTextFileToBundle(_root + "/data" + name);
  }

  JsonBundle Build(JsonBundleBuilderOptions options = JsonBundleBuilderOptions::Mixed) {
    _builder.EndBundle(_root + "/out", options);
    return Json::JsonBundleFactory::ReadBundle(_root + "/out/bundle");
  }

  std::string _root = testing::TempDir() + "bundle" + std::to_string(getpid());
  std::map<std::string, std::string> _texts;
  Json::JsonBundleBuilder _builder;
};

TEST_F(JsonBundleTest, PacksFilesAcrossChunks) {
  _builder.StartBundle("bundle", _root + "/data");
  Add("/a", 5000);
  Add("/b", 5000);
  Add("/c", 1000);
  Add("/fills its chunk", 16384 - 11000);
  Add("/begins at an end", 30000);
  _builder.AddTextFileToBundle(_root + "/data/none");
  const JsonBundle bundle = Build();
  EXPECT_EQ(bundle.Name(), "bundle");
  EXPECT_EQ(bundle.FileNames().size(), 5u);
  for (const auto& [name, text] : _texts) EXPECT_EQ(bundle.GetFile(name).View(), text);
  EXPECT_TRUE(bundle.GetFile("/none").IsNull());

  const Value raw = Compiler::Parse(Json::ReadFile(_root + "/out/bundle"));
  const auto place = [&](const char* name) {
    const Value file = raw[2][name];
    return std::array{file[1].AsInt(), file[3].AsInt(), file[4].AsInt()};
  };
  EXPECT_EQ(place("/b"), (std::array{5000, 0, 1}));
  EXPECT_EQ(place("/c"), (std::array{1808, 1, 0}));
  EXPECT_EQ(place("/fills its chunk"), (std::array{2808, 1, 0}));
  EXPECT_EQ(place("/begins at an end"), (std::array{8192, 1, 4}));
}

TEST_F(JsonBundleTest, StoresFilesAsTextOrCompiled) {
  _builder.StartBundle("bundle", _root + "/data");
  Json::WriteFile(_root + "/data/text", R"({ "a" : [1, 2.5] })");
  Json::WriteFile(_root + "/data/compiled", Compiler::Compile(Json::Parser::Parse(R"({"a":[1,2.5]})")));
  _builder.AddTextFileToBundle(_root + "/data/text");
  _builder.AddBinaryFileToBundle(_root + "/data/compiled");
  for (const int option : {0, 1, 2}) {
    const JsonBundle bundle = Build(static_cast<JsonBundleBuilderOptions>(option));
    for (const char* name : {"/text", "/compiled"}) {
      EXPECT_EQ(Json::Writer::Write(bundle.GetFile(name), false), R"({"a":[1,2.5]})") << name << option;
    }
  }
}

TEST_F(JsonBundleTest, AnEmptyBundleHasOneEmptyChunk) {
  _builder.StartBundle("bundle", _root);
  const JsonBundle bundle = Build();
  EXPECT_EQ(bundle.Hash(), 0);
  EXPECT_TRUE(bundle.FileNames().empty());
}

TEST(JsonBundle, RejectsPlacesOutsideItsChunks) {
  const Value chunks = Value::Array({Value::Data(LZFCompression::Compress("[1,2]"))});
  for (const std::array<int, 4> place : {std::array{0, 6, 0, 0},
                                         {5, 1, 0, 0},
                                         {-1, 2, 0, 0},
                                         {0, 5, 1, 0},
                                         {0, 5, 0, 1},
                                         {0, 5, 0, 2147483647},
                                         {0, 5, -1, 1}}) {
    const Value file = Value::Array({0, place[0], place[1], place[2], place[3], false});
    const JsonBundle bundle(Value::Array({"name", 0, Value::Object({{"file", file}}), chunks}));
    EXPECT_THROW(bundle.GetFile("file"), std::out_of_range);
  }
}

}  // namespace
