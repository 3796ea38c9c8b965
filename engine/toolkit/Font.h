#pragma once

#include "engine/drawing/Texture.h"

JSON_ENUM(FontStyle, Normal, Bold, Italic, BoldAndItalic);

// A set of font files of the system that stand in for each other: a letter comes from the first one that has
// it. Chinese, Japanese and Korean share many signs that each writes in its own way; "faces" says which face
// of the file belongs to which language. A "*" stands for all files with such names, one for each script.
//
//   "Fonts/Text.font.json"
//   {"regular": ["OpenSans-Regular.ttf", {"file": "NotoSansCJK-Regular.ttc", "faces": {"ja": 0, "ko": 1}},
//                "NotoSans*-Regular.ttf"],
//    "bold": [...], "italic": [...], "boldItalic": [...], "inks": {"#FF0000": "#E8795A"}}
//
// All letters are drawn once for each size and kept in one sheet that every font shares.
class Font final : public Asset {
 public:
  explicit Font(const Json::Value& description);

  // A letter or mark as it is drawn, measured in parts of the font's size.
  struct Letter {
    int32_t face = 0;
    uint32_t glyph = 0;
    uint32_t sign = 0;  // which one of the word it stands for, together with those after it
    float advance = 0;
    Vec2 offset{0};
  };
  // What a word is written with, from left to right: letters join, carry their marks and close up as their
  // script has it.
  const std::vector<Letter>& Write(std::u32string_view word, FontStyle style, bool fromRight = false) const;

  // What a color that a text names is written with: itself, unless "inks" has another for it.
  Color InkFor(Color named) const;

  // A drawn letter, in pixels from its place on the base line.
  struct Glyph {
    Rect uv;
    Rect covers;
  };
  // `phase` counts quarters of a pixel that the letter stands further right; `outline` is how many pixels
  // fatter it is.
  static const Glyph& Draw(const Letter& letter, float pixels, int32_t phase, float outline);

  static Ref<Texture> Sheet();
  // Grows when the sheet was full and begins anew: what was drawn from it has to be drawn again.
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
  mutable size_t _kept = 0;             // how long they are together
  mutable std::string _culture;         // that they were written for
};
