#include "engine/physics/BoxCollider.h"
#include "engine/toolkit/ProgressBar.h"
#include "engine/toolkit/Sprite.h"
#include "engine/toolkit/TextInput.h"
#include "game/data/config/ColorConfig.h"
#include "game/ui/kit/styles/WidgetStyles.h"
#include "game/ui/kit/widgets/UIButton.h"
#include "json/Writer.h"
#include "tests/engine/toolkit/Fixtures.h"

namespace {

class StylesTest : public ToolkitTest {
 protected:
  Ref<Object> Styled(const std::string& layout, const std::string& style) {
    const Ref<Object> object = Show(layout);
    object->Get<UIStyle>()->UpdateStyle(*Layout::Read(Json::Parser::Parse(style), "Style"));
    return object;
  }
};

TEST_F(StylesTest, ALabelTakesWhatTheFlagsOfItsStyleSay) {
  const std::string style = R"({"components": [
      {"class": "Label", "fontSize": 40, "color": "#FF0000", "alignment": "Right", "effect": "Shadow", "size": [9, 9]},
      {"class": "LabelStyle", "effect": true, "width": true}], "children": [
      {"name": "Ignored", "components": ["Sprite", "SpriteStyle"]}]})";
  const Ref<Label> label =
      Styled(R"({"components": ["Label", {"class": "LabelStyle", "Style": "Big"}]})", style)->Get<Label>();
  EXPECT_EQ(label->Text(), "Default");
  EXPECT_EQ(label->FontSize(), 40);
  EXPECT_EQ(label->Tint(), (Color{1, 0, 0, 1}));
  EXPECT_EQ(label->Effect(), TextEffect::Shadow);
  EXPECT_EQ(label->Alignment(), TextAlignment::Automatic);
  EXPECT_EQ(std::pair(label->Width(), label->Height()), std::pair(9, 100));
  EXPECT_EQ(label->Owner().ChildCount(), 0);

  for (const char* unstyled : {R"({"components": ["Label", "LabelStyle"]})",
                               R"({"components": ["Label", {"class": "WidgetStyle", "Style": "Big"}]})"}) {
    EXPECT_EQ(Styled(unstyled, style)->Get<Label>()->FontSize(), 22) << unstyled;
  }
  EXPECT_EQ(problems, std::vector<std::string>());
}

TEST_F(StylesTest, AButtonKeepsItsNewLookThroughItsStatesAndItsColliderIfAsked) {
  const std::string button = R"({"components": [{"class": "BoxCollider", "size": [5, 5, 0]},
      {"class": "Sprite", "sprite": "button"}, "UIButton", {"class": "ButtonStyle", "Style": "Go"}]})";
  const auto style = [](const std::string& sized) {
    return R"({"components": [{"class": "BoxCollider", "size": [70, 70, 0]},
        {"class": "Sprite", "sprite": "button_go", "color": "#00FF00"}, {"class": "UIButton", "pressedSprite": "well"},
        {"class": "UIButtonSound", "ClickSound": "Star"}, {"class": "ButtonStyle", "boxcolliderSize": )" +
           sized + "}]}";
  };
  EXPECT_EQ(Styled(button, style("false"))->Get<BoxCollider>()->size.x, 5);
  const Ref<Object> styled = Styled(button, style("true"));
  EXPECT_EQ(styled->Get<BoxCollider>()->size.x, 70);
  EXPECT_EQ(styled->Get<UIButtonSound>()->ClickSound, UIButtonSound::Sound::Star);
  styled->Get<Button>()->SetState(ButtonState::Pressed, true);
  EXPECT_EQ(styled->Get<Sprite>()->SpriteName(), "well");
  styled->Get<Button>()->SetState(ButtonState::Normal, true);
  EXPECT_EQ(styled->Get<Sprite>()->SpriteName(), "button_go");
  EXPECT_EQ(styled->Get<Sprite>()->Tint(), (Color{0, 1, 0, 1}));

  Styled(button, R"({"components": ["UIButton", "ButtonStyle"]})");
  EXPECT_EQ(problems, std::vector<std::string>{
                          "Trying to apply a Sprite Style without a UISprite attached to the Source"});
}

TEST_F(StylesTest, ChildrenAreMadeOnceAndTheWidgetIsPointedAtThem) {
  const Ref<Object> bar = Styled(
      R"({"components": ["ProgressBar", {"class": "ProgressBarStyle", "Style": "Thin"}], "children": [
          {"name": "Back", "components": ["Sprite"]}]})",
      R"({"components": [{"class": "ProgressBar", "foreground": "Fill:Sprite", "thumb": "Knob"},
                         {"class": "ProgressBarStyle", "CopyChild": true}], "children": [
          {"name": "Back", "components": [{"class": "Sprite", "sprite": "bar"}, "SpriteStyle"]},
          {"name": "Fill", "position": [3, 4, 0], "components": [{"class": "Sprite", "size": [30, 8]}, "SpriteStyle"]},
          {"name": "Knob", "components": ["Sprite", "SpriteStyle"]},
          {"name": "Unstyled", "components": ["Sprite"]}]})");
  EXPECT_EQ(bar->ChildCount(), 3);
  EXPECT_EQ(bar->FindChild("Back")->Get<Sprite>()->SpriteName(), "bar");
  EXPECT_EQ(bar->Get<ProgressBar>()->foreground, bar->FindChild("Fill")->Get<Sprite>());
  EXPECT_EQ(bar->Get<ProgressBar>()->foreground->Width(), 30);
  EXPECT_EQ(bar->FindChild("Fill")->LocalPosition(), Vec3(3, 4, 0));
  EXPECT_EQ(bar->Get<ProgressBar>()->thumb, bar->FindChild("Knob"));

  const Ref<Object> input = Styled(
      R"({"components": ["Widget", "TextInput", {"class": "InputStyle", "Style": "Plain"}]})",
      R"({"components": ["Widget", {"class": "TextInput", "label": "Text:Label"}, {"class": "InputStyle", "CopyChild": true}],
          "children": [{"name": "Text", "components": ["Label", "LabelStyle"]}]})");
  EXPECT_EQ(input->Get<TextInput>()->label, input->FindChild("Text")->Get<Label>());
}

TEST(ColorsTest, AreReadLenientlyAndWrittenCutOff) {
  const Json::Value orange = Json::Parser::Parse(R"({"R": 255, "G": "128", "A": "128"})");
  const IntRGBColor color = IntRGBColor::JsonToIntRGBColor(orange);
  EXPECT_EQ(color, (Color{1, 128 / 255.0f, 0, 1})) << "an alpha that is a text is opaque";
  EXPECT_EQ(Json::Writer::Write(IntRGBColor::IntRGBColorToJson(color), false), R"({"R":255,"G":128,"B":0})");

  ColorConfig config;
  config.Parse(Json::Value::Object({{"Name", "HitWeak"}, {"MainColor", orange}}));
  EXPECT_EQ(config.NameLower, "hitweak");
  EXPECT_EQ(config.MainColor.a, 128 / 255.0f) << "but counts in the table of colors";
  config.SubColor.r = 0.999f;
  EXPECT_EQ(config.ToJson()["SubColor"]["R"].AsInt(), 254);
  EXPECT_EQ(config.ToJson()["SubColor"]["A"].AsInt(), 255);
}

}  // namespace
