#include "engine/drawing/Texture.h"

#include "engine/drawing/Graphics.h"
#include "engine/drawing/Quality.h"

Texture::Texture(Image image, bool mips)
    : _width(image.width), _height(image.height), _mips(mips), _image(std::move(image)) {}

Texture::~Texture() {
  Graphics::DeleteTexture(_onDevice);
}

void Texture::SetFilter(TextureFilter filter) {
  _filter = filter;
  ApplySampling();
}

void Texture::SetWrap(TextureWrap wrap) {
  _wrap = wrap;
  ApplySampling();
}

Texture::Sampling Texture::AllowedSampling() const {
  const Quality& quality = Quality::Now();
  constexpr int32_t samplesAtASlant = 4;  // for surfaces that reach into the distance, such as the ground
  return {quality.anisotropic && _mips ? samplesAtASlant : 1, MayDropMips() ? quality.droppedMips : 0};
}

void Texture::ApplySampling() const {
  _sampling = AllowedSampling();
  Graphics::SetSampling(_onDevice, _filter, _wrap, _mips, _sampling.anisotropy, _sampling.droppedMips);
}

void Texture::SetImage(Image image, bool mips) {
  Graphics::DeleteTexture(std::exchange(_onDevice, 0));
  _width = image.width;
  _height = image.height;
  _mips = mips;
  _image = std::move(image);
  ++_changes;
}

Image Texture::ReadImage() const {
  if (!_onDevice) return _image;
  const uint32_t target = Graphics::MakeTarget(_onDevice, 0);
  Image image = Graphics::Read(target, 0, 0, _width, _height);
  Graphics::DeleteTarget(target);
  return image;
}

uint32_t Texture::OnDevice() const {
  if (!_onDevice && Graphics::IsOpen() && _width > 0 && _height > 0) {
    _onDevice = Graphics::MakeTexture(PixelFormat::Rgba8, _width, _height, _image.bytes.data(), _mips);
    ApplySampling();
    _image = {};
  }
  if (_sampling != AllowedSampling()) ApplySampling();
  return _onDevice;
}

Ref<Texture> Texture::Plain(std::string_view name) {
  struct Known {
    std::string_view name;
    Texture texture;
  };
  static const auto* all = new std::array<Known, 5>{{
      {"white", Texture(Image(1, 1, {1, 1, 1, 1}))},
      {"black", Texture(Image(1, 1, {0, 0, 0, 1}))},
      {"gray", Texture(Image(1, 1, {0.5f, 0.5f, 0.5f, 1}))},
      {"clear", Texture(Image(1, 1, {0, 0, 0, 0}))},
      {"bump", Texture(Image(1, 1, {0.5f, 0.5f, 1, 1}))},
  }};
  const auto found = std::ranges::find(*all, name, &Known::name);
  return found == all->end() ? nullptr : const_cast<Texture*>(&found->texture);
}

CubeTexture::CubeTexture(std::array<Image, 6> faces)
    : Texture(faces[0].width, faces[0].height), _faces(std::move(faces)) {
  for (const Image& face : _faces) {
    if (face.width != _width || face.height != _width) throw std::invalid_argument("a cube has equal sides");
  }
}

uint32_t CubeTexture::OnDevice() const {
  if (!_onDevice && Graphics::IsOpen()) {
    std::array<const void*, 6> pixels;
    std::ranges::transform(_faces, pixels.begin(), [](const Image& face) { return face.bytes.data(); });
    _onDevice = Graphics::MakeCubeTexture(_width, pixels);
    _faces = {};
  }
  return _onDevice;
}
