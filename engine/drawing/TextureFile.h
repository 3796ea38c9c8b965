#pragma once

#include <future>

#include "engine/drawing/Texture.h"

// A texture from a PNG file, whose pixels are read on a thread of their own. Whoever draws with it before
// they are there holds the frame up; a loader that can wait asks AnyBeingRead first. Where nothing is drawn,
// they are read only if somebody asks for them.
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
