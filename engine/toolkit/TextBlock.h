#pragma once

#include "engine/toolkit/Font.h"

// A text whose markup has been read, broken into lines. All measures are relative to the font's size, so that
// it can be laid out for any size without being read again.
//
//   [RRGGBB] [RRGGBBAA]   a color, until [-] or the next one
//   [b] [/b] [i] [/i]     bold, italic
//   [url=...] [/url]      a link
//
// Other text in brackets stays as it is.
class TextBlock {
 public:
  // What a reader sees as one letter, including its accents.
  struct Sign {
    char32_t code = 0;  // the first one
    FontStyle style = FontStyle::Normal;
    std::optional<Color> color;
    int32_t link = -1;
    uint32_t source = 0;                       // where it begins in the text
    uint32_t firstLetter = 0, lastLetter = 0;  // the last one is excluded
    float step = 0;                            // how wide it is
    float x = 0;                               // its place in its line
    uint8_t level = 0, paragraphLevel = 0;     // odd if it is read from right to left
    bool breaks = false;                       // a line may begin here
    bool goesOn = false;                       // it is part of the one before

    float Start() const { return level % 2 ? x + step : x; }
    float End() const { return level % 2 ? x : x + step; }
  };
  struct Line {
    size_t begin = 0, end = 0;
    float width = 0;
    bool fromRight = false;
  };
  // From one base line to the next.
  static constexpr float LineHeight = 1.25f;
  // From the top of a line to its base line. This puts capital letters in the middle of the line.
  static constexpr float Ascent = 0.98f;

  void Read(const std::string& text, const Font& font, FontStyle style, bool markup, float spacing);
  // Lines of at most this width. Words that are too long are cut. With 0, only the text's own breaks count.
  std::vector<Line> Break(float width) const;
  // The same number of lines, but of similar lengths, so that no word is left alone.
  std::vector<Line> BreakEvenly(float width) const;
  bool CutsWord(const std::vector<Line>& lines) const;
  // Gives the signs of these lines their places, in the order that each script is read in.
  void Place(const std::vector<Line>& lines);

  const std::vector<Sign>& Signs() const { return _signs; }
  // The sign at this place, if signs are counted from left to right.
  const Sign& FromLeft(size_t place) const { return _signs[_fromLeft.empty() ? place : _fromLeft[place]]; }
  std::span<const Font::Letter> LettersOf(const Sign& sign) const {
    return std::span(_letters).subspan(sign.firstLetter, sign.lastLetter - sign.firstLetter);
  }
  const std::vector<std::string>& Links() const { return _links; }
  bool Empty() const { return _signs.empty(); }

  static std::string StripMarkup(const std::string& text);

 private:
  void FindBreaks();
  void FindLetters();
  void Write(const Font& font, float spacing);
  void ShareWidths();
  void Order(const std::vector<Line>& lines);
  Line Measure(size_t begin, size_t end) const;

  std::vector<Sign> _signs;
  std::vector<size_t> _fromLeft;  // empty if that is the order of reading
  std::vector<Font::Letter> _letters;
  std::vector<std::string> _links;
};
