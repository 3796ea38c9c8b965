#pragma once

#include "engine/content/Asset.h"
#include "engine/drawing/Formats.h"
#include "engine/drawing/Image.h"

// A picture to draw with. It goes to the device when it is first drawn. So textures also load, and have a
// size, in runs that draw nothing.
class Texture : public Asset {
 public:
  explicit Texture(Image image, bool mips = false);
  Texture(const Texture&) = delete;
  ~Texture() override;

  int32_t Width() const { return _width; }
  int32_t Height() const { return _height; }

  TextureFilter Filter() const { return _filter; }
  void SetFilter(TextureFilter filter);
  TextureWrap Wrap() const { return _wrap; }
  void SetWrap(TextureWrap wrap);

  // Replaces the pixels; the size may change.
  void SetImage(Image image, bool mips = false);
  // The current pixels, read back from the device if necessary.
  virtual Image ReadImage() const;

  virtual uint32_t OnDevice() const;  // 0 without a device
  uint32_t Changes() const { return _changes; }
  virtual bool IsCube() const { return false; }

  // Textures of a single pixel, for materials without one: "white", "black", "gray", "clear", and "bump",
  // which is a flat surface. Null for any other name.
  static Ref<Texture> Plain(std::string_view name);

 protected:
  Texture(int32_t width, int32_t height) : _width(width), _height(height) {}
  void ApplySampling() const;
  virtual bool MayDropMips() const { return _mips; }

  int32_t _width, _height;
  TextureFilter _filter = TextureFilter::Linear;
  TextureWrap _wrap = TextureWrap::Clamp;
  bool _mips = false;
  mutable uint32_t _onDevice = 0, _changes = 0;

 private:
  // How the level of quality reduces this texture.
  struct Sampling {
    int32_t anisotropy = 1, droppedMips = 0;
    bool operator==(const Sampling&) const = default;
  };
  Sampling AllowedSampling() const;

  mutable Image _image;        // until the device has it
  mutable Sampling _sampling;  // as the device has it
};

// A texture that was made elsewhere on the device, such as a target's depths.
class DeviceTexture final : public Texture {
 public:
  DeviceTexture(uint32_t texture, int32_t width, int32_t height) : Texture(width, height), _given(texture) {}
  uint32_t OnDevice() const override { return _given; }

 private:
  uint32_t _given;
};

// Six square pictures around a point: +x, -x, +y, -y, +z, -z.
class CubeTexture final : public Texture {
 public:
  explicit CubeTexture(std::array<Image, 6> faces);
  uint32_t OnDevice() const override;
  bool IsCube() const override { return true; }
  Image ReadImage() const override { return {}; }

 private:
  mutable std::array<Image, 6> _faces;
};
