#include "engine/toolkit/Label.h"

#include <ctime>

#include "engine/base/Utf8.h"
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
  // The center of a character, in world coordinates.
  Vec3 At(size_t character) {
    const Vec2 place = label->PlaceOf(character);
    return label->Owner().ToWorld({place.x + 3, place.y + 5, 0});
  }
  static void ExpectAllLetters(const std::string& text) {
    for (const char* name : {"Fonts/Text", "Fonts/Title"}) {
      const Ref<Font> font = Resources::Load<Font>(name);
      for (const FontStyle style : {FontStyle::Normal, FontStyle::Bold, FontStyle::Italic}) {
        const Font::Letter missing = font->Write(U"\uFFFD", style)[0];
        TextBlock block;
        block.Read(text, *font, style, true, 0);
        for (const TextBlock::Sign& sign : block.Signs()) {
          for (const Font::Letter& letter : block.LettersOf(sign)) {
            EXPECT_FALSE(letter.face == missing.face && (letter.glyph == missing.glyph || letter.glyph == 0))
                << name << " lacks a letter of " << text;
          }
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
               {"[url=:[-] a", "[url=: a"},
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
  label->SetText("A Heldenübersicht");
  EXPECT_TRUE(label->WrappedText().starts_with("A Helden")) << "a long word may be all there is";
}

TEST_F(LabelTest, NoWordStandsAloneInTheMiddle) {
  label->SetOverflow(TextOverflow::ResizeHeight);
  label->SetSize(1000, 10);
  label->SetText("Heroes learn from pages");
  label->SetSize(static_cast<int32_t>(label->TextSize().x) - 4, 10);
  EXPECT_EQ(label->WrappedText(), "Heroes learn\nfrom pages");
  label->SetAlignment(TextAlignment::Left);
  EXPECT_EQ(label->WrappedText(), "Heroes learn from\npages");
}

TEST_F(LabelTest, EveryLanguageHasItsLettersAndBreaksWhereItMay) {
  for (const char* text :
       {"The wind – “carries” us…", "Você não está só", "Où êtes-vous, Noël ?", "Größe: Übermut ß",
        "¿Qué pasó, señor?", "È già lunedì", "Съешь ещё этих булок", "風が運んでいく。戦い",
        "바람이ㅤ데려간다", "风带着我们继续", "風帶著我們繼續"}) {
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

  const auto face = [&] { return label->UsedFont()->Write(U"\u9AA8", FontStyle::Normal)[0].face; };
  Culture::Set("zh-CN");
  const int32_t chinese = face();
  Culture::Set("ja-JP");
  EXPECT_NE(face(), chinese) << "each language writes shared signs in its own way";
  Culture::Set(before);
}

TEST_F(LabelTest, EveryScriptIsWrittenAsItsReadersKnowIt) {
  const struct {
    const char* script;
    std::vector<std::string> signs;  // in reading order
    const char* wrapped;
    bool fromRight;
  } cases[] = {{"Arabic", {"س", "ل", "ا", "م", " ", "ع", "لَ", "ي", "ك", "م"}, "سلام\nعلَيكم", true},
               {"Hebrew", {"שָׁ", "ל", "וֹ", "ם", " ", "ע", "ו", "ל", "ם"}, "שָׁלוֹם\nעולם", true},
               {"N'Ko", {"ߒ", "ߞ", "ߏ", " ", "ߒ"}, "ߒߞߏ\nߒ", true},
               {"Thai", {"ที่", "นี่", "กิ", "น", "น้ำ", "แ", "ล้", "ว"}, "ที่นี่กิน\nน้ำแล้ว", false},
               {"Devanagari", {"हि", "न्दी", " ", "क्ष", "त्रि", "य"}, "हिन्दी\nक्षत्रिय", false},
               {"Tamil", {"த", "மி", "ழ்", " ", "கொ", "டு"}, "தமிழ்\nகொடு", false},
               {"Khmer", {"ស្ត្រី", "ខ្មែ", "រ"}, "ស្ត្រី\nខ្មែរ", false},
               {"marks", {"Z̷͎", "a̴͖̅", "l̵̨͝", " ", "e\u0301", "q̃"}, "Z̷͎a̴͖̅l̵̨͝\ne\u0301q̃", false}};
  label->SetOverflow(TextOverflow::ResizeHeight);
  for (const auto& [script, signs, wrapped, fromRight] : cases) {
    SCOPED_TRACE(script);
    std::string text;
    for (const std::string& sign : signs) text += sign;
    label->SetSize(1000, 10);
    label->SetText(text);
    ExpectAllLetters(text);
    EXPECT_EQ(label->IsFromRight(0), fromRight);
    size_t begin = 0;
    for (const std::string& sign : signs) {
      const size_t end = begin + sign.size();
      const std::vector<Rect> rects = label->RectsOf(begin, end);
      ASSERT_EQ(rects.size(), 1u) << sign;
      EXPECT_EQ(label->RectsOf(begin + 1, end).size(), 0u) << sign << " is one";
      EXPECT_EQ(label->PlaceOf(begin).x < label->PlaceOf(end).x, !fromRight);
      const Vec3 middle = label->Owner().ToWorld({rects[0].x + rects[0].w / 2, rects[0].y + 5, 0});
      EXPECT_EQ(label->CharacterAt(middle, true), static_cast<int32_t>(begin));
      begin = end;
    }
    label->SetSize(static_cast<int32_t>(label->TextSize().x) - 3, 10);
    EXPECT_EQ(label->WrappedText(), wrapped);
  }
  const auto glyphOf = [&](std::u32string_view word) {
    return label->UsedFont()->Write(word, FontStyle::Normal, true).back().glyph;
  };
  EXPECT_NE(glyphOf(U"ب"), glyphOf(U"بب")) << "Arabic letters join";
  label->SetSize(1000, 10);
  label->SetText("ab שלום 12 cd");
  const auto x = [&](const char* part) { return label->PlaceOf(label->Text().find(part)).x; };
  EXPECT_LT(x("ab"), x("12"));
  EXPECT_LT(x("12"), x("שלום")) << "a number stands left of what comes before it";
  EXPECT_LT(x("שלום"), x("cd"));
}

TEST_F(LabelTest, WhatAPlayerWritesKeepsToItself) {
  const auto x = [&](const char* part) { return label->PlaceOf(label->Text().find(part)).x; };
  label->SetSize(1000, 25);
  for (const char* name : {"שלום", "\u202Eabc", "a\u2069\u202Eb\u2067", "\u2066\u2067ab"}) {
    label->SetText("With " + KeptApart(name) + ", 12 gold");
    EXPECT_LT(x("With"), x(", "));
    EXPECT_LT(x(", "), x("12"));
    EXPECT_LT(x("12"), x("gold"));
  }
  label->SetText(KeptApart("12 Bo!", true) + ": שלום");
  EXPECT_LT(x("שלום"), x("12"));
  EXPECT_LT(x("12"), x("Bo"));
  EXPECT_LT(x("Bo"), x("!"));
  const std::clock_t began = std::clock();
  for (const std::string marks : {"\u0301\u0323", "\u0489", "\u0E31\u05B0", "\U00011363", "\u0821"}) {
    std::string pile = "E";
    for (int i = 0; i < 100; ++i) pile += marks;
    for (const char* font : {"Fonts/Text", "Fonts/Title"}) {
      label->SetFont(Resources::Load<Font>(font));
      label->SetText(pile);
      Geometry drawn;
      label->Fill(drawn);
      const auto [low, high] = std::ranges::minmax(drawn.positions, {}, &Vec3::y);
      EXPECT_LT(high.y - low.y, 2 * 20) << "higher than two lines";
      const auto [left, right] = std::ranges::minmax(drawn.positions, {}, &Vec3::x);
      EXPECT_LT(right.x - left.x, 7 * 20) << "over its neighbors";
    }
  }
  EXPECT_LT(std::clock() - began, CLOCKS_PER_SEC) << "everybody would wait for it";
}

TEST_F(LabelTest, AParagraphBeginsWhereItIsReadFrom) {
  label->SetPivot(PivotPoint::Left);
  label->SetText("שלום\nab");
  EXPECT_LT(label->PlaceOf(0).x, 100) << "a label of the screen stays in its place";
  label->SetAlignment(TextAlignment::Start);
  EXPECT_EQ(label->PlaceOf(0).x, 200);
  EXPECT_EQ(label->PlaceOf(label->Text().find("ab")).x, 0);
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
