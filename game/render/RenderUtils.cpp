#include "game/render/RenderUtils.h"

#include "engine/drawing/Material.h"
#include "engine/drawing/RenderTexture.h"

void RenderUtils::GaussianBlur(const RenderTexture& input, const RenderTexture& output, int32_t blurPasses,
                               float blurIterationFactor) {
  const auto part = [&](int32_t length) {
    return std::max(1, TruncateToInt(static_cast<float>(length) * blurIterationFactor));
  };
  const int32_t width = part(input.Width()), height = part(input.Height());
  const RenderTexture::Borrowed blurred = RenderTexture::Borrow(width, height, input.Format());
  const RenderTexture::Borrowed across = RenderTexture::Borrow(width, height, input.Format());
  const Material blur(Shader::Find("Vantor/Rendering/Gaussian Blur Horizontal Vertical"));
  FullScreen::Copy(input, blurred.get());
  for (int32_t pass = 0; pass < blurPasses; ++pass) {
    FullScreen::Draw(*blurred, across.get(), blur, 0);
    FullScreen::Draw(*across, blurred.get(), blur, 1);
  }
  FullScreen::Copy(*blurred, &output);
}

void RenderUtils::RenderToTexture(Camera& camera, int32_t width, int32_t height,
                                  std::unique_ptr<RenderTexture>& texture) {
  if (!texture || texture->Width() != width || texture->Height() != height)
    texture = std::make_unique<RenderTexture>(width, height);
  camera.target = texture.get();
  camera.Render();
}
