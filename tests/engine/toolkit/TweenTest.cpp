#include "engine/toolkit/Tweens.h"

#include "engine/base/Clock.h"
#include "tests/engine/toolkit/Fixtures.h"

namespace {

class TweenTest : public WorldTest {
 protected:
  Ref<Object> object = Object::Create("object");
  float X() const { return object->LocalPosition().x; }
  int ended = 0;
};

TEST_F(TweenTest, OneOfAKindTakesOverFromWhereItIs) {
  TweenPosition& first = TweenPosition::Begin(*object, 1, {10, 0, 0});
  first.onFinished.AddOnce([this] { ++ended; });
  Frames(5);
  EXPECT_NEAR(X(), 5, 1e-4f);
  TweenPosition& second = TweenPosition::Begin(*object, 1, {0, 0, 0});
  EXPECT_EQ(&first, &second);
  TweenScale::Begin(*object, 1, Vec3(2));
  Frames(5);
  EXPECT_NEAR(X(), 2.5f, 1e-4f);
  EXPECT_NEAR(object->LocalScale().x, 1.5f, 1e-4f) << "other kinds run beside it";
  Frames(6);
  EXPECT_EQ(X(), 0);
  EXPECT_EQ(ended, 1);
  EXPECT_FALSE(second.Enabled());

  TweenPosition::Begin(*object, 0.2f, {4, 0, 0});
  Frames(4);
  EXPECT_EQ(ended, 1) << "a one-shot runs once";
}

TEST_F(TweenTest, WithoutADurationItHasEndedWhenBeginReturns) {
  TweenPosition::Begin(*object, 1, {1, 0, 0}).onFinished.Add([this] { ++ended; });
  for (const float duration : {0.0f, -1.0f}) {
    TweenPosition& tween = TweenPosition::Begin(*object, duration, {duration + 5, 0, 0});
    EXPECT_EQ(X(), duration + 5);
    EXPECT_FALSE(tween.Enabled());
    tween.onFinished.AddOnce([this] { ended += 100; });
  }
  EXPECT_EQ(ended, 102) << "what was added after the first ended runs with the second";
}

TEST_F(TweenTest, ACallbackMayStartItAgain) {
  // There and back: the end of each leg starts the next one.
  std::vector<float> ends;
  std::function<void()> next = [&] {
    ends.push_back(X());
    if (ends.size() < 4)
      TweenPosition::Begin(*object, 0.2f, {X() == 0 ? 1 : 0, 0, 0}).onFinished.AddOnce(next);
  };
  TweenPosition::Begin(*object, 0.2f, {1, 0, 0}).onFinished.AddOnce(next);
  Frames(20);
  EXPECT_EQ(ends, std::vector<float>({1, 0, 1, 0}));
}

TEST_F(TweenTest, DirectionsStylesAndDelay) {
  auto& tween = object->Add<TweenPosition>();
  tween.to = {1, 0, 0};
  tween.delay = 0.25f;
  Frames(2);
  EXPECT_EQ(X(), 0);
  Frames(3);
  EXPECT_NEAR(X(), 0.25f, 1e-4f) << "what the delay leaves of a frame counts";
  tween.PlayBackward();
  tween.delay = 0;
  Frames(2);
  EXPECT_NEAR(X(), 0.05f, 1e-4f);
  Frames(1);
  EXPECT_EQ(X(), 0);
  tween.style = TweenStyle::PingPong;
  tween.PlayForward();
  Frames(12);
  EXPECT_NEAR(X(), 0.8f, 1e-3f);
  tween.style = TweenStyle::Once;
  Frames(10);
  EXPECT_FALSE(tween.Enabled());

  object->SetActive(false);
  tween.ResetToBeginning();
  tween.PlayForward();
  Frames(3);
  object->SetActive(true);
  Frames(1);
  EXPECT_LT(X(), 0.2f) << "on a hidden object it waits";
}

TEST_F(TweenTest, TimeScaleHoldsOnlyThoseThatFollowIt) {
  Clock::SetTimeScale(0);
  TweenPosition& tween = TweenPosition::Begin(*object, 1, {1, 0, 0});
  Frames(3);
  EXPECT_NEAR(X(), 0.3f, 1e-4f);
  tween.ignoreTimeScale = false;
  Frames(3);
  EXPECT_NEAR(X(), 0.3f, 1e-4f);
}

TEST_F(TweenTest, AlphaFindsItsWidgetAndSaturates) {
  const Ref<Object> below = Object::Create("below", object);
  below->Add<Widget>().SetAlpha(0.5f);
  TweenAlpha::Begin(*object, 0, 2);
  EXPECT_EQ(below->Get<Widget>()->Alpha(), 1);
  TweenAlpha::Begin(*Object::Create("bare"), 0, 1).onFinished.Add([this] { ++ended; });
  EXPECT_TRUE(problems.empty());
}

TEST(TweenMethodTest, AllBeginAndEndWhereTheyShould) {
  World::Reset();
  const Ref<Object> object = Object::Create("object");
  auto& tween = object->Add<TweenPosition>();
  tween.to = {1, 0, 0};
  for (int32_t method = 0; method <= static_cast<int32_t>(TweenMethod::Curve); ++method) {
    tween.method = static_cast<TweenMethod>(method);
    tween.Sample(0, false);
    EXPECT_NEAR(object->LocalPosition().x, 0, 1e-5f) << method;
    tween.Sample(1, false);
    EXPECT_NEAR(object->LocalPosition().x, 1, 1e-5f) << method;
  }
  World::Reset();
}

}  // namespace
