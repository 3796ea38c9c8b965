#include "engine/toolkit/Label.h"

#include "engine/content/Resources.h"
#include "engine/device/Culture.h"
#include "tests/engine/toolkit/Fixtures.h"

namespace {

class LabelTest : public ToolkitTest {
 protected:
  LabelTest() {
    label = &Object::Create("Label", screen)->Add<Label>();
    label->SetFontSize(20);
    label->SetSize(200, 100);
  }
  // Where in the world a character's middle is.
  Vec3 At(size_t character) {
    const Vec2 place = label->PlaceOf(character);
    return label->Owner().ToWorld({place.x + 3, place.y + 5, 0});
  }
  static void ExpectAllLetters(const std::string& text) {
    for (const char* font : {"Fonts/Text", "Fonts/Title"}) {
      for (const FontStyle style : {FontStyle::Normal, FontStyle::Bold, FontStyle::Italic}) {
        TextBlock block;
        block.Read(text, *Resources::Load<Font>(font), style, true, 0);
        for (const TextBlock::Sign& sign : block.Signs()) {
          EXPECT_EQ(sign.letter.code, sign.code) << font << " lacks a letter of " << text;
        }
      }
    }
  }
  Ref<Label> label;
};

TEST_F(LabelTest, MarkupIsUnderstoodAndOtherBracketsStay) {
  const Ref<Font> font = label->UsedFont();
  ASSERT_TRUE(font);
  struct Case {
    std::string text, shown;
  } cases[] = {{"[0070DD]Blue[-] and [808080FF]gray", "Blue and gray"},
               {"[tf_missing_key]", "[tf_missing_key]"},
               {"[b]Bold[/b] [url=ui://x]link[/url]", "Bold link"},
               {"[", "["},
               {"[12]", "[12]"}};
  for (const auto& [text, shown] : cases) {
    TextBlock block;
    block.Read(text, *font, FontStyle::Normal, true, 0);
    std::string seen;
    for (const TextBlock::Sign& sign : block.Signs()) seen += static_cast<char>(sign.code);
    EXPECT_EQ(seen, shown);
    EXPECT_EQ(TextBlock::StripMarkup(text), shown);
  }
  TextBlock block;
  block.Read("a[FF0000]b[0000FF]c[-]d[-]e", *font, FontStyle::Normal, true, 0);
  EXPECT_FALSE(block.Signs()[0].color);
  EXPECT_EQ(block.Signs()[2].color->Text(), "#0000FFFF");
  EXPECT_EQ(block.Signs()[3].color->Text(), "#F28B6EFF") << "the font has an ink for it";
  EXPECT_FALSE(block.Signs()[4].color);
}

TEST_F(LabelTest, SizesAreKnownAtOnce) {
  label->SetOverflow(TextOverflow::Resize);
  label->SetText("Two words");
  const int32_t wide = label->Width();
  EXPECT_GT(wide, 60);
  EXPECT_EQ(label->Height(), 25);
  label->SetText("Two words\nand a line");
  EXPECT_EQ(label->Height(), 50);
  label->SetOverflow(TextOverflow::ResizeHeight);
  label->SetSize(wide - 10, 10);
  label->SetText("Two words");
  EXPECT_EQ(label->Height(), 50);
  EXPECT_EQ(label->WrappedText(), "Two\nwords");
  EXPECT_TRUE(problems.empty());
}

TEST_F(LabelTest, LongTextsShrinkToWholeWordsOrAreCut) {
  label->SetSize(120, 25);
  label->SetText("Unbreakable");
  EXPECT_EQ(label->ShownFontSize(), 20);
  label->SetText("Heldenübersicht anzeigen");
  EXPECT_LT(label->ShownFontSize(), 20);
  EXPECT_GE(label->ShownFontSize(), 8);
  EXPECT_LE(label->TextSize().x, 120);
  label->SetOverflow(TextOverflow::Clamp);
  EXPECT_EQ(label->ShownFontSize(), 20);
  EXPECT_TRUE(label->Text().starts_with(label->WrappedText()));
  EXPECT_LE(label->TextSize().x, 120);
}

TEST_F(LabelTest, EveryLanguageHasItsLettersAndBreaksWhereItMay) {
  for (const char* text : {"The wind – “carries” us…", "Você não está só", "Où êtes-vous, Noël ?",
                           "Größe: Übermut ß", "¿Qué pasó, señor?", "È già lunedì", "Съешь ещё этих булок",
                           "風が運んでいく。戦い", "바람이 데려간다", "风带着我们继续", "風帶著我們繼續"}) {
    label->SetText(text);
    ExpectAllLetters(text);
  }
  const std::string before = Culture::Name();
  for (const char* culture :
       {"en-US", "pt-BR", "es-ES", "fr-FR", "de-DE", "it-IT", "ru-RU", "ja-JP", "ko-KR", "zh-CN", "zh-TW"}) {
    Culture::Set(culture);
    ExpectAllLetters(Culture::Format(-1234567.5, "N1") + Culture::ShortDate(0) + "«„“”»…×€₽");
  }
  label->SetOverflow(TextOverflow::ResizeHeight);
  label->SetSize(65, 10);
  label->SetText("風が運。ぶ");
  EXPECT_EQ(label->WrappedText(), "風が\n運。ぶ") << "no line begins with a full stop";

  const auto face = [&] { return label->UsedFont()->Find(U'\u9AA8', FontStyle::Normal).face; };
  Culture::Set("zh-CN");
  const int32_t chinese = face();
  Culture::Set("ja-JP");
  EXPECT_NE(face(), chinese) << "each language writes shared signs in its own way";
  Culture::Set(before);
}

TEST_F(LabelTest, LinksAreFoundUnderThePoint) {
  const std::string text = "Read [url=https://a.example]the rules[/url] first";
  label->SetOverflow(TextOverflow::Resize);
  label->SetText(text);
  EXPECT_EQ(label->LinkAt(At(text.find("rules"))), "https://a.example");
  EXPECT_EQ(label->LinkAt(At(text.find("first"))), "");
  EXPECT_EQ(label->CharacterAt(At(text.find("first")), true), static_cast<int32_t>(text.find("first")));
  EXPECT_EQ(label->CharacterAt(label->Owner().ToWorld({0, 300, 0}), true), -1);
}

}  // namespace
