#pragma once

#include "engine/drawing/Camera.h"
#include "engine/drawing/Graphics.h"

// Pictures that are made of other pictures.
class RenderUtils {
 public:
  // At a part of the size, so that a wide blur costs little.
  static void GaussianBlur(const RenderTexture& input, const RenderTexture& output, int32_t blurPasses,
                           float blurIterationFactor);

  // --- nobody asks these yet
  static Vec2 ScreenSize() { return Vec2(Graphics::Width(), Graphics::Height()); }
  // What the camera sees now. The texture is made, or made anew, unless it has that size already.
  static void RenderToTexture(Camera& camera, int32_t width, int32_t height,
                              std::unique_ptr<RenderTexture>& texture);
};
