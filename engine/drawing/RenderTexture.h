#pragma once

#include "engine/drawing/Texture.h"

class Material;

// A texture that is drawn into.
class RenderTexture final : public Texture {
 public:
  RenderTexture(int32_t width, int32_t height, PixelFormat format = PixelFormat::Rgba8,
                bool withDepth = true);
  ~RenderTexture() override;

  PixelFormat Format() const { return _format; }

  uint32_t OnDevice() const override;
  uint32_t Target() const;  // made at first use; 0 without a device
  uint32_t DepthsOnDevice() const;
  void Release();  // frees the device's memory; the next use makes it again, empty
  Image ReadImage() const override;
  void Clear(std::optional<Color> color, bool depth) const;

  // A texture from a pool for its size and format. It returns there when the handle is destroyed.
  struct BackToPool {
    void operator()(RenderTexture* texture) const;
  };
  using Borrowed = std::unique_ptr<RenderTexture, BackToPool>;
  static Borrowed Borrow(int32_t width, int32_t height, PixelFormat format = PixelFormat::Rgba8,
                         bool withDepth = false);

 private:
  bool MayDropMips() const override { return false; }
  PixelFormat _format;
  bool _withDepth;
  mutable uint32_t _depth = 0, _target = 0;
};

// Draws over a whole target; a null target is the picture itself.
class FullScreen {
 public:
  // Scales the source to the target.
  static void Copy(const Texture& source, const RenderTexture* target);
  // Draws the material's passes, or one of them, with the source as "_MainTex".
  static void Draw(const Texture& source, const RenderTexture* target, const Material& material,
                   int32_t pass = -1);
  // The same, tested against the depths and the stencil of another texture.
  static void DrawOver(const Texture& source, const RenderTexture& target, const RenderTexture& depths,
                       const Material& material);
  // The same, but on the target that was set last.
  static void DrawHere(const Texture& source, const Material& material, int32_t pass = -1);
  static void CopyHere(const Texture& source);
};
