#pragma once

#include "engine/drawing/RenderTexture.h"
#include "engine/toolkit/Font.h"

class Material;

// A line of text with a pulsing glow, on a flat mesh that fits it. It is redrawn only when the text changes.
class GlowTextEffect final : public Component {
 public:
  static void Describe(Type<GlowTextEffect>& type);

  Ref<Font> font;
  int32_t fontSize = 72;
  float characterSize = 1;  // the height of a line, in units of the scene
  Color textColor, glowColor{0, 0, 1, 1};
  int32_t blurPasses = 4, blurRadius = 4;
  int32_t textureSize = 1024;
  Ref<Material> glowMaterial;  // if null, the default

  const std::string& Text() const { return text; }
  void SetText(std::string newText);

  void OnSwitchedOn() override { _needsRebuild = true; }
  void OnLateFrame() override;

 private:
  Vec2 PaintText(const RenderTexture& onto) const;  // returns the text's size relative to the picture

  std::string text = "(replace me)";
  bool _needsRebuild = true;
  std::optional<RenderTexture> _textRT, _blurTextRT;
};
