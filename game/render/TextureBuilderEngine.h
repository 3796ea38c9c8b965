#pragma once

#include "engine/drawing/RenderTexture.h"

// Combines up to three pictures, each in its color, into new textures of one size.
class TextureBuilderEngine {
 public:
  struct CombinedTextureDescriptor {
    std::array<Ref<Texture>, 3> textures;  // each may be missing
    std::array<Color, 3> colors;
  };

  TextureBuilderEngine(int32_t width, int32_t height, bool mipmapping)
      : _renderBuffer(width, height, PixelFormat::Rgba8, false), _mipmappingEnabled(mipmapping) {}

  std::unique_ptr<Texture> BuildTexture(const CombinedTextureDescriptor& descriptor) const;

 private:
  RenderTexture _renderBuffer;
  bool _mipmappingEnabled;
};
