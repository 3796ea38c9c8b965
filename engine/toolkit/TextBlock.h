#pragma once

#include "engine/toolkit/Font.h"

// A text with its markup understood, broken into lines. Everything is measured in parts of the font's size,
// so that it can be laid out for any size without being read again.
//
//   [RRGGBB] [RRGGBBAA]   a color, until [-] or the next one
//   [b] [/b] [i] [/i]     bold, italic
//   [url=...] [/url]      a link
//
// Other text in brackets stays as it is.
class TextBlock {
 public:
  struct Sign {
    char32_t code = 0;
    Font::Letter letter;
    std::optional<Color> color;
    int32_t link = -1;
    uint32_t source = 0;  // where it begins in the text
    float step = 0;       // to the next sign
    bool breaks = false;  // a line may begin here
  };
  struct Line {
    size_t begin = 0, end = 0;
    float width = 0;
  };
  // From one base line to the next.
  static constexpr float LineHeight = 1.25f;
  // From the top of a line to its base line: capital letters stand in its middle.
  static constexpr float Ascent = 0.98f;

  void Read(const std::string& text, const Font& font, FontStyle style, bool markup, float spacing);
  // Lines no wider than that; words that are too long are cut. 0 breaks only where the text does.
  std::vector<Line> Break(float width) const;

  const std::vector<Sign>& Signs() const { return _signs; }
  const std::vector<std::string>& Links() const { return _links; }
  bool Empty() const { return _signs.empty(); }

  static std::string StripMarkup(const std::string& text);

 private:
  void FindBreaks();
  Line Measure(size_t begin, size_t end) const;

  std::vector<Sign> _signs;
  std::vector<std::string> _links;
};
