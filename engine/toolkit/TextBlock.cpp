#include "engine/toolkit/TextBlock.h"

#include <unicode/brkiter.h>
#include <unicode/utf8.h>

namespace {

// What a code in brackets means.
struct Code {
  enum Kind { None, Paint, PaintBack, Bold, BoldEnd, Italic, ItalicEnd, Link, LinkEnd } kind = None;
  size_t length = 0;
  Color color;
  std::string_view link;
};

Code ReadCode(std::string_view text) {
  const size_t end = text.find(']');
  if (end == text.npos) return {};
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
    Sign sign;
    sign.source = static_cast<uint32_t>(i);
    UChar32 code = 0;
    U8_NEXT_OR_FFFD(reinterpret_cast<const uint8_t*>(text.data()), i, length, code);
    if (code == '\r') continue;
    sign.code = static_cast<char32_t>(code);
    const FontStyle look = static_cast<FontStyle>((bold ? 1 : 0) + (italic ? 2 : 0));
    if (code != '\n') sign.letter = font.Find(code == '\t' ? U' ' : sign.code, look);
    if (!colors.empty()) sign.color = colors.back();
    sign.link = link;
    sign.step = code == '\n' ? 0 : sign.letter.advance + spacing;
    if (!_signs.empty()) _signs.back().step += Font::Kerning(_signs.back().letter, sign.letter);
    _signs.push_back(sign);
  }
  FindBreaks();
}

// By the rules of each script: between words, and in Chinese and Japanese nearly everywhere.
void TextBlock::FindBreaks() {
  const bool plain = std::ranges::all_of(_signs, [](const Sign& sign) { return sign.code < 0x2000; });
  if (plain) {
    for (size_t i = 1; i < _signs.size(); ++i) {
      const char32_t before = _signs[i - 1].code;
      _signs[i].breaks = (before == ' ' || before == '-' || before == '\t') && !IsSpace(_signs[i].code);
    }
    return;
  }
  UErrorCode problem = U_ZERO_ERROR;
  static const std::unique_ptr<icu::BreakIterator> rules(
      icu::BreakIterator::createLineInstance(icu::Locale::getRoot(), problem));
  if (!rules) return;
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

TextBlock::Line TextBlock::Measure(size_t begin, size_t end) const {
  while (end > begin && IsSpace(_signs[end - 1].code)) --end;
  Line line{begin, end};
  for (size_t i = begin; i < end; ++i) line.width += _signs[i].step;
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
    // A hair wider is still fine: sizes are whole numbers.
    if (width > 0 && reached + sign.letter.advance > width * 1.0005f && !IsSpace(sign.code) && i > begin) {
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

std::string TextBlock::StripMarkup(const std::string& text) {
  std::string plain;
  for (size_t i = 0; i < text.size();) {
    const size_t length = text[i] == '[' ? ReadCode(std::string_view(text).substr(i)).length : 0;
    if (length == 0) plain += text[i];
    i += std::max<size_t>(length, 1);
  }
  return plain == text ? plain : StripMarkup(plain);  // what was apart may be a code now
}
