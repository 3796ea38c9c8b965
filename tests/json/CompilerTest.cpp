#include "json/Compiler.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <thread>

#include "json/Builder.h"
#include "json/FloatCompressor.h"
#include "json/Parser.h"
#include "json/Writer.h"

namespace {

using Json::Compiler;
using Json::FloatCompressor;
using Json::Parser;
using Json::Value;

std::string Hex(std::string_view bytes) {
  std::string hex;
  for (const char byte : bytes) {
    constexpr char digits[] = "0123456789ABCDEF";
    hex += {digits[static_cast<uint8_t>(byte) >> 4], digits[byte & 15], ' '};
  }
  return hex;
}

// Only the bytes of the root value.
std::string Encoded(const Value& value) {
  const std::string file = Compiler::Compile(value);
  uint32_t root;
  std::memcpy(&root, file.data() + 12, sizeof root);
  return file.substr(root);
}

Value Compiled(const Value& value) {
  return Compiler::Parse(Compiler::Compile(value));
}

// Gives the correct hash to a file that was changed by hand.
std::string Signed(std::string file) {
  while (true) {
    try {
      Compiler::Parse(file);
      return file;
    } catch (const Compiler::CompilerException& exception) {
      const uint32_t hash =
          std::stoul(std::string(exception.what()).substr(strlen("File hashes do not match: File ")));
      std::memcpy(file.data() + 16, &hash, sizeof hash);
    } catch (const std::out_of_range&) {
      return file;
    }
  }
}

TEST(JsonCompiler, WritesTheFormatToTheByte) {
  EXPECT_EQ(Hex(Compiler::Compile(Parser::Parse(R"({"a":1})"))),
            "51 4A 53 4E 00 00 00 00 00 00 00 00 1D 00 00 00 16 7E D6 EB 61 00 00 00 01 00 00 00 61 "
            "0D 01 14 00 00 00 27 00 00 00 03 01 ");
  EXPECT_EQ(Compiler::FnvHash32Data("abc", 0), 0x84F09160);

  const std::pair<Value, std::string_view> cases[] = {
      {126, "03 7E "},
      {127, "04 7F 00 "},
      {-128, "04 80 FF "},
      {32767, "05 FF 7F 00 00 "},
      {int64_t{5}, "03 05 "},
      {int64_t{2147483647}, "06 FF FF FF 7F 00 00 00 00 "},
      {2147483647, "05 FF FF FF 7F "},
      {int64_t{0}, "11 "},
      {0.5f, "10 00 38 "},
      {0.1f, "07 CD CC CC 3D "},
      {-0.f, "13 "},
      {std::numeric_limits<float>::infinity(), "10 00 7C "},
      {"", "14 "},
      {Value::Object({{"", 1}}), "16 "},
      {Value::Data("\1\2"), "17 02 01 02 "},
  };
  for (const auto& [value, bytes] : cases) EXPECT_EQ(Hex(Encoded(value)), bytes);
  for (const auto& [count, tag] : {std::pair(254, 10), {255, 11}, {65534, 11}, {65535, 12}}) {
    EXPECT_EQ(Encoded(Json::Factory::CreateArray(std::vector<Value>(count)))[0], tag) << count;
  }
}

TEST(JsonCompiler, ReadsInPlaceWhatWasWritten) {
  Json::Builder source;
  source["b"] = 1;
  source["a"] = Value::Array({"text", 2.5f, int64_t{1} << 40, true, Value(), "42", Value::Data("xyz")});
  for (int i = 0; i < 300; ++i) source["many"]["key" + std::to_string(i)] = i;
  const Value value = Compiled(source);

  EXPECT_EQ(value.MemberNames().front(), "a");
  EXPECT_EQ(Json::Writer::Write(value["a"], false), R"(["text",2.5,1099511627776,true,null,"42",<eHl6>])");
  for (int i = 0; i < 300; ++i) EXPECT_EQ(value["many"]["key" + std::to_string(i)].AsInt(), i);
  EXPECT_FALSE(value["many"].Has("key300"));
  EXPECT_TRUE(value["a"][-1].IsNull());
  EXPECT_TRUE(value["a"][7].IsNull());
  EXPECT_EQ(value["a"].Size(), 7);
  EXPECT_EQ(value["a"][5].AsInt(), 0);
  EXPECT_TRUE(value["b"].IsEmpty());
  EXPECT_EQ(Compiled("\u00e9").Size(), 2);
  value.SetItem("b", 2);
  value["a"].Append(1);
  EXPECT_TRUE(value.Remove("b").IsNull());
  EXPECT_EQ(Compiler::Compile(value), Compiler::Compile(Json::Factory::Clone(value)));
}

TEST(JsonCompiler, RejectsEveryDamage) {
  const std::string good = Compiler::Compile(Parser::Parse(R"({"a":[1,"b",{"c":2.5}],"d":"text"})"), 0, 7);
  for (size_t i = 0; i < good.size(); ++i) {
    std::string damaged = good;
    damaged[i] ^= 0x40;
    EXPECT_ANY_THROW(Compiler::Parse(damaged)) << i;
    EXPECT_ANY_THROW(Compiler::Parse(good.substr(0, i))) << i;
  }
  try {
    Compiler::Parse(good, 1);
    ADD_FAILURE();
  } catch (const Compiler::CompilerException& exception) {
    EXPECT_STREQ(exception.what(),
                 "Requested file version does not match version in file: File 0  Expected 1");
  }
}

TEST(JsonCompiler, RejectsSoundHashesOverUnsoundValues) {
  const std::string array = Compiler::Compile(Value::Array({Value::Array({1, 2}), 3}));
  for (size_t i = 20; i < array.size(); ++i) {
    for (const char byte : {'\0', '\1', '\x14', '\xff'}) {
      std::string changed = array;
      changed[i] = byte;
      changed = Signed(changed);
      try {
        Json::Factory::Clone(Compiler::Parse(changed));
      } catch (const std::out_of_range&) {
      }
    }
  }
  std::string circle = array;
  circle[22] = 20;  // the first element is the array itself
  EXPECT_THROW(Compiler::Parse(Signed(circle)), std::out_of_range);
  std::string shared = array;
  shared[26] = shared[22];  // both elements are the same array; a few levels of this would be huge
  EXPECT_THROW(Compiler::Parse(Signed(shared)), std::out_of_range);

  Value deep = Value::Array({1});
  for (int i = 1; i < 512; ++i) deep = Value::Array({deep});
  EXPECT_NO_THROW(Compiled(deep));
  EXPECT_THROW(Compiled(Value::Array({deep})), std::out_of_range);
}

TEST(JsonCompiler, OneFileServesManyThreads) {
  std::vector<std::thread> threads;
  {
    const Value value = Compiled(Parser::Parse(R"({"a":[1,2,3]})"));
    for (int i = 0; i < 4; ++i) {
      threads.emplace_back([value] {
        for (int round = 0; round < 10000; ++round) EXPECT_EQ(value["a"][round % 3].AsInt(), round % 3 + 1);
      });
    }
  }
  for (std::thread& thread : threads) thread.join();
}

TEST(FloatCompressor, CutsOffAndComesBackExactly) {
  const std::pair<float, int> cases[] = {
      {1, 0x3C00},        {1 + 0x1p-10f, 0x3C01}, {1 + 0x1p-11f, 0x3C00},
      {65504, 0x7BFF},    {65505, 0x7C00},        {0x1p-24f, 0x0001},
      {0x1p-25f, 0x0000}, {3 * 0x1p-25f, 0x0001}, {-2, 0xC000},
      {-0.f, 0x8000},     {0.1f, 0x2E66},         {std::numeric_limits<float>::quiet_NaN(), 0x7E00},
  };
  for (const auto& [number, half] : cases) EXPECT_EQ(FloatCompressor::Compress(number), half) << number;
  for (int half = 0; half < 0x10000; ++half) {
    const float number = FloatCompressor::Uncompress(static_cast<uint16_t>(half));
    if (!std::isnan(number))
      ASSERT_EQ(FloatCompressor::Compress(number), half);
    else
      ASSERT_GT(half & 0x7FFF, 0x7C00);
  }
  EXPECT_EQ(FloatCompressor::Uncompress(0x0400), 0x1p-14f);
  EXPECT_EQ(FloatCompressor::Uncompress(0x7BFF), 65504);
  EXPECT_EQ(FloatCompressor::Uncompress(0xFC00), -std::numeric_limits<float>::infinity());
}

}  // namespace
