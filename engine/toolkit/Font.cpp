#include "engine/toolkit/Font.h"

#include <ft2build.h>
#include <hb-ft.h>
#include <hb-ot.h>

#include <filesystem>
#include FT_FREETYPE_H
#include FT_ADVANCES_H
#include FT_GLYPH_H
#include FT_STROKER_H

#include "engine/base/Log.h"
#include "engine/content/Resources.h"
#include "engine/device/Culture.h"
#include "engine/drawing/Graphics.h"
#include "json/Parser.h"

namespace {

FT_Library Library() {
  static const FT_Library library = [] {
    FT_Library made = nullptr;
    FT_Init_FreeType(&made);
    return made;
  }();
  return library;
}

// Font files of the system by their names, wherever its packages put them.
std::string PathOf(const std::string& file) {
  static const auto files = [] {
    std::unordered_map<std::string, std::string> found;
    std::error_code problem;
    std::filesystem::recursive_directory_iterator entry("/usr/share/fonts", problem);
    for (; !problem && entry != std::filesystem::recursive_directory_iterator(); entry.increment(problem)) {
      found.emplace(entry->path().filename().string(), entry->path().string());
    }
    return found;
  }();
  const auto path = files.find(file);
  return path == files.end() ? "" : path->second;
}

struct Face {
  std::string file;
  int32_t index = 0;
  FT_Face face = nullptr;              // null for a file that cannot be read
  std::shared_ptr<hb_font_t> shaping;  // made when letters first need kerning
  std::unordered_map<uint64_t, float> kerning;
};

std::vector<Face>& Faces() {
  static std::vector<Face> faces;
  return faces;
}

int32_t OpenFace(const std::string& file, int32_t index) {
  std::vector<Face>& faces = Faces();
  for (size_t i = 0; i < faces.size(); ++i) {
    if (faces[i].file == file && faces[i].index == index) return static_cast<int32_t>(i);
  }
  Face face{file, index};
  const std::string path = PathOf(file);
  if (path.empty() || FT_New_Face(Library(), path.c_str(), index, &face.face) != 0) {
    Log::Error("There is no font file \"" + file + "\"");
  }
  faces.push_back(face);
  return static_cast<int32_t>(faces.size()) - 1;
}

// --- the sheet that all letters are drawn on

class GlyphSheet final : public Texture {
 public:
  static constexpr int32_t Size = 2048;

  GlyphSheet() : Texture(Size, Size) {}

  // A free place; null when the sheet is full.
  std::optional<glm::ivec2> Place(int32_t width, int32_t height) {
    // Rows hold letters of about one height.
    for (Row& row : _rows) {
      if (height <= row.height && row.height <= height + height / 4 + 2 && row.end + width <= Size) {
        const glm::ivec2 place(row.end, row.y);
        row.end += width;
        return place;
      }
    }
    const int32_t y = _rows.empty() ? 0 : _rows.back().y + _rows.back().height;
    if (y + height > Size || width > Size) return std::nullopt;
    _rows.push_back({y, height, width});
    return glm::ivec2(0, y);
  }

  void Put(glm::ivec2 place, int32_t width, int32_t height, std::vector<uint8_t> pixels) {
    _pending.push_back({place, width, height, std::move(pixels)});
  }

  void Empty() {
    _rows.clear();
    _pending.clear();
  }

  uint32_t OnDevice() const override {
    if (!Graphics::IsOpen()) return 0;
    if (!_onDevice) {
      const std::vector<uint8_t> clear(static_cast<size_t>(Size) * Size);
      _onDevice = Graphics::MakeTexture(PixelFormat::R8, Size, Size, clear.data());
    }
    for (const Part& part : std::exchange(_pending, {})) {
      Graphics::UpdateTexture(_onDevice, part.place.x, part.place.y, part.width, part.height,
                              part.pixels.data(), PixelFormat::R8);
    }
    return _onDevice;
  }
  Image ReadImage() const override { return {}; }

 private:
  struct Row {
    int32_t y, height, end;
  };
  struct Part {
    glm::ivec2 place;
    int32_t width, height;
    std::vector<uint8_t> pixels;
  };
  std::vector<Row> _rows;
  mutable std::vector<Part> _pending;
};

GlyphSheet& TheSheet() {
  static auto* sheet = new GlyphSheet;  // for the whole run: labels everywhere hold on to it
  return *sheet;
}

struct GlyphKey {
  int32_t face;
  uint32_t glyph;
  int32_t size;  // in 64ths of a pixel
  int32_t look;  // phase and outline
  bool operator==(const GlyphKey&) const = default;
};
struct GlyphHash {
  size_t operator()(const GlyphKey& key) const {
    uint64_t hash = static_cast<uint64_t>(key.face) << 32 | key.glyph;
    hash = hash * 0x9E3779B97F4A7C15u ^
           (static_cast<uint64_t>(key.size) << 32 | static_cast<uint32_t>(key.look));
    return static_cast<size_t>(hash * 0x9E3779B97F4A7C15u >> 16);
  }
};
// Digits as high as capitals, where a font has them besides its usual ones.
uint32_t HighDigit(FT_Face face, uint32_t glyph) {
  char name[64];
  if (!FT_HAS_GLYPH_NAMES(face) || FT_Get_Glyph_Name(face, glyph, name, sizeof name - 3) != 0) return glyph;
  const uint32_t high = FT_Get_Name_Index(face, std::strcat(name, ".lf"));
  return high ? high : glyph;
}

float MeasureKerning(Face& face, char32_t left, char32_t right) {
  if (!face.shaping) {
    face.shaping.reset(hb_ft_font_create_referenced(face.face), hb_font_destroy);
    hb_font_set_scale(face.shaping.get(), face.face->units_per_EM, face.face->units_per_EM);
    hb_ot_font_set_funcs(face.shaping.get());
  }
  constexpr hb_feature_t features[] = {{HB_TAG('l', 'i', 'g', 'a'), 0, 0, HB_FEATURE_GLOBAL_END},
                                       {HB_TAG('c', 'l', 'i', 'g'), 0, 0, HB_FEATURE_GLOBAL_END},
                                       {HB_TAG('c', 'a', 'l', 't'), 0, 0, HB_FEATURE_GLOBAL_END}};
  const std::unique_ptr<hb_buffer_t, void (*)(hb_buffer_t*)> pair(hb_buffer_create(), hb_buffer_destroy);
  const uint32_t codes[] = {left, right};
  const auto widthOf = [&](int count) {
    hb_buffer_reset(pair.get());
    hb_buffer_add_utf32(pair.get(), codes, count, 0, count);
    hb_buffer_guess_segment_properties(pair.get());
    hb_shape(face.shaping.get(), pair.get(), features, std::size(features));
    return hb_buffer_get_glyph_positions(pair.get(), nullptr)[0].x_advance;
  };
  return static_cast<float>(widthOf(2) - widthOf(1)) / static_cast<float>(face.face->units_per_EM);
}

std::unordered_map<GlyphKey, Font::Glyph, GlyphHash> glyphs;
int32_t sheetNumber = 1;

// The letter's bitmap with its place; empty for a blank.
FT_BitmapGlyph Render(FT_Face face, const GlyphKey& key, int32_t phase, float outline) {
  FT_Set_Char_Size(face, 0, key.size, 72, 72);
  if (FT_Load_Glyph(face, key.glyph, FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT) != 0) return nullptr;
  FT_Glyph glyph = nullptr;
  if (FT_Get_Glyph(face->glyph, &glyph) != 0) return nullptr;
  if (outline > 0) {
    FT_Stroker stroker = nullptr;
    FT_Stroker_New(Library(), &stroker);
    FT_Stroker_Set(stroker, static_cast<FT_Fixed>(outline * 64), FT_STROKER_LINECAP_ROUND,
                   FT_STROKER_LINEJOIN_ROUND, 0);
    FT_Glyph_StrokeBorder(&glyph, stroker, false, true);
    FT_Stroker_Done(stroker);
  }
  FT_Vector shift{phase * 16, 0};
  if (FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, &shift, true) != 0) {
    FT_Done_Glyph(glyph);
    return nullptr;
  }
  return reinterpret_cast<FT_BitmapGlyph>(glyph);
}

}  // namespace

Font::Font(const Json::Value& description) {
  const std::pair<const char*, FontStyle> styles[] = {{"regular", FontStyle::Normal},
                                                      {"bold", FontStyle::Bold},
                                                      {"italic", FontStyle::Italic},
                                                      {"boldItalic", FontStyle::BoldAndItalic}};
  for (const auto& [name, style] : styles) {
    for (const Json::Value file : description[name].Elements()) {
      Source source{file.IsString() ? file.Text() : file["file"].Text(), {}};
      for (const auto [language, face] : file["faces"].Members())
        source.faces.emplace_back(language, face.AsInt());
      _sources[static_cast<size_t>(style)].push_back(std::move(source));
    }
  }
  if (_sources[0].empty()) throw std::runtime_error("a font needs \"regular\", a list of files");
  for (const auto [named, ink] : description["inks"].Members()) {
    const std::optional<Color> from = Color::Parse(named), to = Color::Parse(ink.View());
    if (!from || !to) throw std::runtime_error("\"inks\" leads from colors to colors");
    _inks.emplace_back(*from, *to);
  }
}

Color Font::InkFor(Color named) const {
  const auto found = std::ranges::find(_inks, named, &std::pair<Color, Color>::first);
  return found == _inks.end() ? named : found->second;
}

int32_t Font::FaceOf(const Source& source) const {
  for (const auto& [language, face] : source.faces) {
    if (_culture.starts_with(language)) return OpenFace(source.file, face);
  }
  return OpenFace(source.file, source.faces.empty() ? 0 : source.faces.front().second);
}

const Font::Letter& Font::Find(char32_t code, FontStyle style) const {
  if (_culture != Culture::Name()) {
    _culture = Culture::Name();
    _letters = {};
  }
  const auto [letter, isNew] = _letters[static_cast<size_t>(style)].try_emplace(code);
  if (isNew) letter->second = Look(code, style);
  return letter->second;
}

Font::Letter Font::Look(char32_t code, FontStyle style) const {
  // What a style lacks comes from the regular files.
  for (const size_t wanted :
       {static_cast<size_t>(style), size_t{style == FontStyle::BoldAndItalic}, size_t{0}}) {
    for (const Source& source : _sources[wanted]) {
      const int32_t index = FaceOf(source);
      const FT_Face face = Faces()[index].face;
      uint32_t glyph = face ? FT_Get_Char_Index(face, code) : 0;
      if (!glyph) continue;
      if (code >= '0' && code <= '9') glyph = HighDigit(face, glyph);
      FT_Fixed advance = 0;
      FT_Get_Advance(face, glyph, FT_LOAD_NO_SCALE, &advance);
      return {index, glyph, code, static_cast<float>(advance) / static_cast<float>(face->units_per_EM)};
    }
  }
  // French parts its thousands by a narrow blank that never breaks, which few fonts have.
  if (code == U'\u202F') {
    const Letter blank = Look(U' ', style);
    return {blank.face, blank.glyph, code, blank.advance * 0.7f};
  }
  return code == U'\uFFFD' || code < 32 ? Letter() : Look(U'\uFFFD', style);
}

float Font::Kerning(const Letter& left, const Letter& right) {
  constexpr char32_t firstWithout = 0x2E80;  // from here on signs stand in squares
  const auto kerned = [](char32_t code) {
    return code > ' ' && code < firstWithout && (code < '0' || code > '9');
  };
  if (left.face != right.face || left.face < 0 || !kerned(left.code) || !kerned(right.code)) return 0;
  Face& face = Faces()[left.face];
  const auto [known, isNew] = face.kerning.try_emplace(uint64_t{left.code} << 32 | right.code);
  if (isNew) known->second = MeasureKerning(face, left.code, right.code);
  return known->second;
}

const Font::Glyph& Font::Draw(const Letter& letter, float pixels, int32_t phase, float outline) {
  const GlyphKey key{letter.face, letter.glyph, RoundToInt(pixels * 64),
                     phase + 4 * RoundToInt(outline * 64)};
  if (const auto known = glyphs.find(key); known != glyphs.end()) return known->second;

  static const Glyph blank{};
  const FT_Face face = letter.face < 0 ? nullptr : Faces()[letter.face].face;
  const FT_BitmapGlyph drawn = face ? Render(face, key, phase, outline) : nullptr;
  if (!drawn) return blank;
  Glyph glyph;
  const FT_Bitmap& bitmap = drawn->bitmap;
  if (bitmap.width > 0 && bitmap.rows > 0) {
    // With a clear edge, so that filtering meets no neighbour.
    const auto width = static_cast<int32_t>(bitmap.width) + 2, height = static_cast<int32_t>(bitmap.rows) + 2;
    std::optional<glm::ivec2> place = TheSheet().Place(width, height);
    if (!place) {
      ForgetSheet();
      place = TheSheet().Place(width, height);
    }
    if (place) {
      std::vector<uint8_t> bytes(static_cast<size_t>(width) * height);
      for (int32_t row = 0; row < height - 2; ++row) {
        std::memcpy(&bytes[static_cast<size_t>(height - 2 - row) * width + 1],
                    bitmap.buffer + static_cast<ptrdiff_t>(row) * bitmap.pitch, bitmap.width);
      }
      TheSheet().Put(*place, width, height, std::move(bytes));
      constexpr float whole = GlyphSheet::Size;
      const auto w = static_cast<float>(width), h = static_cast<float>(height);
      glyph.uv = {static_cast<float>(place->x) / whole, static_cast<float>(place->y) / whole, w / whole,
                  h / whole};
      glyph.covers = {static_cast<float>(drawn->left - 1), static_cast<float>(drawn->top) + 1 - h, w, h};
    }
  }
  FT_Done_Glyph(&const_cast<FT_BitmapGlyph>(drawn)->root);
  return glyphs[key] = glyph;
}

Ref<Texture> Font::Sheet() {
  return &TheSheet();
}

int32_t Font::SheetNumber() {
  return sheetNumber;
}

void Font::ForgetSheet() {
  TheSheet().Empty();
  glyphs.clear();
  ++sheetNumber;
}

static const ResourceLoader loader(typeid(Font), ".font.json", [](const std::string&, std::string bytes) {
  return std::make_unique<Font>(Json::Parser::Parse(bytes));
});
