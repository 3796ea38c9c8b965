#include "engine/drawing/Shader.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/Sprite.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/ui/kit/floating/FloatingAnimations.h"
#include "game/ui/kit/keyboard/TextEntryWrapper.h"
#include "game/ui/kit/tweens/ControlTweens.h"
#include "game/ui/kit/widgets/SpinnerV3.h"
#include "game/ui/kit/widgets/ToggleBitmapButton.h"
#include "game/ui/kit/widgets/UIButton.h"
#include "game/ui/kit/widgets/UICenterOnChild.h"
#include "game/ui/kit/widgets/UIGestureListener.h"
#include "game/ui/kit/widgets/UIGradientWidget.h"
#include "game/ui/kit/widgets/UIProgressBarAppend.h"
#include "tests/engine/toolkit/Fixtures.h"

namespace {

using Kind = InputEvent::Kind;
using SmallWidgetsTest = ToolkitTest;

TEST_F(SmallWidgetsTest, ATextEntryPublishesOnceOrRestoresTheLabel) {
  Label& label = *Show(R"({"components": [{"class": "Label", "text": "Old"}]})")->Get<Label>();
  std::vector<std::string> published;
  std::optional<TextEntryWrapper> entry;
  const auto publish = [&](const std::string& text) {
    published.push_back(text);
    entry->Close();
  };
  const auto type = [&](const std::string& text, Key last) {
    Input::Type(text);
    Frames(1);
    entry->Update();
    const std::string shown = label.Text();
    Input::Press(last);
    Frames(2);
    entry->Update();
    EXPECT_TRUE(entry->IsFinished());
    return shown;
  };
  entry.emplace(label, publish, true);
  EXPECT_EQ(type("New", Key::Escape), "New");
  EXPECT_EQ(label.Text(), "Old");
  entry.emplace(label, publish, false);
  EXPECT_EQ(type("er", Key::Enter), "Older");
  for (const auto& [typed, kept] : {std::pair("Ämilie", "Ämil"), {"ที่นี่", "ที่"}}) {
    entry.emplace(label, publish, true, 4);
    EXPECT_EQ(type(typed, Key::Enter), kept) << "it stops there, and does not cut later";
  }
  entry.reset();
  label.SetText("Older");
  {
    const TextEntryWrapper dropped(
        label, [&](const std::string& text) { published.push_back(text + "!"); }, false);
  }
  EXPECT_EQ(published, (std::vector<std::string>{"Older", "Ämil", "ที่", "Older!"}));

  KeyboardFactory::EditorKeyboard keys;
  keys.Open("", {});
  Input::Type("\bab\b\r");
  Frames(1);
  EXPECT_TRUE(keys.Done() && !keys.WasCanceled());
  EXPECT_EQ(keys.Text(), "a");
}

class Floater final : public Tracked, public IFloater {
 public:
  Ref<Label> FloatingLabel() const override { return label; }
  void OnAnimationEnd() override { ends.push_back(Clock::Time()); }
  Ref<Label> label;
  std::vector<double> ends;
};

TEST_F(SmallWidgetsTest, FloatingTextsTakeTheirWayAndEndOnce) {
  const struct {
    const char* way;
    float speed, seconds, endY, highest, largest, alpha;
  } cases[] = {{"Bounce", 2, 2.187f, -70, 20, 1.2f, 0},    {"FloatDown", 1.6f, 0.625f, -80, 0, 1, 0.4f},
               {"FloatUp", 1.6f, 0.625f, 50, 50, 1, 0.4f}, {"Pulse", 1.5f, 1.4f, 0, 0, 1.1f, 0},
               {"Pulse", 3, 0.7f, 0, 0, 1.1f, 0},          {"Shake", 1, 1.25f, 0.75f, 9, 1, 0}};
  for (const auto& expected : cases) {
    SCOPED_TRACE(expected.way);
    const Ref<Object> container =
        Show(R"({"components": ["Widget"], "children": [{"components": ["Label"]}]})");
    Floater floater;
    floater.label = container->GetInTree<Label>();
    const double start = Clock::Time();
    As<IFloater::Animation>(container->Add(std::string(expected.way) + "Animation"))
        ->Setup(&floater, *container, expected.speed);
    float highest = 0, largest = 0;
    while (floater.ends.empty() && Clock::Time() < start + 5) {
      Frames(1, 0.002f);
      highest = std::max(highest, container->LocalPosition().y);
      largest = std::max(largest, container->LocalScale().x);
    }
    const bool shakes = expected.way == std::string("Shake");  // it may end anywhere in its range
    EXPECT_NEAR(container->LocalPosition().y, expected.endY, shakes ? 0.76f : 0.01f);
    EXPECT_NEAR(highest, expected.highest, shakes ? 9.01f : 0.01f);
    EXPECT_NEAR(largest, expected.largest, 0.01f);
    EXPECT_NEAR(floater.label->Alpha(), expected.alpha, 0.03f);
    EXPECT_EQ(floater.label->Owner().LocalPosition().y < -60, shakes);
    Frames(30);
    ASSERT_EQ(floater.ends.size(), 1u);
    EXPECT_NEAR(floater.ends[0] - start, expected.seconds, 0.03);
  }
}

TEST_F(SmallWidgetsTest, AGradientStaysWithinItsRectangleAndTakesItsTint) {
  UIGradientWidget& widget = *Show(R"({"components": [{"class": "UIGradientWidget", "size": [400, 100]}]})")
                                  ->Get<UIGradientWidget>();
  Geometry geometry;
  widget.Fill(geometry);
  ASSERT_EQ(geometry.positions.size(), 88u);
  for (const Vec3& corner : geometry.positions)
    EXPECT_TRUE(std::abs(corner.x) < 200.01f && std::abs(corner.y) < 50.01f);
  EXPECT_EQ(geometry.positions[6], Vec3(200, -50, 0));
  EXPECT_EQ(geometry.positions[70], Vec3(-40, 50, 0)) << "where the left shade ends";
  EXPECT_EQ(geometry.colors[4], Color32(143, 121, 110, 63));
  widget.SetTint({0.5f, 1, 1, 0});
  geometry.Clear();
  widget.Fill(geometry);
  EXPECT_EQ(geometry.colors[0], Color32(25, 51, 51, 0));
  EXPECT_EQ(widget.UsedShader(), Shader::Find("Unlit/Opaque Colored"));
}

class CenteringTest : public ToolkitTest {
 protected:
  // Five pages side by side, each 200 wide. The first one is in the middle.
  void ShowPages(const std::string& components) {
    const Ref<Object> view = Show(R"({"components": [{"class": "BoxCollider", "size": [200, 200, 0]},
        {"class": "Panel", "clip": "Soft", "size": [200, 200]}, {"class": "ScrollView", "movement": "Horizontal"}],
        "children": [{"components": ["Grid", )" +
                                  components + "]}]}");
    centering = view->GetInTree<UICenterOnChild>();
    for (int i = 0; i < 5; ++i)
      Object::Create(std::to_string(i), &centering->Owner())->Add<Widget>().SetSize(200, 200);
    Frames(30);
  }
  // Drags the pages, rests, lets go, and returns the page that is then in the middle.
  std::string AfterDrag(float way) {
    Send(Kind::FingerDown, 0, 0);
    for (const float x : {way > 0 ? 9.0f : -9.0f, way}) {
      Frames(1);
      Send(Kind::MouseMove, x, 0);
    }
    Frames(3);
    Send(Kind::FingerUp, way, 0);
    Frames(30);
    EXPECT_TRUE(centering->FinishedRecenter());
    EXPECT_NEAR(centering->CenteredObject()->Carry(Vec3(0), *screen).x, 0, 0.5f);
    return centering->CenteredObject()->Name();
  }
  Ref<UICenterOnChild> centering;
};

TEST_F(CenteringTest, TheNearestItemComesToTheMiddleButNotInTheFrameOfTheWish) {
  ShowPages(R"("UICenterOnChild")");
  EXPECT_EQ(AfterDrag(-60), "0");
  EXPECT_EQ(AfterDrag(-340), "2");
  int decisions = 0;
  centering->onCenter = [&](Ref<Object>) { ++decisions; };
  centering->Recenter();
  EXPECT_EQ(decisions, 0);
  centering->CenterOn(centering->Owner().FindChild("4"));
  Frames(30);
  EXPECT_EQ(decisions, 1) << "the wish is void";
  EXPECT_NEAR(centering->Owner().FindChild("4")->Carry(Vec3(0), *screen).x, 0, 0.5f);
}

TEST_F(CenteringTest, AShortDragTurnsThePageAndARingHasNoEnd) {
  ShowPages(R"({"class": "UICenterOnChild", "nextPageThreshold": 40})");
  EXPECT_EQ(AfterDrag(60), "0");
  EXPECT_EQ(AfterDrag(-30), "0");
  EXPECT_EQ(AfterDrag(-60), "1");
  Object::Destroy(centering->Owner().Parent());

  ShowPages(
      R"({"class": "UICenterOnChild", "nextPageThreshold": 40}, {"class": "WrapContent", "itemSize": 200})");
  std::string seen;
  for (int i = 0; i < 6; ++i) seen += AfterDrag(60);
  EXPECT_EQ(seen, "432104");
}

TEST_F(SmallWidgetsTest, ABitmapToggleShowsOnePictureAtATime) {
  const Ref<Object> object = Show(R"({"components": ["BoxCollider", "Widget", {"class": "ToggleBitmapButton",
      "normalSpriteRef": "Normal:Sprite", "hoverSpriteRef": "Hover:Sprite", "activeSpriteRef": "Active:Sprite"}],
      "children": [{"name": "Normal", "components": ["Sprite"]}, {"name": "Hover", "components": ["Sprite"]},
                   {"name": "Active", "components": ["Sprite"]}]})");
  ToggleBitmapButton& toggle = *object->Get<ToggleBitmapButton>();
  toggle.isClickEnabled = false;  // this has no effect on it
  std::string seen;
  toggle.onClick.Add([&] { seen += "! "; });
  const auto look = [&] {
    for (const Ref<Sprite>& sprite : object->GetAllInTree<Sprite>()) seen += sprite->Owner().Name() + " ";
  };
  for (const bool over : {true, false}) toggle.OnHover(over), look();
  toggle.OnClick(), toggle.OnHover(true), look();
  toggle.OnClick(), look();
  EXPECT_EQ(seen, "Hover Normal ! Active ! Normal ");
}

TEST_F(SmallWidgetsTest, FingersDragPinchAndTurn) {
  const UIGestureListener& gestures =
      *Show(R"({"components": ["BoxCollider", {"class": "UIGestureListener", "size": [800, 600]}]})")
           ->Get<UIGestureListener>();
  const auto step = [](Kind kind, float x, float y, int32_t finger) {
    Send(kind, x, y, finger);
    Frames(1);
  };
  step(Kind::FingerDown, 0, 0, 1);
  step(Kind::FingerMove, -50, 0, 1);
  EXPECT_TRUE(gestures.Active);
  EXPECT_EQ(gestures.Drag, Vec2(-50, 0));
  step(Kind::FingerDown, 100, 30, 2);
  step(Kind::FingerMove, 140, 0, 2);
  EXPECT_EQ(std::tuple(gestures.Drag, gestures.Pinch, gestures.Rotate), std::tuple(Vec2(0), 40, 30));
  step(Kind::FingerDown, 0, 100, 3);
  step(Kind::FingerMove, 180, 0, 2);
  EXPECT_EQ(gestures.Pinch, 0);
}

TEST_F(SmallWidgetsTest, ASpinnersDotsStandInARingAndTakeTurnsWithTheColors) {
  const Ref<Object> spinner =
      Show(R"({"components": [{"class": "SpinnerV3", "dotTemplate": "Dot:Sprite", "numDots": 4,
      "Colors": ["#FF0000", "#00FF00", "#0000FF"]}], "children": [{"name": "Dot", "components": ["Sprite", "SpinnerDot"]}]})");
  ASSERT_EQ(spinner->ChildCount(), 4);
  EXPECT_NEAR(spinner->Child(1).LocalPosition().x, 48, 0.01f);
  Frames(5, 0.05f);
  EXPECT_NEAR(spinner->Child(0).LocalScale().x, 0.5f, 0.01f);
  EXPECT_EQ(spinner->Child(3).LocalScale().x, 0);
  Frames(15, 0.05f);
  for (const Color& color : {Color{0, 1, 0, 1}, Color{0, 0, 1, 1}, Color{1, 0, 0, 1}}) {
    EXPECT_EQ(spinner->Child(0).Get<Sprite>()->Tint(), color);
    Frames(40, 0.05f);
  }
}

TEST_F(SmallWidgetsTest, BarsListsAndRotationsAreTweened) {
  const Ref<Object> object = Show(R"({"components": [{"class": "UIProgressBarAppend", "value": 0.2},
      {"class": "Panel", "size": [100, 100]}, "ScrollView"]})");
  UIProgressBarAppend& bar = *object->Get<UIProgressBarAppend>();
  TweenProgressBar::Begin(bar, 0.4f, 1);
  TweenHorizontalScrollView::Begin(*object->Get<ScrollView>(), 0.4f, {80, 0, 0});
  TweenRotationQuaternion::Begin(*object, 0.4f, FromEuler({0, 0, 300}));
  Frames(2);
  EXPECT_NEAR(bar.Value(), 0.6f, 0.001f);
  EXPECT_NEAR(object->LocalPosition().x, 40, 0.01f);
  EXPECT_NEAR(object->Right().y, -0.5f, 0.001f) << "the short way";

  bar.SetNumberOfSteps(5);
  for (const auto& [stored, read] : {std::pair(0.625f, 0.5f), {0.875f, 1}, {7, 1}}) {
    bar.SetPreValue(stored);
    EXPECT_EQ(bar.PreValue(), read);
  }
}

TEST_F(SmallWidgetsTest, ADoubleClickPaysNothingThatTheFirstHalfHasBrought) {
  const Ref<Object> way = Layout::Show("Prefabs/Pieces/ButtonGo", screen),
                    price = Layout::Show("Prefabs/Pieces/CurrencyButton", screen);
  int32_t paid = 0;
  way->Get<UIButton>()->onClick.Add([&] {
    way->SetActive(false);
    price->SetActive(true);
  });
  price->Get<UIButton>()->onClick.Add([&] { ++paid; });
  for (const Ref<Object>& button : {way, price}) button->ResetLocalPlace();
  price->SetActive(false);
  Frames(1);
  Tap(0, 0);
  Tap(0, 0);
  EXPECT_TRUE(price->Active());
  EXPECT_EQ(paid, 0);
  World::Frame(0.5f);
  for (int i = 0; i < 2; ++i) Tap(0, 0);
  EXPECT_EQ(paid, 2) << "who clicks the price twice means it";
}

TEST_F(SmallWidgetsTest, ACopyLiesAboveItsParentAndATreeIsSwitchedOffBelowItsRoot) {
  const Ref<Object> host = Show(R"({"components": [{"class": "Widget", "depth": 10}]})");
  const std::unique_ptr<Object> prefab =
      Layout::Read(Json::Parser::Parse(R"({"position": [5, 5, 0], "components": [
      "BoxCollider", {"class": "Sprite", "depth": 1}], "children": [{"name": "Text", "components": ["Label"]}]})"),
                   "Item");
  const Ref<Sprite> sprite =
      FrameworkUIHelpers::InstantiateUIPrefab<Sprite>(*prefab, host->Get<Widget>(), false);
  EXPECT_EQ(sprite->Depth(), 11);
  EXPECT_EQ(sprite->Owner().LocalPosition(), Vec3(0));
  FrameworkUIHelpers::SetText(host, "Item(Clone)/Text", "Here");
  FrameworkUIHelpers::SetSprite(host, "Item(Clone)/Text", "none there");
  EXPECT_EQ(host->GetInTree<Label>()->Text(), "Here");

  FrameworkUIHelpers::SetUIEnabledOnChildrenUnderRootObject(*host, false, true);
  EXPECT_TRUE(sprite->Enabled() && !sprite->Owner().Get("BoxCollider")->Enabled());
  FrameworkUIHelpers::SetUIEnabledOnChildrenUnderRootObject(*host, false, false);
  EXPECT_TRUE(host->Get<Widget>()->Enabled() && !host->GetInTree<Label>()->Enabled());

  EXPECT_FALSE(FrameworkUIHelpers::InstantiateUIPrefab<Sprite>(*prefab, host->Get<Widget>(), true))
      << "a panel took its place";
  EXPECT_TRUE(host->Child(1).Get<Panel>());
  EXPECT_EQ(problems, std::vector<std::string>());
}

}  // namespace
