#include "engine/physics/BoxCollider.h"
#include "engine/toolkit/Button.h"
#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/ScrollView.h"
#include "engine/toolkit/UIRoot.h"
#include "tests/engine/toolkit/Fixtures.h"

namespace {

class AreaTest : public ToolkitTest {
 protected:
  static Ref<Widget> WidgetAt(const Ref<Object>& root, const std::string& path) {
    return root->FindChild(path)->Get<Widget>();
  }
  Ref<Object> AddWidget(const Ref<Object>& parent, const std::string& name, int32_t width, int32_t height) {
    const Ref<Object> object = Object::Create(name, parent);
    object->Add<Widget>().SetSize(width, height);
    return object;
  }
};

TEST_F(AreaTest, AnchorsFollowTheirTargets) {
  const Ref<Object> shown = Show(R"({"components": [{"class": "Widget", "size": [400, 200]}], "children": [
      {"name": "Fill", "components": [{"class": "Widget", "anchors": 10}]},
      {"name": "Title", "components": [{"class": "Widget", "size": [50, 20], "pivot": "Top", "anchors": {"left": 20, "top": -5}}]},
      {"name": "Under", "components": [{"class": "Widget", "size": [10, 10], "anchors":
        {"to": "Title", "left": 0, "right": 0, "top": {"at": 0, "offset": -4}}}]}]})");
  Frames(1);
  const Ref<Widget> fill = WidgetAt(shown, "Fill"), title = WidgetAt(shown, "Title"),
                    under = WidgetAt(shown, "Under");
  EXPECT_EQ(fill->Width(), 380);
  EXPECT_EQ(fill->Height(), 180);
  EXPECT_EQ(title->Owner().LocalPosition(), Vec3(-155, 95, 0)) << "one edge moves it, its size stays";
  EXPECT_EQ(under->Width(), 50);
  EXPECT_EQ(under->Owner().LocalPosition(), Vec3(-155, 66, 0));

  shown->Get<Widget>()->SetSize(600, 200);
  title->SetHeight(40);
  Frames(1);
  EXPECT_EQ(fill->Width(), 580);
  EXPECT_EQ(under->Owner().LocalPosition(), Vec3(-255, 46, 0));

  title->anchors.left.offset = 100;
  title->UpdateAnchors();
  EXPECT_EQ(title->Owner().LocalPosition().x, -175);
  under->SetAnchors(nullptr);
  EXPECT_FALSE(under->IsAnchored());
  shown->SetLocalScale(Vec3(0));
  Frames(1);
  EXPECT_EQ(fill->Width(), 580) << "a screen that grows from nothing keeps its sizes";
}

TEST_F(AreaTest, ScreensFillEveryShapeOfScreen) {
  const Ref<Object> shown = Show(R"({"components": ["Panel"], "children": [
      {"name": "Back", "components": [{"class": "Widget", "anchors": 0}]},
      {"name": "Picture", "components": [{"class": "Widget", "size": [200, 100], "aspect": 2, "anchors": 0}]}]})");
  Frames(1);
  EXPECT_EQ(WidgetAt(shown, "Back")->Width(), 1280);
  EXPECT_EQ(WidgetAt(shown, "Picture")->Width(), 1440) << "it covers the screen in its own shape";
  Graphics::SetSize(2400, 1080);
  Frames(2);
  EXPECT_EQ(WidgetAt(shown, "Back")->Width(), 1600);
  EXPECT_EQ(WidgetAt(shown, "Back")->Height(), 720);
  EXPECT_EQ(WidgetAt(shown, "Picture")->Height(), 800);
  EXPECT_NEAR(UIRoot::PixelSize(), 2 / 3.0f, 1e-4f);
}

TEST_F(AreaTest, GridsAndTablesSkipWhatIsHiddenOrGone) {
  const Ref<Object> holder = Object::Create("holder", screen);
  auto& grid = holder->Add<Grid>();
  grid.cellWidth = 50;
  grid.cellHeight = 30;
  grid.maxPerLine = 2;
  std::vector<Ref<Object>> cells;
  for (const char* name : {"c", "a", "d", "b"}) cells.push_back(AddWidget(holder, name, 40, 20));
  cells[2]->SetActive(false);
  Object::Destroy(cells[0]);
  grid.Reposition();
  EXPECT_EQ(cells[1]->LocalPosition(), Vec3(0));
  EXPECT_EQ(cells[3]->LocalPosition(), Vec3(50, 0, 0));
  cells[2]->SetActive(true);
  grid.order = ChildOrder::Alphabetic;
  grid.Reposition();
  EXPECT_EQ(cells[2]->LocalPosition(), Vec3(0, -30, 0));

  const Ref<Object> list = Object::Create("list", screen);
  auto& table = list->Add<Table>();
  table.padding = {0, 2};
  const Ref<Object> text = Object::Create("text", list), after = AddWidget(list, "after", 60, 20);
  const Ref<Object> back = AddWidget(text, "back", 100, 300);
  auto& label = Object::Create("Label", text)->Add<Label>();
  label.SetRawPivot(PivotPoint::Top);
  label.SetOverflow(TextOverflow::ResizeHeight);
  label.SetFontSize(20);
  back->Get<Widget>()->SetAnchors(&label.Owner());
  label.SetText("one\ntwo\nthree");
  table.Reposition();
  EXPECT_EQ(after->LocalPosition(), Vec3(30, -(75 + 4 + 2 + 10), 0))
      << "a text counts in the call that sets it";
  table.before = [](const Object& a, const Object& b) { return a.Name() < b.Name(); };
  table.order = ChildOrder::Custom;
  table.Reposition();
  EXPECT_EQ(after->LocalPosition(), Vec3(30, -12, 0));
}

class ScrollTest : public AreaTest {
 protected:
  ScrollTest() {
    const Ref<Object> object = Show(R"({"components": [
        {"class": "BoxCollider", "size": [200, 200, 0]}, {"class": "Panel", "clip": "Soft", "size": [200, 200]},
        "ScrollView"], "children": [{"name": "Rows", "components": [
          {"class": "Grid", "arrangement": "Vertical", "cellHeight": 100, "pivot": "Top"}]}]})");
    view = object->Get<ScrollView>();
    for (int i = 0; i < 5; ++i)
      rows.push_back(AddWidget(object->FindChild("Rows"), std::to_string(i), 100, 100));
    Frames(1);
  }
  // The distance from the panel's upper edge to that of a row.
  float Top(size_t row) const {
    const Vec3 top = rows[row]->Carry({0, 50, 0}, view->Owner());
    const Rect panel = view->UsedPanel()->LocalRect();
    return panel.y + panel.h - top.y;
  }
  void Move(float fromY, float toY, int steps) {
    Send(InputEvent::Kind::FingerDown, 0, fromY);
    Frames(1, 1 / 60.0f);
    for (int i = 1; i <= steps; ++i) {
      Send(InputEvent::Kind::MouseMove, 0,
           fromY + (toY - fromY) * static_cast<float>(i) / static_cast<float>(steps));
      Frames(1, 1 / 60.0f);
    }
  }
  Ref<ScrollView> view;
  std::vector<Ref<Object>> rows;
};

TEST_F(ScrollTest, BeginsAtTheBeginningAndStaysWithinItsContent) {
  EXPECT_NEAR(Top(0), 0, 0.01f);
  EXPECT_TRUE(view->ShouldMoveVertically());
  EXPECT_FALSE(view->ShouldMoveHorizontally());
  view->UsedPanel()->SetRegion({0, 0}, {200, 160});
  Frames(1);
  EXPECT_NEAR(Top(0), 0, 0.01f) << "the panel has shrunk from both sides";
  view->UsedPanel()->SetRegion({0, 0}, {200, 200});
  Frames(1);
  view->SetDragAmount(0, 1, true);
  EXPECT_NEAR(Top(4), 100, 0.01f);
  view->MoveRelative({0, 70, 0});
  EXPECT_NEAR(Top(4), 30, 0.01f);
  view->RestrictWithinBounds(true);
  EXPECT_NEAR(Top(4), 100, 0.01f);
  for (size_t i = 1; i < 5; ++i) Object::Destroy(rows[i]);
  EXPECT_FALSE(view->ShouldMoveVertically());
  view->ShowStart();
  EXPECT_NEAR(Top(0), 0, 0.01f);
}

TEST_F(ScrollTest, FollowsTheFingerThenCoastsAndComesToRest) {
  int started = 0, finished = 0, stopped = 0;
  view->onDragStarted.Add([&] { ++started; });
  view->onDragFinished.Add([&] { ++finished; });
  view->onStoppedMoving.Add([&] { ++stopped; });
  Move(0, 60, 10);
  const float dragged = Top(0);
  EXPECT_NEAR(dragged, -48, 1) << "all but what it took to see the drag";
  Send(InputEvent::Kind::FingerUp, 0, 60);
  Frames(5, 1 / 60.0f);
  EXPECT_LT(Top(0), dragged - 5);
  Frames(200, 1 / 60.0f);
  EXPECT_GE(Top(0), -300);
  EXPECT_EQ(std::vector({started, finished, stopped}), std::vector({1, 1, 1}));

  view->ShowStart();
  Move(60, -60, 10);
  EXPECT_GT(Top(0), 10) << "gives way beyond the end";
  EXPECT_LT(Top(0), 80);
  Send(InputEvent::Kind::FingerUp, 0, -60);
  Frames(200, 1 / 60.0f);
  EXPECT_NEAR(Top(0), 0, 0.3f) << "and comes back";

  Move(60, -60, 10);
  view->Owner().SetActive(false);
  Send(InputEvent::Kind::FingerUp, 0, -60);
  Frames(2, 1 / 60.0f);
  view->Owner().SetActive(true);
  Frames(200, 1 / 60.0f);
  EXPECT_NEAR(Top(0), 0, 0.3f) << "also when it was hidden under the finger";
}

TEST_F(ScrollTest, WhateverIsTouchedInItMovesItAndIsNotClicked) {
  int clicks = 0;
  for (const Ref<Object>& row : rows) {
    row->SetLayer(Layers::UI);
    row->Add<BoxCollider>().size = {100, 100, 0};
    row->Add<Button>().onClick.Add([&] { ++clicks; });
  }
  const auto letGo = [&](float y, int32_t finger = Finger::Mouse) {
    Send(InputEvent::Kind::FingerUp, 0, y, finger);
    Frames(1, 1 / 60.0f);
  };
  Move(50, 56, 2);
  letGo(56);
  EXPECT_EQ(clicks, 1) << "a hand may slip";
  Move(50, 80, 5);
  EXPECT_NEAR(Top(0), -18, 1);
  Object::Destroy(rows[0]);  // as happens when somebody writes in a chat
  Send(InputEvent::Kind::MouseMove, 0, 90);
  Frames(1, 1 / 60.0f);
  EXPECT_NEAR(Top(1), 100 - 28, 1) << "it stays in the hand";
  letGo(90);
  EXPECT_EQ(clicks, 1);

  view->ShowStart();
  rows[1]->Add<ScrollView>();  // a nested list with nothing to scroll
  Send(InputEvent::Kind::MouseMove, 0, 50);
  Input::Add({.kind = InputEvent::Kind::Wheel, .amount = -1});
  Frames(5, 1 / 60.0f);
  EXPECT_LT(Top(1), -5);
}

TEST_F(ScrollTest, ASwipeCountsThoughTheMachineSeesItInOneFrame) {
  Send(InputEvent::Kind::FingerDown, 0, -80);
  for (const float y : {-40.0f, 0.0f, 40.0f}) Send(InputEvent::Kind::MouseMove, 0, y);
  Send(InputEvent::Kind::FingerUp, 0, 40);
  Frames(2, 0.2f);
  EXPECT_LT(Top(0), -100);
}

TEST_F(ScrollTest, OfSeveralFingersTheLastOneLeads) {
  const auto move = [&](int32_t finger, float from, float to) {
    for (int i = 1; i <= 4; ++i) {
      Send(InputEvent::Kind::FingerMove, 0, from + (to - from) * static_cast<float>(i) / 4, finger);
      Frames(1, 1 / 60.0f);
    }
  };
  const auto touch = [&](InputEvent::Kind kind, int32_t finger, float y) {
    Send(kind, 0, y, finger);
    Frames(1, 1 / 60.0f);
  };
  touch(InputEvent::Kind::FingerDown, 5, -80);
  move(5, -80, 0);
  EXPECT_NEAR(Top(0), -64, 1);
  touch(InputEvent::Kind::FingerDown, 6, -80);
  move(6, -80, 0);
  EXPECT_NEAR(Top(0), -128, 1);
  move(5, 0, 40);
  touch(InputEvent::Kind::FingerUp, 5, 40);
  EXPECT_NEAR(Top(0), -128, 1);
  move(6, 0, 40);
  EXPECT_NEAR(Top(0), -168, 1);
}

TEST_F(ScrollTest, WorksUnderAFlatScale) {
  view->Owner().Parent();
  const Ref<Object> flat = Object::Create("flat", screen);
  flat->SetLocalScale({2, 2, 0});
  view->Owner().SetParent(flat, false);
  Move(0, 60, 10);
  EXPECT_NEAR(Top(0), -24, 1);
}

}  // namespace
