#include "game/render/image/ShaderImageEffects.h"

#include "engine/objects/References.h"

static const Json::Registered<BlurImageEffect> blur;
static const Json::Registered<SimpleImageEffect> simple;

void BlurImageEffect::Describe(Type<BlurImageEffect>& type) {
  type.Base<BaseImageEffect>();
  type.Field("blurShader", &BlurImageEffect::blurShader);
}

void BlurImageEffect::RenderImageEffect(const Pictures& pictures) {
  const RenderTexture& source = pictures.source;
  const RenderTexture::Borrowed across =
      RenderTexture::Borrow(source.Width(), source.Height(), source.Format());
  FullScreen::Draw(source, across.get(), *_blurMaterial, 0);
  FullScreen::Draw(*across, &pictures.target, *_blurMaterial, 1);
}

void SimpleImageEffect::Describe(Type<SimpleImageEffect>& type) {
  type.Base<BaseImageEffect>();
  type.Field("shader", &SimpleImageEffect::shader);
  type.Field("downSample", &SimpleImageEffect::downSample);
}

void SimpleImageEffect::RenderImageEffect(const Pictures& pictures) {
  const RenderTexture& source = pictures.source;
  if (downSample <= 0) return FullScreen::Draw(source, &pictures.target, *_shaderMaterial, 0);
  const RenderTexture::Borrowed small =
      RenderTexture::Borrow(source.Width() >> downSample, source.Height() >> downSample, source.Format());
  FullScreen::Draw(source, small.get(), *_shaderMaterial, 0);
  FullScreen::Copy(*small, &pictures.target);
}
