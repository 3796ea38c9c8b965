#include "engine/toolkit/Font.h"

#include <fnmatch.h>
#include <ft2build.h>
#include <hb-ft.h>
#include <hb-ot.h>
#define STB_RECT_PACK_IMPLEMENTATION
#define STBRP_STATIC
#include <stb/stb_rect_pack.h>
#include <unicode/uchar.h>
#include <unicode/uscript.h>

#include <filesystem>
#include FT_FREETYPE_H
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

// The system's font files by name, wherever their packages put them.
const std::map<std::string, std::string>& Files() {
  static const auto files = [] {
    std::map<std::string, std::string> found;
    std::error_code problem;
    std::filesystem::recursive_directory_iterator entry("/usr/share/fonts", problem);
    for (; !problem && entry != std::filesystem::recursive_directory_iterator(); entry.increment(problem)) {
      found.emplace(entry->path().filename().string(), entry->path().string());
    }
    return found;
  }();
  return files;
}

struct Face {
  FT_Face face = nullptr;              // null for a file that cannot be read
  std::shared_ptr<hb_font_t> shaping;  // made when something is first written with it
};

std::vector<Face>& Faces() {
  static std::vector<Face> faces;
  return faces;
}

int32_t OpenFace(const std::string& file, int32_t index) {
  static std::unordered_map<std::string, std::map<int32_t, int32_t>> opened;
  const auto [known, isNew] = opened[file].try_emplace(index, static_cast<int32_t>(Faces().size()));
  if (!isNew) return known->second;
  Face& face = Faces().emplace_back();
  if (FT_New_Face(Library(), Files().at(file).c_str(), index, &face.face) != 0)
    Log::Warning("The font file \"" + file + "\" cannot be read");
  return known->second;
}

hb_font_t* ShapingOf(Face& face) {
  if (!face.shaping) {
    face.shaping.reset(hb_ft_font_create_referenced(face.face), hb_font_destroy);
    hb_font_set_scale(face.shaping.get(), face.face->units_per_EM, face.face->units_per_EM);
    hb_ot_font_set_funcs(face.shaping.get());
  }
  return face.shaping.get();
}

// --- the sheet that all letters are drawn on

class GlyphSheet final : public Texture {
 public:
  static constexpr int32_t Size = 4096;  // the largest letters of a fight are 400 pixels high in 4K

  GlyphSheet() : Texture(Size, Size) { Empty(); }

  // A free place; null when the sheet is full.
  std::optional<glm::ivec2> Place(int32_t width, int32_t height) {
    stbrp_rect letter{.w = width, .h = height};
    if (!stbrp_pack_rects(&_free, &letter, 1)) return std::nullopt;
    return glm::ivec2(letter.x, letter.y);
  }

  void Put(glm::ivec2 place, int32_t width, int32_t height, std::vector<uint8_t> pixels) {
    _pending.push_back({place, width, height, std::move(pixels)});
  }

  void Empty() {
    stbrp_init_target(&_free, Size, Size, _nodes.data(), Size);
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
  struct Part {
    glm::ivec2 place;
    int32_t width, height;
    std::vector<uint8_t> pixels;
  };
  stbrp_context _free{};
  std::array<stbrp_node, Size> _nodes;
  mutable std::vector<Part> _pending;
};

GlyphSheet& TheSheet() {
  static auto* sheet = new GlyphSheet;  // never freed, because labels everywhere refer to it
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
std::unordered_map<GlyphKey, Font::Glyph, GlyphHash> glyphs;
int32_t sheetNumber = 1;

bool IsUnseen(char32_t code) {
  constexpr std::u32string_view blanks = U"\u115F\u1160\u3164\uFFA0";  // Korean ones, which take up room
  return blanks.find(code) == blanks.npos &&
         u_hasBinaryProperty(static_cast<UChar32>(code), UCHAR_DEFAULT_IGNORABLE_CODE_POINT);
}

bool IsColorOfSkin(char32_t code) {
  return code >= 0x1F3FB && code <= 0x1F3FF;
}

bool IsPicture(char32_t code) {
  return u_hasBinaryProperty(static_cast<UChar32>(code), UCHAR_EXTENDED_PICTOGRAPHIC);
}

// Whether the character is unassigned, or only has a private meaning.
bool MeansNothing(char32_t code) {
  return U_GET_GC_MASK(static_cast<UChar32>(code)) & (U_GC_CN_MASK | U_GC_CO_MASK);
}

// The character's script, as it appears in the names of font files for it.
std::string ScriptOf(char32_t code) {
  UErrorCode problem = U_ZERO_ERROR;
  std::string script = uscript_getName(uscript_getScript(static_cast<UChar32>(code), &problem));
  std::erase(script, '_');
  return script;
}

// Whether it is drawn onto the character before it.
bool IsMark(char32_t code) {
  constexpr char32_t first = 0x300;
  return code >= first && (U_GET_GC_MASK(static_cast<UChar32>(code)) & U_GC_M_MASK || IsUnseen(code));
}

// How many characters of a letter a file has, counted from its beginning.
size_t CountKnown(int32_t index, std::u32string_view letter) {
  const FT_Face face = index < 0 ? nullptr : Faces()[index].face;
  const auto lacks = [&](char32_t code) { return !IsUnseen(code) && FT_Get_Char_Index(face, code) == 0; };
  return face ? std::ranges::find_if(letter, lacks) - letter.begin() : 0;
}

bool IsAlphabet(hb_script_t script) {
  return script == HB_SCRIPT_INVALID || script == HB_SCRIPT_LATIN || script == HB_SCRIPT_GREEK ||
         script == HB_SCRIPT_CYRILLIC;
}

bool StandsInSquares(hb_script_t script) {
  return script == HB_SCRIPT_HAN || script == HB_SCRIPT_HIRAGANA || script == HB_SCRIPT_KATAKANA ||
         script == HB_SCRIPT_HANGUL;
}

void ShapeBuffer(hb_font_t* font, hb_buffer_t* buffer) {
  constexpr auto set = [](hb_tag_t tag, uint32_t value) {
    return hb_feature_t{tag, value, 0, HB_FEATURE_GLOBAL_END};
  };
  // Alphabets are written without ligatures, and with digits as high as capitals.
  constexpr hb_feature_t alphabet[] = {set(HB_TAG('l', 'i', 'g', 'a'), 0), set(HB_TAG('c', 'l', 'i', 'g'), 0),
                                       set(HB_TAG('c', 'a', 'l', 't'), 0),
                                       set(HB_TAG('l', 'n', 'u', 'm'), 1)};
  constexpr hb_feature_t squares[] = {set(HB_TAG('k', 'e', 'r', 'n'), 0)};
  const hb_script_t script = hb_buffer_get_script(buffer);
  if (StandsInSquares(script)) return hb_shape(font, buffer, squares, std::size(squares));
  if (!IsAlphabet(script)) return hb_shape(font, buffer, nullptr, 0);
  hb_shape(font, buffer, alphabet, std::size(alphabet));
  // Fonts with an old kerning table move both letters of a pair. Moving the first one is enough.
  uint32_t count = 0;
  hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &count);
  for (hb_glyph_position_t& place : std::span(places, count)) {
    if (place.x_advance > 0) place.x_advance -= std::exchange(place.x_offset, 0);
  }
}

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
  if (description["regular"].IsEmpty()) throw std::runtime_error("a font needs \"regular\", a list of files");
  for (const auto& [name, style] : styles) {
    std::vector<Source>& sources = _sources[static_cast<size_t>(style)];
    for (const Json::Value entry : description[name].Elements()) {
      const std::string wanted = entry.IsString() ? entry.Text() : entry["file"].Text();
      const bool isPattern = wanted.find('*') != wanted.npos;
      const size_t before = sources.size();
      for (const auto& [file, path] : Files()) {
        if (fnmatch(wanted.c_str(), file.c_str(), 0) != 0) continue;
        Source& source = sources.emplace_back(Source{file, {}, isPattern});
        for (const auto [language, face] : entry["faces"].Members())
          source.faces.emplace_back(language, face.AsInt());
      }
      // Only a warning, because other files have most of its letters. A pattern may match no file at all.
      if (!isPattern && sources.size() == before) Log::Warning("There is no font file \"" + wanted + "\"");
    }
  }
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

const std::vector<Font::Letter>& Font::Write(std::u32string_view word, FontStyle style,
                                             bool fromRight) const {
  constexpr size_t mostKept = 50000;  // letters; the game's own texts have fewer
  if (_culture != Culture::Name() || _kept > mostKept) {
    _culture = Culture::Name();
    _words = {};
    _kept = 0;
  }
  Words& words = _words[static_cast<size_t>(style) * 2 + fromRight];
  const auto known = words.find(word);
  if (known != words.end()) return known->second;
  _kept += word.size();
  return words.emplace(word, Shape(std::u32string(word), style, fromRight)).first->second;
}

// The first file that has a letter with all its accents, or else with the most of them; -1 if there is none.
int32_t Font::FindFace(std::u32string_view letter, FontStyle style, int32_t before) const {
  int32_t best = -1;
  size_t most = 0;
  const auto hasAll = [&](int32_t index) {
    const size_t count = CountKnown(index, letter);
    if (count > most) best = index, most = count;
    return most == letter.size();
  };
  std::vector<std::string> scripts{ScriptOf(letter.front())};
  if (letter.size() > 1) scripts.push_back(ScriptOf(letter.back()));
  const auto isNamedAfterThem = [&](const std::string& file) {
    return std::ranges::any_of(scripts, [&](const auto& script) { return file.find(script) != file.npos; });
  };
  // Looks into files with the script's name first, because opening all files would take long.
  for (const bool isLikely : {true, false}) {
    if (!isLikely && (best >= 0 || IsPicture(letter[0]))) break;  // emoji are newer than the other files
    // If a style lacks a letter, it comes from the regular files.
    size_t last = _sources.size();
    for (const size_t wanted :
         {static_cast<size_t>(style), size_t{style == FontStyle::BoldAndItalic}, size_t{0}}) {
      if (std::exchange(last, wanted) == wanted) continue;  // this was tried already
      for (const Source& source : _sources[wanted]) {
        if (isLikely && source.isOneOfMany && !isNamedAfterThem(source.file)) continue;
        // Signs that several scripts share come from the same file as the letters before them.
        if (hasAll(FaceOf(source)) || hasAll(std::exchange(before, -1))) return best;
      }
    }
  }
  return best;
}

// A file for each character of a word. Characters that no file has are replaced by a sign that says so.
std::vector<int32_t> Font::FindFaces(std::u32string& word, FontStyle style) const {
  std::ranges::replace_if(word, &MeansNothing, U'\uFFFD');
  if (word.size() > 1) std::ranges::replace_if(word, &IsColorOfSkin, U'\uFE0F');  // here all have one color
  std::vector<int32_t> faces;
  while (faces.size() < word.size()) {
    const size_t begin = faces.size();
    size_t end = begin + 1;
    while (end < word.size() && IsMark(word[end])) ++end;
    std::u32string_view letter = std::u32string_view(word).substr(begin, end - begin);
    const int32_t before = begin > 0 ? faces.back() : -1;
    int32_t face = FindFace(letter, style, before);
    for (const char32_t missing : {U'\uFFFD', U'?'}) {
      if (face >= 0) break;
      word[begin] = missing;
      letter = letter.substr(0, 1);
      face = FindFace(letter, style, before);
    }
    // Accents from another script are drawn by themselves.
    faces.resize(begin + std::max<size_t>(CountKnown(face, letter), 1), face);
  }
  return faces;
}

std::vector<Font::Letter> Font::Shape(std::u32string word, FontStyle style, bool fromRight) const {
  // French groups digits with a narrow no-break space, which few fonts have.
  const float part = word == U"\u202F" ? 0.7f : 1;
  if (part < 1) word = U" ";

  static hb_buffer_t* const buffer = hb_buffer_create();
  const std::vector<int32_t> faces = FindFaces(word, style);
  std::vector<Letter> letters;
  for (size_t begin = 0, end = 0; begin < word.size(); begin = end) {
    while (end < word.size() && faces[end] == faces[begin]) ++end;
    if (faces[begin] < 0) continue;
    Face& face = Faces()[faces[begin]];
    hb_buffer_reset(buffer);
    hb_buffer_add_utf32(buffer, reinterpret_cast<const uint32_t*>(word.data()), static_cast<int>(word.size()),
                        static_cast<uint32_t>(begin), static_cast<int>(end - begin));
    hb_buffer_set_direction(buffer, fromRight ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
    hb_buffer_guess_segment_properties(buffer);
    hb_font_t* font = ShapingOf(face);
    ShapeBuffer(font, buffer);

    uint32_t count = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &count);
    const auto inEms = [em = static_cast<float>(face.face->units_per_EM)](hb_position_t units) {
      return static_cast<float>(units) / em;
    };
    const auto at = letters.insert(fromRight ? letters.begin() : letters.end(), count, Letter());
    for (uint32_t i = 0; i < count; ++i) {
      // The letter's own width and the kerning are rounded separately, so that line breaks stay as they were.
      const hb_position_t alone = hb_font_get_glyph_h_advance(font, infos[i].codepoint);
      const float advance = inEms(alone) + inEms(places[i].x_advance - alone);
      at[i] = {faces[begin],
               infos[i].codepoint,
               infos[i].cluster,
               advance * part,
               {inEms(places[i].x_offset), inEms(places[i].y_offset)}};
    }
  }
  // Leaves out stacked accents that would reach into other lines, or far over their neighbors.
  constexpr float highest = 0.5f, furthestOn = 0.8f, furthestBack = 2;
  std::erase_if(letters, [fromRight](const Letter& letter) {
    const float on = fromRight ? -letter.offset.x : letter.offset.x;
    return letter.advance <= 0 &&
           (std::abs(letter.offset.y) > highest || on > furthestOn || on < -furthestBack);
  });
  return letters;
}

const Font::Glyph& Font::Draw(const Letter& letter, float pixels, int32_t phase, float outline) {
  const GlyphKey key{letter.face, letter.glyph, RoundToInt(pixels * 64),
                     phase + 4 * RoundToInt(outline * 64)};
  if (const auto known = glyphs.find(key); known != glyphs.end()) return known->second;

  static const Glyph blank{};
  const FT_BitmapGlyph drawn = Render(Faces()[letter.face].face, key, phase, outline);
  if (!drawn) return blank;
  Glyph glyph;
  const FT_Bitmap& bitmap = drawn->bitmap;
  if (bitmap.width > 0 && bitmap.rows > 0) {
    // Leaves an empty edge, so that filtering does not mix in the neighbors.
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
