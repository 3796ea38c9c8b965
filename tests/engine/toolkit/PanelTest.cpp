#include "engine/drawing/WidgetBatch.h"
#include "engine/toolkit/Panel.h"

#include "engine/toolkit/Label.h"
#include "engine/toolkit/TextureWidget.h"
#include "tests/engine/toolkit/Fixtures.h"

namespace {

class PanelTest : public ToolkitTest {
 protected:
  PanelTest() {
    Graphics::Settings settings;
    settings.samples = 0;
    opened = Graphics::Open(settings);
    Graphics::SetSize(1280, 720);
    screen->Get<Camera>()->clear = CameraClear::Color;
    screen->Get<Camera>()->background = {0, 0, 0, 1};
  }
  void SetUp() override { ASSERT_TRUE(opened); }

  // A square of one color, 40 units wide.
  Ref<TextureWidget> Square(const Ref<Object>& parent, float x, float y, Color color, int32_t depth = 0) {
    const Ref<Object> object = Object::Create("Square", parent);
    object->SetLayer(Layers::UI);
    object->SetLocalPosition({x, y, 0});
    auto& square = object->Add<TextureWidget>();
    square.SetMainTexture(Texture::Plain("white"));
    square.SetSize(40, 40);
    square.SetTint(color);
    square.SetDepth(depth);
    return &square;
  }
  Ref<Object> MakePanel(int32_t depth) {
    const Ref<Object> object = Object::Create("Panel", screen);
    object->SetLayer(Layers::UI);
    object->Add<Panel>().SetDepth(depth);
    return object;
  }
  static std::string At(float x, float y) {
    return Graphics::Read(0, 0, 0, 1280, 720)
        .At(static_cast<int32_t>(640 + x), static_cast<int32_t>(360 + y))
        .Text();
  }

  bool opened = false;
};

constexpr Color red{1, 0, 0, 1}, green{0, 1, 0, 1}, blue{0, 0, 1, 1};

TEST_F(PanelTest, DepthThenTreeDecideWhatLiesOnTop) {
  const Ref<Object> low = MakePanel(1), high = MakePanel(2);
  const Ref<TextureWidget> first = Square(high, 0, 0, red);
  Square(high, 10, 0, green);
  Square(low, 20, 0, blue, 1000);  // a widget's depth counts only within its panel
  Frames(1);
  EXPECT_EQ(At(0, 0), green.Text()) << "later in the tree is nearer";
  EXPECT_EQ(At(25, 0), green.Text());
  EXPECT_EQ(At(35, 0), blue.Text());

  first->SetDepth(1);
  Frames(1);
  EXPECT_EQ(At(0, 0), red.Text());
  low->Get<Panel>()->SetDepth(3);
  Frames(1);
  EXPECT_EQ(At(10, 0), blue.Text());
  EXPECT_TRUE(problems.empty());
}

TEST_F(PanelTest, OnlyWhatChangesIsFilledAgain) {
  const Ref<Object> panel = MakePanel(0);
  Texture other(Image(1, 1, {1, 1, 1, 1}));
  Ref<TextureWidget> moving, still;
  for (int i = 0; i < 10; ++i) {
    const Ref<TextureWidget> square = Square(panel, static_cast<float>(i) * 50 - 250, 0, red);
    if (i % 2) square->SetMainTexture(&other);
    (i % 2 ? moving : still) = square;
  }
  Frames(1);
  EXPECT_EQ(panel->Get<Panel>()->BatchCount(), 2) << "widgets that do not touch share draw calls";
  const int64_t before = Panel::BatchesFilled();
  Frames(3);
  EXPECT_EQ(Panel::BatchesFilled(), before);
  moving->SetTint(green);
  moving->Owner().SetLocalPosition({300, 20, 0});
  Frames(1);
  EXPECT_EQ(Panel::BatchesFilled(), before + 1);
  EXPECT_EQ(At(300, 20), green.Text());

  panel->SetLocalPosition({0, 100, 0});
  panel->Get<Panel>()->SetAlpha(0.5f);
  Frames(1);
  EXPECT_EQ(Panel::BatchesFilled(), before + 1) << "a panel that moves or fades takes its widgets along";
  EXPECT_EQ(At(300, 120), "#008000FF");

  // Now it overlaps a widget that is drawn later.
  moving->Owner().SetLocalPosition(still->Owner().LocalPosition());
  still->Owner().SetIndex(100);
  Frames(1);
  EXPECT_EQ(panel->Get<Panel>()->BatchCount(), 3);
  EXPECT_EQ(At(still->Owner().LocalPosition().x, 100), "#804000FF");
}

TEST_F(PanelTest, ClipsUnderAFlatScaleAndInPanelsBelow) {
  const Ref<Object> flat = Object::Create("flat", screen);
  flat->SetLocalPlace({100, 0, 0}, Quat(1, 0, 0, 0), {2, 2, 0});
  const Ref<Object> outer = MakePanel(0);
  outer->SetParent(flat, false);
  outer->Get<Panel>()->SetClip(Clipping::Soft);
  outer->Get<Panel>()->SetRegion({0, 0}, {20, 20});
  const Ref<Object> inner = MakePanel(1);
  inner->SetParent(outer, false);
  inner->SetLocalPosition({5, 0, 0});
  Square(inner, 0, 0, red);
  Frames(1);
  EXPECT_EQ(At(100, 0), red.Text());
  EXPECT_EQ(At(100 + 19, 0), red.Text());
  EXPECT_EQ(At(100 + 21, 0), "#000000FF");
  EXPECT_EQ(At(100, 21), "#000000FF");

  outer->Get<Panel>()->SetClipOffset({0, 15});
  Frames(1);
  EXPECT_EQ(At(100, 0), "#000000FF");
  EXPECT_EQ(At(100, 30), red.Text());
}

// The labels together have more different letters than fit on the sheet.
TEST_F(PanelTest, LettersFarFromTheClippingWaitUntilTheyComeNear) {
  const Ref<Object> list = MakePanel(0);
  list->Get<Panel>()->SetClip(Clipping::Soft);
  list->Get<Panel>()->SetRegion({0, 0}, {1200, 400});
  for (int32_t next = 0x4E00; next < 0x9E00;) {
    std::string text;
    for (int32_t last = next + 20; next < last; ++next)
      text += {static_cast<char>(0xE0 | next >> 12), static_cast<char>(0x80 | (next >> 6 & 63)),
               static_cast<char>(0x80 | (next & 63))};
    const Ref<Object> row = Object::Create("Row", list);
    row->SetLayer(Layers::UI);
    row->SetLocalPosition({0, 3 * static_cast<float>(0x4E00 - next), 0});
    auto& label = row->Add<Label>();
    label.SetFontSize(60);
    label.SetSize(1200, 60);
    label.SetText(text);
  }
  const auto isEmpty = [] {
    const Image seen = Graphics::Read(0, 0, 0, 1280, 720);
    for (int32_t x = 100; x < 1200; ++x)
      if (seen.At(x, 360).r > 0.5f) return false;
    return true;
  };
  Frames(2);
  const int32_t sheet = Font::SheetNumber();
  Frames(3);
  EXPECT_EQ(Font::SheetNumber(), sheet) << "each frame draws all letters anew";
  list->SetLocalPosition({0, 10000, 0});
  list->Get<Panel>()->SetClipOffset({0, -10000});
  Frames(1);
  EXPECT_FALSE(isEmpty());
}

TEST_F(PanelTest, TextsAreWholeAlsoInTheFrameThatFillsTheSheet) {
  const Ref<Object> panel = MakePanel(0);
  const auto write = [&](float y) -> Label& {
    const Ref<Object> row = Object::Create("Row", panel);
    row->SetLayer(Layers::UI);
    row->SetLocalPosition({0, y, 0});
    auto& label = row->Add<Label>();
    label.SetOverflow(TextOverflow::Resize);
    label.SetText("Hands on deck");
    return label;
  };
  Font::ForgetSheet();
  write(300);  // its letters are the first to be overwritten
  Frames(1);
  Label& growing = write(-100);
  const int32_t sheet = Font::SheetNumber();
  for (int32_t size = 100; size < 400 && Font::SheetNumber() == sheet; ++size) {
    growing.SetFontSize(size);
    Frames(1);
  }
  ASSERT_NE(Font::SheetNumber(), sheet);
  const Image first = Graphics::Read(0, 0, 0, 1280, 720);
  Frames(1);
  EXPECT_TRUE(first.bytes == Graphics::Read(0, 0, 0, 1280, 720).bytes);
}

TEST_F(PanelTest, AlphaIsInheritedAndADisabledWidgetHidesOnlyItself) {
  const Ref<Object> panel = MakePanel(0);
  const Ref<TextureWidget> parent = Square(panel, 0, 0, red);
  Square(&parent->Owner(), 100, 0, green);
  parent->SetAlpha(0.5f);
  Frames(1);
  EXPECT_EQ(At(100, 0), "#008000FF");
  parent->SetAlpha(1);
  parent->SetEnabled(false);
  Frames(1);
  EXPECT_EQ(At(0, 0), "#000000FF");
  EXPECT_EQ(At(100, 0), green.Text());
}

TEST_F(PanelTest, AWidgetMovesToAnotherPanelOrToNone) {
  const Ref<Object> one = MakePanel(1), two = MakePanel(2);
  one->Get<Panel>()->SetClip(Clipping::Soft);
  one->Get<Panel>()->SetRegion({0, 0}, {10, 10});
  const Ref<TextureWidget> square = Square(one, 0, 0, red);
  Frames(1);
  EXPECT_EQ(At(15, 0), "#000000FF");
  square->Owner().SetParent(two);
  Frames(1);
  EXPECT_EQ(At(15, 0), red.Text());
  EXPECT_EQ(square->DrawingPanel(), two->Get<Panel>());
  square->Owner().SetParent(screen);
  Frames(1);
  EXPECT_EQ(At(15, 0), red.Text());
  Object::Destroy(&square->Owner());
  Frames(1);
  EXPECT_EQ(At(15, 0), "#000000FF");
}

TEST_F(PanelTest, AQueueBesideAWidgetLiesBetweenItAndItsNeighbors) {
  const Ref<Object> panel = MakePanel(7);
  const Ref<TextureWidget> back = Square(panel, 0, 0, red), middle = Square(panel, 0, 0, green),
                           front = Square(panel, 0, 0, blue);
  EXPECT_FALSE(middle->Batch()) << "not drawn yet";
  Frames(1);
  EXPECT_EQ(panel->Get<Panel>()->BatchCount(), 1);
  const int32_t queue = middle->Batch()->material.Queue();
  EXPECT_EQ(panel->Get<Panel>()->BatchCount(), 3);
  Frames(1);
  EXPECT_EQ(middle->Batch()->material.Queue(), queue) << "it counts at once, and stays";
  EXPECT_LT(back->Batch()->material.Queue(), queue - 1);
  EXPECT_GT(front->Batch()->material.Queue(), queue + 1);
  MakePanel(3);
  Square(MakePanel(2), 0, 0, red);
  Frames(1);
  EXPECT_EQ(middle->Batch()->material.Queue(), queue) << "whatever other panels do";
}

TEST_F(PanelTest, ATextThatHasComeToRestBetweenTwoPixelsIsAsSharpAsBefore) {
  const Ref<Object> panel = Show(R"({"components": ["Panel"], "children": [
      {"name": "Text", "components": [{"class": "Label", "text": "HEH", "fontSize": 24}]}]})");
  const auto brightPixels = [] {
    Frames(3);
    const Image picture = Graphics::Read(0, 600, 330, 80, 60);
    int bright = 0;
    for (int i = 0; i < 80 * 60; ++i) bright += picture.At(i % 80, i / 80).r > 0.9f;
    return bright;
  };
  const int sharp = brightPixels();
  ASSERT_GT(sharp, 100);
  panel->FindChild("Text")->SetLocalPosition({0, 3.4f, 0});
  EXPECT_EQ(brightPixels(), sharp) << "it has moved";
  panel->SetLocalPosition({2, 1.3f, 0});
  EXPECT_EQ(brightPixels(), sharp) << "its panel has";
  const int64_t filled = Panel::BatchesFilled();
  panel->SetLocalPosition({5, 2.3f, 0});
  Frames(3);
  EXPECT_EQ(Panel::BatchesFilled(), filled) << "by whole pixels: nothing to do";
}

TEST_F(PanelTest, AlphaReachesThoseBelowADisabledWidgetAndOneBesideAPanel) {
  const Ref<Object> both = Show(R"({"components": ["Widget", "Panel"], "children": [
      {"name": "Slot", "components": [{"class": "Widget", "enabled": false}]}]})");
  const Ref<TextureWidget> square = Square(both->FindChild("Slot"), 0, 0, {1, 1, 1, 1});
  Frames(1);
  float expected = 1;
  for (const Ref<Area>& area : {Ref<Area>(both->FindChild("Slot")->Get<Widget>()),
                                Ref<Area>(both->Get<Panel>()), Ref<Area>(both->Get<Widget>())}) {
    area->SetAlpha(0.5f);
    expected *= 0.5f;
    Frames(1);
    EXPECT_EQ(square->FinalAlpha(), expected);
    EXPECT_NEAR(Graphics::Read(0, 640, 360, 1, 1).At(0, 0).r, expected, 0.01f);
  }
}

}  // namespace
