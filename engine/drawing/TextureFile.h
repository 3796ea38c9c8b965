#pragma once

#include <future>

#include "engine/drawing/Texture.h"

// A texture from a PNG file. Its pixels are read on another thread. Drawing with it before they are ready
// delays the frame, so loaders that can wait check AnyBeingRead first. In runs that draw nothing, the pixels
// are read only when they are needed.
class TextureFile final : public Texture {
 public:
  TextureFile(std::string png, bool mips);  // throws std::runtime_error when it is none

  static bool AnyBeingRead();

  uint32_t OnDevice() const override;
  Image ReadImage() const override;

 private:
  void TakePixels() const;

  mutable std::future<Image> _pixels;  // until they have been taken
};
