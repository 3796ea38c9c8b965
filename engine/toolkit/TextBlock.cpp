#include "engine/toolkit/TextBlock.h"

#include <unicode/brkiter.h>
#include <unicode/ubidi.h>
#include <unicode/utf8.h>

#include "engine/base/Utf8.h"

namespace {

// What a code in brackets means.
struct Code {
  enum Kind { None, Paint, PaintBack, Bold, BoldEnd, Italic, ItalicEnd, Link, LinkEnd } kind = None;
  size_t length = 0;
  Color color;
  std::string_view link;
};

Code ReadCode(std::string_view text) {
  const size_t end = text.find_first_of("[]", 1);
  if (end == text.npos || text[end] == '[') return {};  // no code has another inside
  const std::string_view inside = text.substr(1, end - 1);
  const auto plain = [&](Code::Kind kind) { return Code{kind, end + 1}; };
  if (inside == "-") return plain(Code::PaintBack);
  if (inside == "b") return plain(Code::Bold);
  if (inside == "/b") return plain(Code::BoldEnd);
  if (inside == "i") return plain(Code::Italic);
  if (inside == "/i") return plain(Code::ItalicEnd);
  if (inside == "/url") return plain(Code::LinkEnd);
  if (inside.starts_with("url=")) return {Code::Link, end + 1, {}, inside.substr(4)};
  if (inside.size() != 6 && inside.size() != 8) return {};
  const std::optional<Color> color = Color::Parse("#" + std::string(inside));
  return color ? Code{Code::Paint, end + 1, *color} : Code();
}

bool IsSpace(char32_t code) {
  return code == ' ' || code == U'\u3000' || code == '\t';
}

// Whether this is a letter without accents that is read from the left, in a script that needs nothing more.
bool StandsForItself(char32_t code) {
  constexpr char32_t firstMark = 0x300;
  constexpr std::pair<char32_t, char32_t> more[] = {{0x370, 0x483},    // Greek and Cyrillic
                                                    {0x2010, 0x2028},  // dashes, quotes and dots
                                                    {0x3000, 0x302A}, {0x3030, 0x3099},
                                                    {0x309B, 0xA000}, {0xAC00, 0xD7A4}};
  return code < firstMark ||
         std::ranges::any_of(more, [&](auto range) { return code >= range.first && code < range.second; });
}

// Blanks and digits are shaped by themselves, so that fewer different words must be kept.
bool StandsAlone(char32_t code) {
  return code <= ' ' || (code >= '0' && code <= '9') || code == U'\u202F';
}

}  // namespace

void TextBlock::Read(const std::string& text, const Font& font, FontStyle style, bool markup, float spacing) {
  _signs.clear();
  _links.clear();
  std::vector<Color> colors;
  int32_t link = -1;
  bool bold = style == FontStyle::Bold || style == FontStyle::BoldAndItalic;
  bool italic = style == FontStyle::Italic || style == FontStyle::BoldAndItalic;
  const auto length = static_cast<int32_t>(text.size());
  for (int32_t i = 0; i < length;) {
    if (markup && text[i] == '[') {
      const Code code = ReadCode(std::string_view(text).substr(i));
      switch (code.kind) {
        case Code::None:
          break;
        case Code::Paint:
          colors.push_back(font.InkFor(code.color));
          break;
        case Code::PaintBack:
          if (!colors.empty()) colors.pop_back();
          break;
        case Code::Bold:
        case Code::BoldEnd:
          bold = code.kind == Code::Bold;
          break;
        case Code::Italic:
        case Code::ItalicEnd:
          italic = code.kind == Code::Italic;
          break;
        case Code::Link:
          link = static_cast<int32_t>(_links.size());
          _links.emplace_back(code.link);
          break;
        case Code::LinkEnd:
          link = -1;
          break;
      }
      i += static_cast<int32_t>(code.length);
      if (code.kind != Code::None) continue;
    }
    const auto source = static_cast<uint32_t>(i);
    UChar32 code = 0;
    U8_NEXT_OR_FFFD(reinterpret_cast<const uint8_t*>(text.data()), i, length, code);
    if (code == '\r') continue;
    Sign& sign = _signs.emplace_back();
    sign.source = source;
    sign.code = static_cast<char32_t>(code);
    sign.style = static_cast<FontStyle>((bold ? 1 : 0) + (italic ? 2 : 0));
    if (!colors.empty()) sign.color = colors.back();
    sign.link = link;
  }
  FindBreaks();
  if (!std::ranges::all_of(_signs, &StandsForItself, &Sign::code)) FindLetters();
  Write(font, spacing);
}

// Follows the rules of each script: between words, and in Chinese and Japanese nearly everywhere.
void TextBlock::FindBreaks() {
  constexpr char32_t firstBeyondAlphabets = 0x590;
  if (std::ranges::all_of(_signs, [](const Sign& sign) { return sign.code < firstBeyondAlphabets; })) {
    for (size_t i = 1; i < _signs.size(); ++i) {
      const char32_t before = _signs[i - 1].code;
      _signs[i].breaks = (before == ' ' || before == '-' || before == '\t') && !IsSpace(_signs[i].code);
    }
    return;
  }
  UErrorCode problem = U_ZERO_ERROR;
  static const std::unique_ptr<icu::BreakIterator> rules(
      icu::BreakIterator::createLineInstance(icu::Locale::getRoot(), problem));
  icu::UnicodeString text;
  std::vector<size_t> signAt;
  for (size_t i = 0; i < _signs.size(); ++i) {
    text.append(static_cast<UChar32>(_signs[i].code));
    signAt.resize(text.length(), i);
  }
  rules->setText(text);
  for (int32_t at = rules->next(); at != icu::BreakIterator::DONE && at < text.length(); at = rules->next()) {
    _signs[signAt[at]].breaks = true;
  }
}

// Finds out which signs are one letter, and in which direction they are read.
void TextBlock::FindLetters() {
  icu::UnicodeString text;
  for (const Sign& sign : _signs) text.append(static_cast<UChar32>(sign.code));
  std::string bytes;
  const std::vector<size_t> bounds = LetterBounds(text.toUTF8String(bytes));
  UErrorCode problem = U_ZERO_ERROR;
  const std::unique_ptr<UBiDi, void (*)(UBiDi*)> order(ubidi_open(), ubidi_close);
  ubidi_setPara(order.get(), text.getBuffer(), text.length(), UBIDI_DEFAULT_LTR, nullptr, &problem);
  const UBiDiLevel* levels = ubidi_getLevels(order.get(), &problem);

  size_t byte = 0;
  int32_t unit = 0;
  auto bound = bounds.begin();
  for (Sign& sign : _signs) {
    const bool begins = *bound == byte;
    bound += begins;
    sign.goesOn = !begins && !sign.breaks;
    sign.level = levels[unit];
    ubidi_getParagraph(order.get(), unit, nullptr, nullptr, &sign.paragraphLevel, &problem);
    byte += U8_LENGTH(sign.code);
    unit += U16_LENGTH(sign.code);
  }
}

void TextBlock::Write(const Font& font, float spacing) {
  _letters.clear();
  static std::u32string codes;  // keeps its memory
  codes.clear();
  for (const Sign& sign : _signs) codes += sign.code == '\t' ? U' ' : sign.code;
  const auto isOneWord = [&](size_t i) {
    return _signs[i].goesOn ||
           (_signs[i].style == _signs[i - 1].style && _signs[i].level == _signs[i - 1].level &&
            !StandsAlone(codes[i - 1]) && !StandsAlone(codes[i]));
  };
  for (size_t begin = 0, end = 0; begin < codes.size(); begin = end) {
    for (end = begin + 1; end < codes.size() && isOneWord(end);) ++end;
    if (codes[begin] < ' ') continue;
    const std::u32string_view word = std::u32string_view(codes).substr(begin, end - begin);
    for (Font::Letter letter : font.Write(word, _signs[begin].style, _signs[begin].level % 2)) {
      size_t at = begin + letter.sign;
      while (_signs[at].goesOn) --at;
      Sign& sign = _signs[at];
      // Leaves out stacked accents that would push others away. Emoji of families are nearly that wide.
      constexpr float widest = 6;
      if (sign.lastLetter > 0 && sign.step + letter.advance > widest) continue;
      if (sign.lastLetter == 0) sign.firstLetter = static_cast<uint32_t>(_letters.size());
      letter.offset.x += sign.step;
      sign.step += letter.advance;
      _letters.push_back(letter);
      sign.lastLetter = static_cast<uint32_t>(_letters.size());
    }
  }
  std::erase_if(_signs, [](const Sign& sign) { return sign.goesOn; });
  ShareWidths();
  if (spacing != 0) {
    for (Sign& sign : _signs) sign.step += sign.code < ' ' ? 0 : spacing;
  }
}

// Letters that are drawn as one get equal parts of its width.
void TextBlock::ShareWidths() {
  const auto isDrawnBefore = [&](size_t i) {
    return i < _signs.size() && _signs[i].lastLetter == 0 && _signs[i].code >= ' ';
  };
  for (size_t begin = 0, end = 0; begin < _signs.size(); begin = end) {
    for (end = begin + 1; isDrawnBefore(end);) ++end;
    if (end == begin + 1) continue;
    const Sign& first = _signs[begin];
    const float whole = first.step, part = whole / static_cast<float>(end - begin);
    // If they are read from the right, the first one is the farthest from where the letters are drawn.
    for (uint32_t i = first.firstLetter; first.level % 2 && i < first.lastLetter; ++i)
      _letters[i].offset.x -= whole - part;
    for (size_t i = begin; i < end; ++i) _signs[i].step = part;
  }
}

TextBlock::Line TextBlock::Measure(size_t begin, size_t end) const {
  Line line{begin, end};
  line.fromRight = begin < _signs.size() && _signs[begin].paragraphLevel % 2;
  while (line.end > begin && IsSpace(_signs[line.end - 1].code)) --line.end;
  for (size_t i = begin; i < line.end; ++i) line.width += _signs[i].step;
  return line;
}

std::vector<TextBlock::Line> TextBlock::Break(float width) const {
  std::vector<Line> lines;
  size_t begin = 0, lastBreak = 0;
  float reached = 0;
  for (size_t i = 0; i < _signs.size(); ++i) {
    const Sign& sign = _signs[i];
    if (sign.code == '\n') {
      lines.push_back(Measure(begin, i));
      begin = lastBreak = i + 1;
      reached = 0;
      continue;
    }
    if (sign.breaks) lastBreak = i;
    // Slightly wider is still fine, because sizes are whole numbers.
    if (width > 0 && reached + sign.step > width * 1.0005f && !IsSpace(sign.code) && i > begin) {
      const size_t end = lastBreak > begin ? lastBreak : i;
      lines.push_back(Measure(begin, end));
      begin = lastBreak = end;
      reached = 0;
      for (size_t again = begin; again < i; ++again) reached += _signs[again].step;
    }
    reached += sign.step;
  }
  lines.push_back(Measure(begin, _signs.size()));
  return lines;
}

std::vector<TextBlock::Line> TextBlock::BreakEvenly(float width) const {
  std::vector<Line> lines = Break(width);
  if (lines.size() == 1) return lines;
  constexpr float closeEnough = 0.25f;
  for (float little = 0; width - little > closeEnough;) {
    const float middle = (little + width) / 2;
    std::vector<Line> narrower = Break(middle);
    if (narrower.size() > lines.size() || CutsWord(narrower)) {
      little = middle;
    } else {
      width = middle;
      lines = std::move(narrower);
    }
  }
  return lines;
}

bool TextBlock::CutsWord(const std::vector<Line>& lines) const {
  return std::ranges::any_of(lines, [this](const Line& line) {
    return line.begin > 0 && line.begin < _signs.size() && !_signs[line.begin].breaks &&
           _signs[line.begin - 1].code != '\n';
  });
}

void TextBlock::Place(const std::vector<Line>& lines) {
  _fromLeft.clear();
  if (std::ranges::any_of(_signs, [](const Sign& sign) { return sign.level > 0; })) Order(lines);
  for (size_t i = 0; i < lines.size(); ++i) {
    const Line& line = lines[i];
    float left = 0, right = 0;
    for (size_t at = line.begin; at < line.end; ++at) {
      Sign& sign = _signs[_fromLeft.empty() ? at : _fromLeft[at]];
      sign.x = right;
      right += sign.step;
    }
    // Blanks at the end of a line stick out.
    const size_t next = i + 1 < lines.size() ? lines[i + 1].begin : _signs.size();
    for (size_t blank = line.end; blank < next; ++blank) {
      const float step = _signs[blank].step;
      _signs[blank].x = line.fromRight ? left -= step : std::exchange(right, right + step);
    }
  }
}

void TextBlock::Order(const std::vector<Line>& lines) {
  _fromLeft.resize(_signs.size());
  std::vector<UBiDiLevel> levels;
  std::vector<int32_t> order;
  for (const Line& line : lines) {
    levels.clear();
    for (size_t at = line.begin; at < line.end; ++at) levels.push_back(_signs[at].level);
    order.resize(levels.size());
    ubidi_reorderVisual(levels.data(), static_cast<int32_t>(levels.size()), order.data());
    for (size_t i = 0; i < order.size(); ++i) _fromLeft[line.begin + i] = line.begin + order[i];
  }
}

std::string TextBlock::StripMarkup(const std::string& text) {
  std::string plain;
  for (size_t i = 0; i < text.size();) {
    const size_t length = text[i] == '[' ? ReadCode(std::string_view(text).substr(i)).length : 0;
    if (length == 0) plain += text[i];
    i += std::max<size_t>(length, 1);
  }
  return plain == text ? plain : StripMarkup(plain);  // removing a code may have formed a new one
}
