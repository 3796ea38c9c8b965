#include "engine/drawing/TextureFile.h"

#include <atomic>

#include "engine/base/Log.h"
#include "engine/content/Resources.h"
#include "engine/drawing/Graphics.h"

namespace {

std::atomic<int32_t> beingRead = 0;

// Loaders wait until this ends, so it must also end if there is no memory for the picture.
struct Reading {
  bool isCounted;
  ~Reading() { beingRead -= isCounted; }
};

// A PNG file begins with eight fixed bytes and eight that open its first block. Then comes the size.
int32_t ReadSide(std::string_view png, size_t place) {
  constexpr std::string_view mark = "\x89PNG\r\n\x1a\n";
  constexpr uint32_t largest = 16384;
  if (!png.starts_with(mark) || png.size() < place + 4) throw std::runtime_error("this is no PNG picture");
  uint32_t side = 0;
  for (size_t i = 0; i < 4; ++i) side = side << 8 | static_cast<uint8_t>(png[place + i]);
  if (side == 0 || side > largest) throw std::runtime_error("the picture has an impossible size");
  return static_cast<int32_t>(side);
}

}  // namespace

TextureFile::TextureFile(std::string png, bool mips) : Texture(ReadSide(png, 16), ReadSide(png, 20)) {
  _mips = mips;
  const bool isNeeded = Graphics::DrawsFrames();
  _pixels =
      std::async(isNeeded ? std::launch::async : std::launch::deferred, [png = std::move(png), isNeeded] {
        const Reading reading{isNeeded};
        std::optional<Image> image = Image::FromPng(png);
        return image ? std::move(*image) : Image();
      });
  beingRead += isNeeded;  // the thread may have finished already
}

bool TextureFile::AnyBeingRead() {
  return beingRead > 0;
}

void TextureFile::TakePixels() const {
  if (!_pixels.valid()) return;
  Image image = _pixels.get();
  const bool isWhole = image.width == _width && image.height == _height;
  if (!isWhole) Log::Error("The picture of the texture " + Name() + " is damaged");
  const_cast<TextureFile*>(this)->SetImage(isWhole ? std::move(image) : Image(_width, _height), _mips);
}

uint32_t TextureFile::OnDevice() const {
  if (Graphics::IsOpen()) TakePixels();
  return Texture::OnDevice();
}

Image TextureFile::ReadImage() const {
  TakePixels();
  return Texture::ReadImage();
}

static const ResourceLoader loader(typeid(Texture), ".png", [](const std::string& path, std::string bytes) {
  const bool mips = !path.starts_with("Atlases/");  // neighboring sprites of an atlas would mix
  return std::make_unique<TextureFile>(std::move(bytes), mips);
});
