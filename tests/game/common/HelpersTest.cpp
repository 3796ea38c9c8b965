#include "game/common/HelpersScreen.h"
#include "game/common/HelpersTexts.h"

#include "game/cellar/LocalizationManager.h"
#include "game/cellar/TimeHelpers.h"
#include "tests/game/app/AppTest.h"

namespace {

class HelpersTest : public AppTest {
 protected:
  HelpersTest() {
    Start();
    texts().LoadFromRawJson(
        R"({"tf_thousand": "K", "tf_million": "M", "tf_billion": "B", "tf_time_hh": "{hh} h", "tf_time_mm": "{mm} min",
            "tf_time_ss": "{ss} s", "tf_time_w_d": "{w} w {d} d", "tf_time_d": "{d} d", "tf_time_mm_ss": "{mm} min {ss} s",
            "tf_time_just_now": "now", "tf_time_less_mm_ago": "< {mm} min", "tf_time_mm_ago": "{mm} min ago"})");
  }
  static LocalizationManager& texts() { return App().GetLocalizationManager(); }
};

TEST_F(HelpersTest, LargeNumbersAreCutOffNotRoundedUp) {
  const std::pair<int64_t, const char*> cases[] = {
      {999, "999"},
      {1'000, "1K"},
      {1'050, "1K"},
      {1'999, "1.9K"},
      {999'999, "999.9K"},
      {1'100'000, "1.10M"},
      {1'234'567'890, "1.23B"},
      {1'500'000'000'000, "1,500B"},
      {-5'000, "-5,000"},
  };
  for (const auto& [number, text] : cases) EXPECT_EQ(Helpers::GetNumberWithAbbreviation(number), text);
}

TEST_F(HelpersTest, Clocks) {
  const std::pair<int64_t, const char*> cases[] = {{3725, "1:02:05"}, {3600, "1:0:00"}, {125, "02:05"},
                                                   {59, "0:59"},      {0, "0:"},        {90'000, "25:0:00"}};
  for (const auto& [seconds, text] : cases)
    EXPECT_EQ(Helpers::PrettyPrintTimeString(seconds, false, true, true, true), text);
  EXPECT_EQ(Helpers::PrettyPrintTimeString(65, true, true, true, true), "1 min 5 s ");
}

TEST_F(HelpersTest, TimesInWords) {
  constexpr int64_t day = 86400;
  EXPECT_EQ(TimeHelpers::FormatTimeRemaining(texts(), 8 * day + 3600), "1 w 1 d");
  EXPECT_EQ(TimeHelpers::FormatTimeRemaining(texts(), day), "1 d");
  EXPECT_EQ(TimeHelpers::FormatTimeRemaining(texts(), 61), "1 min 1 s");
  EXPECT_EQ(TimeHelpers::FormatTimeRemaining(texts(), -100), "-40 s");
  EXPECT_EQ(TimeHelpers::FormatTimeAgo(texts(), 30, 60), "now");
  EXPECT_EQ(TimeHelpers::FormatTimeAgo(texts(), 59, 30), "< 1 min");
  EXPECT_EQ(TimeHelpers::FormatTimeAgo(texts(), 60, 30), "1 min ago");
  EXPECT_EQ(TimeHelpers::GetStartOfMonthFor(14 * day, 1), 31 * day);
  EXPECT_EQ(TimeHelpers::GetStartOfMonthFor(14 * day, -1), -31 * day);
}

TEST_F(HelpersTest, NoTriumphIsANumberToo) {
  EXPECT_EQ(Helpers::TriumphToString(0), "0.000%");
}

TEST_F(HelpersTest, EmailAddresses) {
  const std::pair<const char*, bool> cases[] = {{"a@b.c", true},          {"a.b+c@mail.example.org", true},
                                                {"a@my-mail.org", false}, {"a@mail", false},
                                                {"@mail.org", false},     {"a b@mail.org", false}};
  for (const auto& [address, valid] : cases) EXPECT_EQ(Helpers::IsValidEmail(address), valid) << address;
}

TEST_F(HelpersTest, AnglesAndPlanes) {
  const std::pair<float, float> angles[] = {{190, -170}, {-190, 170}, {180, -180}, {720, 0}};
  for (const auto& [angle, repeated] : angles) EXPECT_FLOAT_EQ(Helpers::RepeatAngle(angle), repeated);
  const Helpers::Plane ground{{0, 1, 0}, -2};
  EXPECT_EQ(Helpers::RaycastPlane({{1, 5, 0}, {0, -1, 0}}, ground), Vec3(1, 2, 0));
  EXPECT_EQ(Helpers::RaycastPlane({{1, 5, 0}, {0, 1, 0}}, ground), Vec3(0)) << "it points away";
  EXPECT_EQ(Helpers::RaycastPlane({{1, 5, 0}, {1, 0, 0}}, ground), Vec3(0));
}

}  // namespace
