#pragma once

#include "engine/drawing/RenderTexture.h"

// Two equal pictures: the front one is being drawn, while the back one, which is finished, can be read.
class DoubleBufferedRenderTexture {
 public:
  DoubleBufferedRenderTexture(int32_t width, int32_t height, PixelFormat format, bool withDepth)
      : _buffers{{{width, height, format, withDepth}, {width, height, format, withDepth}}} {}

  RenderTexture& FrontBuffer() { return _buffers[!_useFirst]; }
  RenderTexture& BackBuffer() { return _buffers[_useFirst]; }
  void Flip() { _useFirst = !_useFirst; }
  void ClearBuffers(Color color) const {
    for (const RenderTexture& buffer : _buffers) buffer.Clear(color, true);
  }
  bool HasSize(int32_t width, int32_t height) const {
    return _buffers[0].Width() == width && _buffers[0].Height() == height;
  }

 private:
  std::array<RenderTexture, 2> _buffers;
  bool _useFirst = true;
};
