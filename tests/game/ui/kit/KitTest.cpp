#include "engine/device/Culture.h"
#include "engine/toolkit/TweenWait.h"
#include "engine/toolkit/Tweens.h"
#include "game/ui/kit/highlights/UIHighlightWidget.h"
#include "game/ui/kit/tweens/Ease.h"
#include "game/ui/kit/tweens/TweenQueue.h"
#include "game/ui/kit/tweens/TweenValue.h"
#include "game/ui/kit/widgets/HoldButtonElement.h"
#include "game/ui/kit/widgets/UISpriteReplicator.h"
#include "tests/engine/Fixtures.h"

namespace {

class KitTest : public WorldTest {
 protected:
  Object& object = *Object::Create();
};

TEST_F(KitTest, AQueueWaitsForNothingThatHasEnded) {
  std::string order;
  TweenQueue queue;
  queue.Add([&]() -> Ref<Tween> {
    order += "a";
    return &TweenWait::Begin(object, 0);
  });
  queue.Add([&]() -> Ref<Tween> {
    order += "b";
    return &TweenWait::Begin(object, 0.25f);
  });
  queue.Add([&]() -> Ref<Tween> {
    order += "c";
    return nullptr;
  });
  queue.Add([&]() -> Ref<Tween> {
    order += "never";
    return nullptr;
  });
  Component& runner = object.Add<HoldButtonElement>();
  EXPECT_TRUE(queue.Run(runner, [&] { order += " end"; }));
  EXPECT_FALSE(queue.Run(runner)) << "it runs already";
  Frames(1);
  EXPECT_EQ(order, "ab");
  Frames(4);
  EXPECT_EQ(order, "abc end");
  EXPECT_FALSE(queue.IsRunning());
}

TEST_F(KitTest, ANumberCountsInStepsAndEndsWhereItShould) {
  Label& label = object.Add<Label>();
  TweenValue& tween = TweenValue::Begin(object, 1, 0, 1003);
  tween.increment = 10;
  tween.suffix = " gold";
  Frames(3);
  EXPECT_NE(label.Text(), "");
  Frames(9);
  EXPECT_EQ(label.Text(), Culture::Format(1003) + " gold");
  TweenValue::Begin(object, 0, 3, 3);
  TweenValue::Begin(object, 0, 4);
  EXPECT_EQ(label.Text(), "4 gold") << "however small both are";
  EXPECT_EQ(TweenValue::Begin(*Object::Create(), 1, 5).from, -1);
}

TEST_F(KitTest, EasingBeginsAndEndsAtItsValues) {
  EXPECT_DOUBLE_EQ(Quad::EaseOut(0, 3, 4, 2), 3);
  EXPECT_DOUBLE_EQ(Quad::EaseOut(2, 3, 4, 2), 7);
  EXPECT_DOUBLE_EQ(Quad::EaseInOut(1, 0, 1, 2), 0.5);
  EXPECT_DOUBLE_EQ(Bounce::EaseOut(2, 0, 1, 2), 1);
  EXPECT_DOUBLE_EQ(Bounce::EaseOut(1 / 2.75, 0, 1, 1), 1) << "the first touch of the ground";
  EXPECT_DOUBLE_EQ(Bounce::EaseInOut(1, 0, 1, 2), 0.5);
}

TEST_F(KitTest, AHoldIsNoTap) {
  std::string heard;
  HoldButtonElement& button = object.Add<HoldButtonElement>();
  const auto say = [&](const char* what) { return [&heard, what] { heard += what; }; };
  button.RegisterHoldCallback(0.25f, say("hold "), say("released "), say("tap "));
  const auto lift = [&] {
    button.OnPress(false);
    button.OnClick();
  };
  Frames(1);
  button.OnPress(true);
  Frames(1);
  lift();
  EXPECT_EQ(std::exchange(heard, ""), "released tap ");

  Frames(1);
  button.OnPress(true);
  Frames(2);
  button.OnDrag({1, 0});
  Frames(2);
  EXPECT_EQ(heard, "") << "movement begins the count anew";
  Frames(2);
  lift();
  EXPECT_EQ(heard, "hold released ");
}

TEST_F(KitTest, AHoleInTheDark) {
  UIHighlightWidget& widget = object.Add<UIHighlightWidget>();
  widget.SetSize(100, 60);
  const std::pair<UIHighlightStyle, size_t> cases[] = {
      {UIHighlightStyle::Oval, 264}, {UIHighlightStyle::Circle, 264}, {UIHighlightStyle::Square, 64}};
  for (const auto& [style, vertices] : cases) {
    Geometry geometry;
    widget.highlightStyle = style;
    widget.Fill(geometry);
    EXPECT_EQ(geometry.positions.size(), vertices);
    for (const Vec3& position : geometry.positions) {
      const bool inHole = std::abs(position.x) < 25 && std::abs(position.y) < 5;
      EXPECT_FALSE(inHole);
    }
  }
}

TEST_F(KitTest, AReplicatorPassesOnWhatItIsToldTo) {
  UISpriteReplicator& replicator = object.Add<UISpriteReplicator>();
  const Ref<Sprite> copy = &Object::Create()->Add<Sprite>();
  replicator.SpriteReplicated = {copy, nullptr};
  replicator.ReplicateAlpha = true;
  replicator.SetAlpha(0.5f);
  replicator.SetFillAmount(0.25f);
  EXPECT_EQ(copy->Alpha(), 0.5f);
  EXPECT_EQ(copy->FillAmount(), 1);
}

}  // namespace
