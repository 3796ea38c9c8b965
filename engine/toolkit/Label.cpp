#include "engine/toolkit/Label.h"

#include "engine/content/Resources.h"
#include "engine/drawing/Graphics.h"
#include "engine/drawing/Shader.h"
#include "engine/toolkit/Panel.h"
#include "engine/toolkit/UIRoot.h"

static const Json::Registered<Label> registered;

void Label::Describe(Type<Label>& type) {
  type.Base<Widget>();
  type.Field("text", &Label::_text);
  type.Field("font", &Label::_font);
  type.Field("fontSize", &Label::_fontSize);
  type.Field("style", &Label::_style);
  type.Field("alignment", &Label::_alignment);
  type.Field("overflow", &Label::_overflow);
  type.Field("maxLines", &Label::_maxLines);
  type.Field("spacing", &Label::_spacing);
  type.Field("markup", &Label::_markup);
  type.Field("gradient", &Label::_gradient);
  type.Field("gradientTop", &Label::_gradientTop);
  type.Field("gradientBottom", &Label::_gradientBottom);
  type.Field("effect", &Label::_effect);
  type.Field("effectColor", &Label::_effectColor);
  type.Field("effectDistance", &Label::_effectDistance);
  type.Field("keepCrisp", &Label::_keepCrisp);
}

void Label::OnCreated() {
  Widget::OnCreated();
  LayOut();
}

// --- settings

void Label::SetText(std::string text) {
  if (text == _text && _read) return;
  _text = std::move(text);
  TextChanged();
}

void Label::TextChanged() {
  _read = false;
  _laidOut = false;
  LayOut();
  MarkChanged();
}

Ref<Font> Label::UsedFont() const {
  static Ref<Font> usual;
  if (_font) return _font;
  if (!usual) usual = Resources::Load<Font>("Fonts/Text");
  return usual;
}

void Label::SetFont(Ref<Font> font) {
  if (font == _font) return;
  _font = std::move(font);
  TextChanged();
}
void Label::SetFontSize(int32_t size) {
  if (std::exchange(_fontSize, size) != size) TextChanged();
}
void Label::SetStyle(FontStyle style) {
  if (std::exchange(_style, style) != style) TextChanged();
}
void Label::SetAlignment(TextAlignment alignment) {
  if (std::exchange(_alignment, alignment) == alignment) return;
  _laidOut = false;  // centered lines are broken differently
  MarkChanged();
}
void Label::SetOverflow(TextOverflow overflow) {
  if (std::exchange(_overflow, overflow) != overflow) TextChanged();
}
void Label::SetMarkup(bool markup) {
  if (std::exchange(_markup, markup) != markup) TextChanged();
}
void Label::SetGradient(bool gradient) {
  if (std::exchange(_gradient, gradient) != gradient) MarkChanged();
}
void Label::SetGradientColors(Color top, Color bottom) {
  _gradientTop = top;
  _gradientBottom = bottom;
  MarkChanged();
}
void Label::SetEffect(TextEffect effect) {
  if (std::exchange(_effect, effect) != effect) MarkChanged();
}
void Label::SetEffectColor(Color color) {
  if (std::exchange(_effectColor, color) != color) MarkChanged();
}
void Label::SetEffectDistance(Vec2 distance) {
  if (std::exchange(_effectDistance, distance) != distance) MarkChanged();
}
void Label::SetKeepsCrisp(bool keep) {
  if (std::exchange(_keepCrisp, keep) != keep) MarkChanged();
}

void Label::SetSize(int32_t width, int32_t height) {
  const WidgetSize before{Width(), Height()};
  Widget::SetSize(width, height);
  if (_layingOut || before == WidgetSize{Width(), Height()}) return;
  _laidOut = false;
  LayOut();
}

// --- layout

// Text is cut off between words, unless the next word is so long that half of the line would stay empty.
static void FillUp(TextBlock::Line& line, const std::vector<TextBlock::Sign>& signs, float width) {
  if (line.width > width / 2) return;
  const auto hasRoom = [&](const TextBlock::Sign& next) {
    return next.code != '\n' && line.width + next.step <= width;
  };
  while (line.end < signs.size() && hasRoom(signs[line.end])) line.width += signs[line.end++].step;
}

void Label::LayOut() {
  if (_laidOut || _layingOut) return;
  const Ref<Font> font = UsedFont();
  if (!font) return;
  _layingOut = _laidOut = true;
  const auto size = static_cast<float>(_fontSize);
  if (!std::exchange(_read, true)) {
    _block.Read(_text, *font, _style, _markup, _fontSize > 0 ? _spacing.x / size : 0);
  }

  const auto width = static_cast<float>(Width());
  _shownSize = size;
  const bool isWhole = _overflow == TextOverflow::Resize || _fontSize <= 0 || _inSight;
  _lines = _block.Break(isWhole ? 0 : width / size);
  if (_overflow == TextOverflow::Shrink && !isWhole) Shrink();
  const bool isCut = _overflow == TextOverflow::Clamp && !Fits();
  if (!isWhole && !isCut && RoomBefore(_lines.front()) == 0.5f)
    _lines = _block.BreakEvenly(width / _shownSize);
  const size_t all = _lines.size();
  if (_maxLines > 0 && all > static_cast<size_t>(_maxLines)) _lines.resize(_maxLines);
  if (_overflow == TextOverflow::Clamp) {
    while (_lines.size() > 1 && !Fits()) _lines.pop_back();
    if (_lines.size() < all) FillUp(_lines.back(), _block.Signs(), width / size);
  }
  if (_overflow == TextOverflow::Resize || _overflow == TextOverflow::ResizeHeight) {
    const Vec2 needed = TextSize();
    SetSize(_overflow == TextOverflow::Resize ? static_cast<int32_t>(std::ceil(needed.x)) : Width(),
            static_cast<int32_t>(std::ceil(needed.y)));
  }
  _block.Place(_lines);
  if (_inSight) Follow(*_inSight);
  _layingOut = false;
}

// Whether there is room for the lines. The last one needs none below its letters.
bool Label::Fits() const {
  const auto count = static_cast<int32_t>(_lines.size());
  const float height = LineStep() * static_cast<float>(count - 1) + _shownSize;
  if (count > 0 && height > static_cast<float>(Height()) * 1.0005f) return false;
  return _maxLines == 0 || count <= _maxLines;
}

// Finds the largest whole size at which the text fits. A word that is cut in two does not fit either.
void Label::Shrink() {
  const auto fits = [this] { return Fits() && !_block.CutsWord(_lines); };
  const auto breakAt = [this](int32_t size) {
    _shownSize = static_cast<float>(size);
    _lines = _block.Break(static_cast<float>(Width()) / _shownSize);
  };
  if (fits()) return;
  int32_t low = 1, high = _fontSize;
  while (low < high) {
    const int32_t middle = (low + high + 1) / 2;
    breakAt(middle);
    fits() ? low = middle : high = middle - 1;
  }
  breakAt(low);
}

void Label::KeepInSight(std::optional<size_t> character) {
  if (std::exchange(_inSight, character) == character) return;
  if (!character) _moved = 0;
  _laidOut = false;
  LayOut();
  MarkChanged();
}

// Scrolls the line no further than necessary, and leaves no empty room while there is more of it.
void Label::Follow(size_t character) {
  constexpr int32_t caret = 2;
  const float room = static_cast<float>(std::max(Width() - caret, 0)), left = LocalRect().x;
  float before = std::exchange(_moved, 0.0f);
  const float place = PlaceOf(character).x, start = LineX(_lines[0]);
  const float first = std::min(start, place), last = std::max(start + _lines[0].width * _shownSize, place);
  if (last - first <= room) return;
  const float toLeft = first - left, toRight = last - left - room;
  // With mixed reading directions, the end of the text may be in the middle of the line.
  if (character >= _text.size()) before = _lines[0].fromRight ? toLeft : toRight;
  _moved = std::clamp(std::clamp(before, place - left - room, place - left), toLeft, toRight);
}

Vec2 Label::TextSize() {
  LayOut();
  if (_block.Empty()) return Vec2(0);
  float widest = 0;
  for (const TextBlock::Line& line : _lines) widest = std::max(widest, line.width);
  return {widest * _shownSize, TextHeight()};
}

float Label::ShownFontSize() {
  LayOut();
  return _shownSize;
}

std::string Label::WrappedText() {
  LayOut();
  std::string wrapped;
  const std::vector<TextBlock::Sign>& signs = _block.Signs();
  const auto placeOf = [&](size_t sign) { return sign < signs.size() ? signs[sign].source : _text.size(); };
  for (size_t i = 0; i < _lines.size(); ++i) {
    // Includes the markup, which comes before the sign that it is for.
    const size_t begin = i == 0 ? 0 : placeOf(_lines[i].begin);
    const bool last = i + 1 == _lines.size();
    wrapped += _text.substr(begin, placeOf(_lines[i].end) - begin);
    if (!last) wrapped += '\n';
  }
  return wrapped;
}

bool Label::IsFromRight(size_t character) {
  LayOut();
  const std::vector<TextBlock::Sign>& signs = _block.Signs();
  const auto next = std::ranges::upper_bound(signs, character, {}, &TextBlock::Sign::source);
  return next != signs.begin() && std::prev(next)->paragraphLevel % 2 != 0;
}

// Whether a letter is shown. In a line that scrolls, only letters that are completely on the label are.
bool Label::IsSeen(const TextBlock::Sign& sign, float x) const {
  constexpr float hair = 0.5f;
  const Rect rect = LocalRect();
  return !_inSight || (x > rect.x - hair && x + sign.step * _shownSize < rect.x + rect.w + hair);
}

// Which part of the free room in a line is to the left of it, 0 to 1.
float Label::RoomBefore(const TextBlock::Line& line) const {
  if (_alignment == TextAlignment::Automatic) return PivotOffset().x;
  if (_alignment == TextAlignment::Start) return line.fromRight ? 1 : 0;
  return static_cast<float>(static_cast<int32_t>(_alignment) - 1) * 0.5f;
}

// Where a line begins, in the label's own units.
float Label::LineX(const TextBlock::Line& line) const {
  const Rect rect = LocalRect();
  return rect.x + (rect.w - line.width * _shownSize) * RoomBefore(line) - _moved;
}

float Label::TextHeight() const {
  const auto count = static_cast<float>(_lines.size());
  return count * _shownSize * TextBlock::LineHeight + (count - 1) * _spacing.y;
}

float Label::TopY() const {
  const Rect rect = LocalRect();
  return rect.y + rect.h - (rect.h - TextHeight()) * (1 - PivotOffset().y);
}

Vec2 Label::PlaceOf(size_t character) {
  LayOut();
  const std::vector<TextBlock::Sign>& signs = _block.Signs();
  Vec2 place(0, TopY() - _shownSize * TextBlock::Ascent);
  for (size_t i = 0; i < _lines.size(); ++i) {
    const float left = place.x = LineX(_lines[i]);
    const bool last = i + 1 == _lines.size();
    const size_t end = last ? signs.size() : _lines[i + 1].begin;
    for (size_t sign = _lines[i].begin; sign < end; ++sign) {
      if (signs[sign].source >= character) return {left + signs[sign].Start() * _shownSize, place.y};
      place.x = left + signs[sign].End() * _shownSize;
    }
    if (!last) place.y -= LineStep();
  }
  return place;
}

std::vector<Rect> Label::RectsOf(size_t begin, size_t end) {
  LayOut();
  std::vector<Rect> rects;
  const float height = _shownSize * TextBlock::LineHeight;
  float y = TopY() - height;
  for (const TextBlock::Line& line : _lines) {
    int32_t level = -1;  // of the signs before; a rectangle covers signs of one level
    for (size_t i = line.begin; i < line.end; ++i) {
      const TextBlock::Sign& sign = _block.Signs()[i];
      const float x = LineX(line) + sign.x * _shownSize;
      if (sign.source < begin || sign.source >= end || !IsSeen(sign, x)) continue;
      if (std::exchange(level, sign.level) != sign.level) rects.push_back({x, y, 0, height});
      rects.back().x = std::min(rects.back().x, x);
      rects.back().w += sign.step * _shownSize;
    }
    y -= LineStep();
  }
  return rects;
}

int32_t Label::SignAt(Vec3 world, bool exactly) {
  LayOut();
  const Vec3 point = Owner().ToLocal(world);
  const float step = LineStep();
  if (_lines.empty() || _block.Empty() || step <= 0) return -1;
  const int32_t row = FloorToInt((TopY() - point.y) / step);
  if (exactly && (row < 0 || row >= static_cast<int32_t>(_lines.size()))) return -1;
  const TextBlock::Line& line = _lines[std::clamp(row, 0, static_cast<int32_t>(_lines.size()) - 1)];
  const float x = (point.x - LineX(line)) / _shownSize;
  size_t nearest = line.end;
  float least = std::numeric_limits<float>::max();
  for (size_t i = line.begin; i < line.end; ++i) {
    const TextBlock::Sign& sign = _block.Signs()[i];
    const float distance = std::max({sign.x - x, x - sign.x - sign.step, 0.0f});
    if (distance > least) continue;
    least = distance;
    const bool isPast = !exactly && std::abs(x - sign.End()) < std::abs(x - sign.Start());
    nearest = isPast ? i + 1 : i;
  }
  return exactly && least > 0 ? -1 : static_cast<int32_t>(nearest);
}

int32_t Label::CharacterAt(Vec3 world, bool exactly) {
  const int32_t sign = SignAt(world, exactly);
  if (sign < 0) return sign;
  const std::vector<TextBlock::Sign>& signs = _block.Signs();
  return static_cast<int32_t>(sign < static_cast<int32_t>(signs.size()) ? signs[sign].source : _text.size());
}

std::string Label::LinkAt(Vec3 world) {
  const int32_t sign = SignAt(world, true);
  const int32_t link = sign < 0 ? -1 : _block.Signs()[sign].link;
  return link < 0 ? "" : _block.Links()[link];
}

// --- drawing

Ref<Texture> Label::MainTexture() const {
  return Font::Sheet();
}

Ref<Shader> Label::UsedShader() const {
  static Ref<Shader> letters;
  if (!letters) letters = Shader::Find("Unlit/Text");
  return letters;
}

namespace {

// How letters are aligned to the pixels of the screen.
struct PixelGrid {
  float scale = 1;     // pixels for a unit
  Vec2 origin{0};      // of the label, in pixels
  bool exact = false;  // upright, and in the size for which the letters are drawn
};

PixelGrid GridOf(const Label& label) {
  PixelGrid grid;
  const Ref<UIRoot> root = label.Owner().GetInParents<UIRoot>();
  if (!root) return {2};  // somewhere in the world
  const Mat4& place = label.Owner().LocalToWorld();
  const float unit = root->Owner().LocalToWorld()[0][0];
  const float pixel = UIRoot::PixelSize() * unit;  // in the world
  const float zoom = glm::length(Vec3(place[1])) / unit;
  grid.scale = Panel::TextScale(zoom) / UIRoot::PixelSize();
  grid.exact = std::abs(zoom - 1) < 0.002f && std::abs(place[0][1]) < 1e-6f;
  grid.origin = Vec2(place[3]) / pixel +
                Vec2(static_cast<float>(Graphics::Width()), static_cast<float>(Graphics::Height())) * 0.5f;
  return grid;
}

// The colors are those at the top of the line's capitals and at their base.
void AddQuad(Geometry& geometry, const Rect& where, const Rect& uv, std::pair<Color, Color> colors,
             float base, float capitals) {
  const size_t first = geometry.colors.size();
  geometry.AddQuad(where, uv, colors.first);
  if (colors.first == colors.second) return;
  const auto at = [&](float height) { return Lerp(colors.second, colors.first, (height - base) / capitals); };
  geometry.colors[first] = geometry.colors[first + 3] = at(where.y);
  geometry.colors[first + 1] = geometry.colors[first + 2] = at(where.y + where.h);
}

}  // namespace

// A moving text is not aligned to pixels. It is aligned again when it stops.
void Label::CameToRest() {
  const PixelGrid grid = GridOf(*this);
  if (!grid.exact) return;
  const Vec2 moved = grid.origin - _fittedAt.value_or(Vec2(0));
  if (!_fittedAt || glm::length(moved - glm::round(moved)) > 0.02f) MarkChanged();
}

std::pair<Color, Color> Label::ColorsOf(const TextBlock::Sign& sign) const {
  Color color = Tint();
  if (sign.color) {
    color = *sign.color;
    color.a *= Alpha();
  }
  if (!_gradient) return {color, color};
  const auto tint = [&](const Color& by) {
    return Color{color.r * by.r, color.g * by.g, color.b * by.b, color.a * by.a};
  };
  return {tint(_gradientTop), tint(_gradientBottom)};
}

void Label::Fill(Geometry& geometry) {
  LayOut();
  const PixelGrid grid = GridOf(*this);
  _fittedAt = grid.exact ? std::optional(grid.origin) : std::nullopt;
  if (_block.Empty() || Alpha() <= 0 || _shownSize <= 0) return;
  const float pixels = (_keepCrisp ? _shownSize : static_cast<float>(_fontSize)) * grid.scale;
  const float unit = _shownSize / pixels;  // for one pixel of a drawn letter

  const auto add = [&](const TextBlock::Sign& sign, const Font::Letter& letter, Vec2 pen, float outline,
                       const Color* all) {
    int32_t phase = 0;
    if (grid.exact) {
      const Vec2 at = pen / unit + grid.origin;
      const float quarter = std::floor(at.x * 4 + 0.5f) / 4;
      phase = static_cast<int32_t>((quarter - std::floor(quarter)) * 4);
      pen = (Vec2(std::floor(quarter), std::floor(at.y + 0.5f)) - grid.origin) * unit;
    }
    const Font::Glyph& glyph = Font::Draw(letter, pixels, phase, outline);
    if (glyph.covers.w == 0) return;

    const Rect where{pen.x + glyph.covers.x * unit, pen.y + glyph.covers.y * unit, glyph.covers.w * unit,
                     glyph.covers.h * unit};
    AddQuad(geometry, where, glyph.uv, all ? std::pair(*all, *all) : ColorsOf(sign),
            pen.y - letter.offset.y * _shownSize, _shownSize * 0.72f);
  };

  // Draws all letters once, in one color or in their own.
  const auto write = [&](Vec2 shift, float outline, const Color* all) {
    float y = TopY() - _shownSize * TextBlock::Ascent + shift.y;
    for (const TextBlock::Line& line : _lines) {
      float x = LineX(line) + shift.x;
      for (size_t i = line.begin; i < line.end; ++i) {
        const TextBlock::Sign& sign = _block.FromLeft(i);
        if (IsSeen(sign, x - shift.x)) {
          for (const Font::Letter& letter : _block.LettersOf(sign))
            add(sign, letter, Vec2(x, y) + letter.offset * _shownSize, outline, all);
        }
        x += sign.step * _shownSize;
      }
      y -= LineStep();
    }
  };

  Color effect = _effectColor;
  effect.a *= Alpha();
  if (_effect == TextEffect::Shadow) write({_effectDistance.x, -_effectDistance.y}, 0, &effect);
  if (_effect == TextEffect::Outline)
    write(Vec2(0), std::max(_effectDistance.x, _effectDistance.y) / unit, &effect);
  write(Vec2(0), 0, nullptr);
}
