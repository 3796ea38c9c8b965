#pragma once

#include "engine/drawing/Camera.h"

// Pictures that are made of other pictures.
class RenderUtils {
 public:
  // At a part of the size, so that a wide blur costs little.
  static void GaussianBlur(const RenderTexture& input, const RenderTexture& output, int32_t blurPasses,
                           float blurIterationFactor);
};
