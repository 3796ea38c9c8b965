#pragma once

#include "engine/toolkit/Picture.h"

// Shows a texture of its own, or a part of it.
class TextureWidget : public Picture {
 public:
  static void Describe(Type<TextureWidget>& type);

  Ref<Texture> MainTexture() const override { return _texture; }
  virtual void SetMainTexture(Ref<Texture> texture);
  // The part that is shown, 0 to 1. Beyond that, the picture repeats if the texture does.
  Rect TextureRect() const { return _textureRect; }
  void SetTextureRect(const Rect& rect);

 protected:
  std::optional<Source> PictureNow() const override;

 private:
  Ref<Texture> _texture;
  Rect _textureRect{0, 0, 1, 1};
};
