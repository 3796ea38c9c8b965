#pragma once

#include "engine/drawing/Texture.h"

JSON_ENUM(FontStyle, Normal, Bold, Italic, BoldAndItalic);

// A list of the system's font files. Each letter comes from the first file that has it. Chinese, Japanese and
// Korean share many signs, but draw them differently; "faces" says which face of a file belongs to which
// language. A "*" stands for all files with such names, one for each script.
//
//   "Fonts/Text.font.json"
//   {"regular": ["OpenSans-Regular.ttf", {"file": "NotoSansCJK-Regular.ttc", "faces": {"ja": 0, "ko": 1}},
//                "NotoSans*-Regular.ttf"],
//    "bold": [...], "italic": [...], "boldItalic": [...], "inks": {"#FF0000": "#E8795A"}}
//
// Each letter is drawn once for each size, and kept in one sheet that all fonts share.
class Font final : public Asset {
 public:
  explicit Font(const Json::Value& description);

  // A letter or accent as it is drawn. Its measures are relative to the font's size.
  struct Letter {
    int32_t face = 0;
    uint32_t glyph = 0;
    uint32_t sign = 0;  // place in the word of the sign that it draws, perhaps together with the next ones
    float advance = 0;
    Vec2 offset{0};
  };
  // The letters to draw for a word, from left to right: joined, accented and spaced as their script requires.
  const std::vector<Letter>& Write(std::u32string_view word, FontStyle style, bool fromRight = false) const;

  // The color to use where a text names this one: the same, unless "inks" replaces it.
  Color InkFor(Color named) const;

  // A drawn letter, in pixels from its place on the base line.
  struct Glyph {
    Rect uv;
    Rect covers;
  };
  // `phase` moves the letter right by quarters of a pixel. `outline` makes it that many pixels thicker.
  static const Glyph& Draw(const Letter& letter, float pixels, int32_t phase, float outline);

  static Ref<Texture> Sheet();
  // Increases when the sheet was full and starts again. What was drawn from it must then be drawn again.
  static int32_t SheetNumber();
  static void ForgetSheet();

 private:
  struct Source {
    std::string file;
    std::vector<std::pair<std::string, int32_t>> faces;  // by the beginning of a culture's name
    bool isOneOfMany = false;                            // named by a "*"
  };
  struct WordHash {
    using is_transparent = void;
    size_t operator()(std::u32string_view word) const {
      size_t hash = word.size();
      for (const char32_t code : word) hash = (hash ^ code) * 0x9E3779B97F4A7C15u;
      return hash ^ hash >> 32;
    }
  };
  using Words = std::unordered_map<std::u32string, std::vector<Letter>, WordHash, std::equal_to<>>;

  int32_t FaceOf(const Source& source) const;
  int32_t FindFace(std::u32string_view letter, FontStyle style, int32_t before) const;
  std::vector<int32_t> FindFaces(std::u32string& word, FontStyle style) const;
  std::vector<Letter> Shape(std::u32string word, FontStyle style, bool fromRight) const;

  std::array<std::vector<Source>, 4> _sources;  // by style
  std::vector<std::pair<Color, Color>> _inks;
  mutable std::array<Words, 8> _words;  // by style and direction
  mutable size_t _kept = 0;             // how many letters they contain together
  mutable std::string _culture;         // for which they were written
};
