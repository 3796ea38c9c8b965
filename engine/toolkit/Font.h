#pragma once

#include "engine/drawing/Texture.h"

JSON_ENUM(FontStyle, Normal, Bold, Italic, BoldAndItalic);

// A set of font files of the system that stand in for each other: a letter comes from the first one that has
// it. Chinese, Japanese and Korean share many signs that each writes in its own way; "faces" says which face
// of the file belongs to which language.
//
//   "Fonts/Text.font.json"
//   {"regular": ["OpenSans-Regular.ttf", {"file": "NotoSansCJK-Regular.ttc", "faces": {"ja": 0, "ko": 1}}],
//    "bold": [...], "italic": [...], "boldItalic": [...], "inks": {"#FF0000": "#E8795A"}}
//
// All letters are drawn once for each size and kept in one sheet that every font shares.
class Font final : public Asset {
 public:
  explicit Font(const Json::Value& description);

  // A letter, measured in parts of the font's size.
  struct Letter {
    int32_t face = -1;  // none when no file has it
    uint32_t glyph = 0;
    char32_t code = 0;
    float advance = 0;
  };
  const Letter& Find(char32_t code, FontStyle style) const;
  static float Kerning(const Letter& left, const Letter& right);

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
  };
  int32_t FaceOf(const Source& source) const;
  Letter Look(char32_t code, FontStyle style) const;

  std::array<std::vector<Source>, 4> _sources;  // by style
  std::vector<std::pair<Color, Color>> _inks;
  mutable std::array<std::unordered_map<char32_t, Letter>, 4> _letters;
  mutable std::string _culture;  // that the letters were looked up for
};
