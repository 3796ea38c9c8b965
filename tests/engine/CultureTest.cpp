#include "engine/device/Culture.h"

#include <gtest/gtest.h>

namespace {

class CultureTest : public testing::Test {
 protected:
  ~CultureTest() override { Culture::Set("en-US"); }
};

TEST_F(CultureTest, WritesNumbersAsTheLanguageDoes) {
  const std::pair<std::string, const char*> cases[] = {
      {Culture::Format(1234567), "1,234,567"},
      {Culture::Format(-1500), "-1,500"},
      {Culture::Format(2.5f, "N0"), "3"},
      {Culture::Format(1.05f, "N1"), "1.1"},
      {Culture::Format(-0.4f, "N0"), "0"},
      {Culture::Format(1234.5f, "F3"), "1234.500"},
      {Culture::Format(0.1f, ""), "0.1"},
      {Culture::Format(1234.25, "N2"), "1,234.25"},
      {Culture::Format(int64_t{9007199254740993}, "N0"), "9,007,199,254,740,993"},
  };
  for (const auto& [text, expected] : cases) EXPECT_EQ(text, expected);

  const std::pair<const char*, const char*> cultures[] = {
      {"de-DE", "1.500,5"},
      {"es-ES", "1.500,5"},
      {"ja-JP", "1,500.5"},
      {"ru-RU", "1\u00A0500,5"},
  };
  for (const auto& [culture, expected] : cultures) {
    Culture::Set(culture);
    EXPECT_EQ(Culture::Format(1500.5, "N1"), expected);
    EXPECT_EQ(Culture::Parse(expected), 1500.5);
    EXPECT_FALSE(Culture::Parse("1500 Gold"));
  }
}

TEST_F(CultureTest, SortsAndLowersWords) {
  EXPECT_LT(Culture::Compare("\u00C4pfel", "Birnen"), 0);
  EXPECT_LT(Culture::Compare("a", "B"), 0);
  EXPECT_EQ(Culture::Compare("a", "a"), 0);
  EXPECT_EQ(Culture::Folded("\u00C4PFEL"), Culture::Folded("a\u0308pfel"));
  EXPECT_EQ(Culture::Upper("straße"), "STRASSE");
}

TEST_F(CultureTest, WritesDatesInUtc) {
  EXPECT_EQ(Culture::ShortDate(1785542399), "7/31/26");
  Culture::Set("de-DE");
  EXPECT_EQ(Culture::ShortDate(1785542399), "31.07.26");
}

}  // namespace
