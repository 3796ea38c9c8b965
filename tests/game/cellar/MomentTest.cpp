#include "game/cellar/Moment.h"

#include <gtest/gtest.h>

#include "engine/base/Clock.h"
#include "game/cellar/ServerTime.h"

namespace {

class MomentTest : public testing::Test {
 protected:
  MomentTest() { ServerTime::Now = 1000; }
  ~MomentTest() override { ServerTime::Now = 0; }
  std::string After(int64_t seconds) {
    ServerTime::Now += seconds;
    Clock::Advance(static_cast<float>(seconds));
    Moment::CallDue();
    return std::exchange(said, "");
  }
  Action<> Say(const std::string& word) {
    return [this, word] { said += word; };
  }
  std::string said;
};

TEST_F(MomentTest, CallsOnceHoweverTheTimePasses) {
  Moment offer, day;
  offer.At(1010, Say("offer "));
  day.At(1100, Say("day "));
  EXPECT_EQ(After(9), "");
  EXPECT_EQ(After(7200), "offer day ") << "the game was put away";
  EXPECT_EQ(After(7200), "");
}

TEST_F(MomentTest, IsNotMissedByADeviceWhoseClockWasWrong) {
  ServerTime::Now = 90000;  // a wrong time, until the server's first answer corrects it
  Moment day;
  day.At(1100, Say("day"));
  ServerTime::Now = 1000;
  EXPECT_EQ(After(99), "");
  EXPECT_EQ(After(1), "day");
}

TEST_F(MomentTest, AQuestionIsPutAgainUntilItIsAnswered) {
  Moment day;
  day.Ask(1010, Say("new day? "));
  EXPECT_EQ(After(9), "");
  for (const int64_t seconds : {1, 6, 300}) EXPECT_EQ(After(seconds), "new day? ");
  EXPECT_EQ(After(4), "");
  day.Ask(2000, Say("and now? "));
  EXPECT_EQ(After(300), "");
}

TEST_F(MomentTest, ANewOneReplacesTheOldAndAPassedOneIsNotAskedForInEveryFrame) {
  Moment moment;
  moment.At(1010, Say("old"));
  moment.At(1020, Say("new"));
  EXPECT_EQ(After(10), "");
  const std::function<void()> askAgain = [&] {
    said += "again ";
    moment.At(500, askAgain);  // the server still returns the old time
  };
  moment.At(1012, askAgain);
  EXPECT_EQ(After(3) + After(0) + After(1), "again ");
  EXPECT_EQ(After(6), "again ");
  {
    Moment gone;
    gone.At(1030, Say("gone"));
  }
  moment.Cancel();
  EXPECT_EQ(After(1000), "");
}

}  // namespace
