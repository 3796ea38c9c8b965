#pragma once

#include "engine/drawing/Camera.h"
#include "engine/drawing/Graphics.h"

// Makes pictures from other pictures.
class RenderUtils {
 public:
  // Works at a reduced size, so that a wide blur is cheap.
  static void GaussianBlur(const RenderTexture& input, const RenderTexture& output, int32_t blurPasses,
                           float blurIterationFactor);

  // --- used only by tests so far
  static Vec2 ScreenSize() { return Vec2(Graphics::Width(), Graphics::Height()); }
  // Draws what the camera sees now. Creates the texture, unless there already is one of this size.
  static void RenderToTexture(Camera& camera, int32_t width, int32_t height,
                              std::unique_ptr<RenderTexture>& texture);
};
