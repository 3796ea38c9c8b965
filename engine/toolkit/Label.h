#pragma once

#include "engine/toolkit/TextBlock.h"
#include "engine/toolkit/Widget.h"

// What happens to a text that does not fit: its letters shrink, the rest is cut off, the widget takes the
// text's size, or only its height.
JSON_ENUM(TextOverflow, Shrink, Clamp, Resize, ResizeHeight);
// Automatic depends on the pivot. Start is where reading begins: left, or right in Arabic and Hebrew.
JSON_ENUM(TextAlignment, Automatic, Left, Center, Right, Start);
JSON_ENUM(TextEffect, None, Shadow, Outline);

// A text. Its size is known as soon as the call that set it returns.
class Label : public Widget {
 public:
  static void Describe(Type<Label>& type);

  const std::string& Text() const { return _text; }
  void SetText(std::string text);

  Ref<Font> UsedFont() const;  // the one for all texts if none was set
  void SetFont(Ref<Font> font);
  int32_t FontSize() const { return _fontSize; }
  void SetFontSize(int32_t size);
  FontStyle Style() const { return _style; }
  void SetStyle(FontStyle style);
  TextAlignment Alignment() const { return _alignment; }
  void SetAlignment(TextAlignment alignment);
  TextOverflow Overflow() const { return _overflow; }
  void SetOverflow(TextOverflow overflow);
  int32_t MaxLines() const { return _maxLines; }  // 0 for any number
  Vec2 Spacing() const { return _spacing; }       // added between letters and lines
  bool Markup() const { return _markup; }
  void SetMarkup(bool markup);

  bool HasGradient() const { return _gradient; }
  void SetGradient(bool gradient);
  Color GradientTop() const { return _gradientTop; }
  Color GradientBottom() const { return _gradientBottom; }
  void SetGradientColors(Color top, Color bottom);

  TextEffect Effect() const { return _effect; }
  void SetEffect(TextEffect effect);
  Color EffectColor() const { return _effectColor; }
  void SetEffectColor(Color color);
  Vec2 EffectDistance() const { return _effectDistance; }
  void SetEffectDistance(Vec2 distance);
  // Whether letters that had to shrink are drawn anew for their smaller size.
  bool KeepsCrisp() const { return _keepCrisp; }
  void SetKeepsCrisp(bool keep);

  // --- the text as it is laid out
  Vec2 TextSize();
  float ShownFontSize();      // after shrinking
  std::string WrappedText();  // with a line break wherever a line ends
  // The character nearest to a point of the world, as a place in Text(). If `exactly`, -1 unless it is there.
  int32_t CharacterAt(Vec3 world, bool exactly);
  std::string LinkAt(Vec3 world);  // "" when there is none
  // Where a character begins, at the bottom of its line, in the label's own units.
  Vec2 PlaceOf(size_t character);
  // The rectangles that cover this range of Text(), one or more for each line, in the same units.
  std::vector<Rect> RectsOf(size_t begin, size_t end);
  bool IsFromRight(size_t character);  // whether its paragraph is read from right to left
  // For text inputs: a line that is too long neither shrinks nor breaks, but scrolls until this character is
  // visible.
  void KeepInSight(std::optional<size_t> character);

  void SetSize(int32_t width, int32_t height) override;
  Ref<Texture> MainTexture() const override;
  Ref<Shader> UsedShader() const override;
  void Fill(Geometry& geometry) override;
  void CameToRest() override;

  void OnCreated() override;

 protected:
  void TextChanged();  // lays it out again

 private:
  void LayOut();
  bool Fits() const;
  void Shrink();
  void Follow(size_t character);
  bool IsSeen(const TextBlock::Sign& sign, float x) const;
  std::pair<Color, Color> ColorsOf(const TextBlock::Sign& sign) const;  // at the top and at the base
  float RoomBefore(const TextBlock::Line& line) const;
  float LineX(const TextBlock::Line& line) const;
  float LineStep() const { return _shownSize * TextBlock::LineHeight + _spacing.y; }
  float TextHeight() const;
  float TopY() const;
  int32_t SignAt(Vec3 world, bool exactly);

  std::string _text;
  Ref<Font> _font;
  int32_t _fontSize = 22;
  FontStyle _style = FontStyle::Normal;
  TextAlignment _alignment = TextAlignment::Automatic;
  TextOverflow _overflow = TextOverflow::Shrink;
  int32_t _maxLines = 0;
  Vec2 _spacing = Vec2(0);
  bool _markup = true;
  bool _gradient = false;
  Color _gradientTop, _gradientBottom{0.7f, 0.7f, 0.7f, 1};
  TextEffect _effect = TextEffect::None;
  Color _effectColor{0, 0, 0, 1};
  Vec2 _effectDistance{1, 1};
  bool _keepCrisp = true;

  TextBlock _block;
  std::vector<TextBlock::Line> _lines;
  float _shownSize = 0;
  std::optional<size_t> _inSight;
  float _moved = 0;               // how far the line begins to the left of the label
  std::optional<Vec2> _fittedAt;  // the place on the screen for which the letters were aligned to pixels
  bool _read = false, _laidOut = false, _layingOut = false;
};
