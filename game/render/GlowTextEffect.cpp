#include "game/render/GlowTextEffect.h"

#include "engine/drawing/Material.h"
#include "engine/drawing/Renderer.h"
#include "engine/objects/References.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/Panel.h"
#include "game/render/RenderUtils.h"

static const Json::Registered<GlowTextEffect> registered;

void GlowTextEffect::Describe(Type<GlowTextEffect>& type) {
  type.Base<Component>();
  JSON_FIELDS(GlowTextEffect, text, font, fontSize, characterSize, textColor, glowColor, blurPasses,
              blurRadius, textureSize, glowMaterial);
}

void GlowTextEffect::SetText(std::string newText) {
  text = std::move(newText);
  _needsRebuild = true;
}

// Leaves a margin for the glow.
Vec2 GlowTextEffect::PaintText(const RenderTexture& onto) const {
  const Ref<Object> stage = Object::Create("_GlowTextEffect_TextMesh");
  stage->Add<Panel>();
  const Ref<Object> line = Object::Create("Text", stage);
  auto& label = line->Add<Label>();
  label.SetOverflow(TextOverflow::Resize);
  label.SetFont(font);
  label.SetFontSize(TruncateToInt(static_cast<float>(fontSize) * 1.1f));
  label.SetTint(textColor);
  label.SetText(text);
  stage->SetLayerOfTree(Layers::TextEffect);
  Panel::LayoutAll();

  const Ref<Object> eye = Object::Create("_GlowTextEffect_RenderCamera");
  eye->SetPosition({0, 0, -1});
  auto& camera = eye->Add<Camera>();
  camera.SetEnabled(false);
  camera.clear = CameraClear::Color;
  camera.background = {0, 0, 0, 0};
  camera.cullingMask = Layers::Mask(Layers::TextEffect);
  camera.orthographic = true;
  const Vec2 size = label.TextSize();
  camera.orthographicSize = std::max({size.x, size.y, 1.0f}) * 1.1f / 2;
  camera.target = const_cast<RenderTexture*>(&onto);
  camera.Render();
  Object::Destroy(eye);
  Object::Destroy(stage);
  return size * 1.1f / (camera.orthographicSize * 2);
}

void GlowTextEffect::OnLateFrame() {
  const Ref<Renderer> plane = Owner().Get<Renderer>();
  if (!_needsRebuild || !plane || !Graphics::DrawsFrames()) return;
  _needsRebuild = false;
  if (!_textRT) _textRT.emplace(textureSize, textureSize, PixelFormat::Rgba8, false);
  if (!_blurTextRT) _blurTextRT.emplace(textureSize, textureSize, PixelFormat::Rgba8, false);
  const Vec2 shape = PaintText(*_textRT);
  RenderUtils::GaussianBlur(*_textRT, *_blurTextRT, blurPasses,
                            1 / static_cast<float>(std::max(blurRadius, 1)));

  std::vector<std::unique_ptr<Material>> materials;
  materials.push_back(
      glowMaterial ? std::make_unique<Material>(*glowMaterial)
                   : std::make_unique<Material>(Shader::Find("Vantor/Rendering/Texture Alpha Pulsate")));
  plane->SetOwnMaterials(std::move(materials));
  const Ref<Material> own = plane->OwnMaterial();
  own->SetMainTexture(&*_textRT);
  own->SetTexture("_BlurTex", &*_blurTextRT);
  own->SetColor("_GlowColor", glowColor);
  // Crops the square picture to the text.
  own->SetTextureScale("_MainTex", shape);
  own->SetTextureOffset("_MainTex", (Vec2(1) - shape) / 2.0f);
  const float tall = characterSize * 1.1f;
  Owner().SetLocalScale({tall * shape.x / std::max(shape.y, 0.001f), tall, Owner().LocalScale().z});
}
