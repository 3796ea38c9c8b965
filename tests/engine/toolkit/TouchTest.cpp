#include "engine/toolkit/Touch.h"

#include "engine/base/Clock.h"
#include "engine/physics/BoxCollider.h"
#include "tests/engine/toolkit/Fixtures.h"

namespace {

std::vector<std::string> told;

// Records the messages that its object receives.
class Hearer : public Component {
 public:
  static void Describe(Type<Hearer>& type) {
    type.Base<Component>();
    type.Operation("OnHover", &Hearer::OnHover);
    type.Operation("OnPress", &Hearer::OnPress);
    type.Operation("OnClick", &Hearer::OnClick);
    type.Operation("OnSelect", &Hearer::OnSelect);
    type.Operation("OnDragStart", &Hearer::OnDragStart);
    type.Operation("OnDrag", &Hearer::OnDrag);
    type.Operation("OnDragEnd", &Hearer::OnDragEnd);
    type.Operation("OnDragOut", &Hearer::OnDragOut);
    type.Operation("OnDrop", &Hearer::OnDrop);
    type.Operation("OnScroll", &Hearer::OnScroll);
  }
  void OnHover(bool over) { Tell(over ? "hover" : "leave"); }
  void OnPress(bool down) { Tell(down ? "press" : "release"); }
  void OnClick() { Tell("click"); }
  void OnSelect(bool selected) { Tell(selected ? "select" : "deselect"); }
  void OnDragStart() { Tell("dragstart"); }
  void OnDrag(Vec2 way) { Tell("drag " + std::to_string(static_cast<int>(way.x))); }
  void OnDragEnd() { Tell("dragend"); }
  void OnDragOut(Ref<Object>) { Tell("out"); }
  void OnDrop(Ref<Object> dropped) { Tell("drop of " + dropped->Name()); }
  void OnScroll(float amount) { Tell("scroll " + std::to_string(static_cast<int>(amount))); }

 private:
  void Tell(const std::string& what) {
    told.push_back(Owner().Name() + " " + std::to_string(Clock::FrameNumber() - first) + " " + what);
  }

 public:
  static inline int64_t first = 0;
};
const Json::Registered<Hearer> registered;

using Lines = std::vector<std::string>;

class TouchTest : public ToolkitTest {
 protected:
  TouchTest() {
    Told();
    Hearer::first = Clock::FrameNumber() + 1;
  }
  Ref<Object> Spot(const std::string& name, float x, int32_t depth = 0, const Ref<Object>& parent = nullptr) {
    const Ref<Object> object = Object::Create(name, parent ? parent : screen);
    object->SetLayer(Layers::UI);
    object->SetLocalPosition({x, 0, 0});
    object->Add<Widget>().SetDepth(depth);
    object->Add<BoxCollider>().size = {100, 100, 0};
    object->Add<Hearer>();
    return object;
  }
  static Lines Told() { return std::exchange(told, {}); }
  using Kind = InputEvent::Kind;
};

TEST_F(TouchTest, ATapReleasesAndClicksInOneFrame) {
  Spot("a", 0)->Get<Hearer>()->SetEnabled(false);
  Frames(1);
  Input::Tap(Pixel(10, 10));
  Send(Kind::MouseMove, 300, 0);  // the mouse is already moving on
  Frames(3);
  EXPECT_EQ(Told(), Lines({"a 1 press", "a 2 release", "a 2 select", "a 2 click", "a 2 hover", "a 3 leave"}));
  Input::Tap(Pixel(300, 0));
  Frames(1);
  EXPECT_EQ(Told(), Lines({"a 4 deselect"}));
}

TEST_F(TouchTest, ADragClicksNothingAndTheReleaseGoesToWhatWasPressed) {
  Spot("a", 0);
  Spot("b", 200);
  Frames(1);
  Send(Kind::FingerDown, 0, 0, 5);
  Frames(1);
  Send(Kind::FingerMove, 10, 0, 5);  // too short to count as a drag
  Frames(1);
  Send(Kind::FingerMove, 210, 0, 5);
  Frames(1);
  Send(Kind::FingerUp, 210, 0, 5);
  Frames(1);
  EXPECT_EQ(Told(), Lines({"a 1 press", "a 3 out", "a 3 dragstart", "a 3 drag 200", "a 4 dragend",
                           "a 4 release", "b 4 drop of a"}));
}

TEST_F(TouchTest, AMouseThatLeavesTheWindowHoldsOnToWhatItHas) {
  Spot("a", 0);
  Frames(1);
  Send(Kind::FingerDown, 0, 0);
  Input::Add({.kind = Kind::MouseMove, .position = Vec2(-1)});
  Frames(3);
  Send(Kind::FingerUp, 0, 0);
  Input::Add({.kind = Kind::MouseMove, .position = Vec2(-1)});
  Frames(2);
  EXPECT_EQ(Told(), Lines({"a 1 press", "a 4 release", "a 4 select", "a 4 click", "a 4 hover", "a 5 leave"}));
  Send(Kind::FingerDown, 0, 0);
  Frames(1);
  Input::Add({.kind = Kind::FingerUp, .id = Finger::Mouse, .position = Vec2(-1)});
  Frames(1);
  EXPECT_EQ(Told(), Lines({"a 6 press", "a 7 out", "a 7 release"}));
}

TEST_F(TouchTest, ARunningPressCanBeHandedOver) {
  Spot("a", 0);
  const Ref<Object> other = Spot("b", 200);
  Frames(1);
  Send(Kind::FingerDown, 0, 0);
  Frames(1);
  Touch& touch = Touch::Now();
  touch.pressed = touch.dragged = touch.last = touch.current = other;
  Send(Kind::FingerUp, 0, 0);
  Frames(1);
  EXPECT_EQ(Told(), Lines({"a 1 press", "b 2 out", "b 2 release", "a 2 hover"}));
}

TEST_F(TouchTest, TheHighestEnabledVisibleColliderCounts) {
  const Ref<Object> high = Spot("high", 0, 5), low = Spot("low", 0, 1);
  const Ref<Object> panel = Object::Create("panel", screen);
  panel->Add<Panel>().SetDepth(10);
  const Ref<Object> top = Spot("top", 0, 0, panel);
  Frames(1);
  const auto met = [&] { return UICamera::Main()->Meet(Pixel(0, 0)).object->Name(); };
  EXPECT_EQ(met(), "top");
  panel->Get<Panel>()->SetAlpha(0);
  EXPECT_EQ(met(), "high") << "what nobody sees takes no touches";
  panel->Get<Panel>()->SetAlpha(1);
  panel->Get<Panel>()->SetClip(Clipping::Soft);
  panel->Get<Panel>()->SetRegion({200, 0}, {50, 50});
  EXPECT_EQ(met(), "high") << "nor does what is clipped away";
  high->Get<BoxCollider>()->SetEnabled(false);
  EXPECT_EQ(met(), "low");
  low->SetLocalScale({0.5f, 0.5f, 0});
  EXPECT_EQ(met(), "low");
  EXPECT_FALSE(UICamera::Main()->Meet(Pixel(30, 0)).object);
}

TEST_F(TouchTest, WorldCamerasAnswerWhereNoWidgetLiesAndThenWhoeverFallsThrough) {
  const Ref<Object> eye = Object::Create("eye");
  eye->Add<Camera>().eventMask = Layers::Mask(Layers::Default);
  eye->Add<UICamera>().meets = TouchKind::World;
  eye->Add<Hearer>();
  const Ref<Object> rock = Object::Create("rock");
  rock->SetPosition({0, 0, 10});
  rock->Add<BoxCollider>().size = Vec3(1);
  rock->Add<Hearer>();
  Spot("button", 200);
  Touch::SetFallThrough(eye);
  Frames(1);
  for (const float x : {0.0f, 200.0f, 400.0f}) {
    Input::Tap(Pixel(x, 0));
    Frames(2);
  }
  Lines clicks = Told();
  std::erase_if(clicks, [](const std::string& line) { return !line.ends_with("click"); });
  EXPECT_EQ(clicks, Lines({"rock 2 click", "button 4 click", "eye 6 click"}));
}

}  // namespace
